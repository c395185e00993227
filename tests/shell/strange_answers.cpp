// Numbers, texts and gaps that no server should send: whatever the screens make of them, the client lives on.
#include <random>

#include "game/core/dice.h"
#include "tests/stage.h"

namespace {

class StrangeAnswers : public Stage, public testing::WithParamInterface<int> {
 protected:
  StrangeAnswers() { ::dice().seed(static_cast<unsigned>(GetParam())); }
  size_t dice(size_t sides) { return random() % sides; }
  Json strange() {
    constexpr int64_t kMost = std::numeric_limits<int64_t>::max(), kLeast = std::numeric_limits<int64_t>::min();
    const Json values[] = {kMost, kLeast, -1, 0, 9, 101, 987'654, 2'147'483'647, "x", {}, Json::array({1, 2})};
    return values[dice(std::size(values))];
  }
  void spoil(Json& value, size_t oneOf) {
    if (value.kind() < Json::Kind::List) {
      if (dice(oneOf) == 0) value = strange();
      return;
    }
    for (const std::string& field : value.fields()) {
      Json each = value[field];
      spoil(each, oneOf);
      value.set(field, each);
    }
  }
  void tapAround(int times) {
    for (int i = 0; i < times; ++i) {
      running.touches.press(1, {static_cast<float>(dice(750)), static_cast<float>(dice(1334))});
      running.touches.lift(1);
      pass(0.1);
    }
  }
  std::mt19937 random{static_cast<unsigned>(GetParam())};
};

TEST_P(StrangeAnswers, EndNothing) {
  const size_t oneOf = std::array{3, 10, 40, 200}[dice(4)];           // so many values is changed
  server.change([this, oneOf](Json& reply) {
    const Json status = reply.el(1);
    spoil(reply, oneOf);
    reply.set("1", status);                                // most screens look no further else
  });
  load();
  pass(6);
  tapAround(30);
  for (const std::string& name : DialogList::names()) {
    SCOPED_TRACE(name);
    DialogList::open(name, Args(DialogList::spec(name)->sample));
    tapAround(3);
    if (DialogList::shown(name)) hostOf(DialogList::spec(name)->host).closeDialogByName(name);
  }
  for (int tag = 1; tag < 300; ++tag) {
    Json payload = dice(2) ? Json("1,2,3") : Json::array({Json::map({{"uid", 1}, {"type", 2}}), 3});
    spoil(payload, 3);
    server.push(tag, payload);
    pass(kUpdate);
  }
  takeErrors();
}

INSTANTIATE_TEST_SUITE_P(Each, StrangeAnswers, testing::Range(1, 9));

}  // namespace
