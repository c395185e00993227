#include "tools/benchmarks/state.h"

#include "engine/director.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/net/message_handler.h"
#include "game/player/getters.h"
#include "game/player/session_loading.h"
#include "game/start/boot.h"

namespace {

std::string records(int count, const std::function<std::string(int)>& fields) {
  std::string text;
  for (int i = 0; i < count; ++i) text += fmt::format("{}{{{}}}", i ? "," : "[1,[", fields(i));
  return text + "]]";
}

// Replies as they come while a session loads: 300 heroes, 3000 pieces of equipment, 500 mails.
struct Reply2MB {
  InfoType::Id type;
  std::string text;
};
std::vector<Reply2MB> replies() {
  const std::string player =
      R"([1,{"player_info":[1,{"uname":"诸葛","ulevel":82,"ugold":500,"server_time":1700000000}],"resource":[1,{"num_coin":0}],"mail":)";
  const std::string mails = records(
      500, [](int i) { return fmt::format(R"("mid":{},"type":1,"title":"战报","ts":{},"text":"{}")", i, 1700000000 + i, std::string(1500, 'm')); });
  return {{InfoType::USER_LOADING, player + mails + "}]"},
          {InfoType::HERO, records(300,
                                   [](int i) {
                                     std::string all = fmt::format(R"("h_id":{},"h_qua":{},"h_lv":{})", 2000000 + i, i % 6 + 1, i % 99);
                                     for (int field = 0; field < 50; ++field) all += fmt::format(R"(,"h_figure_{}":{})", field, i * field);
                                     return all;
                                   })},
          {InfoType::AllEQUIP, records(3000, [](int i) {
             std::string all = fmt::format(R"("ue_id":{},"hero_id":{},"e_id":{},"e_name":"破军戟")", i, 2000000 + i % 300, 101 + i % 5);
             for (int skill = 0; skill < 4; ++skill) all += fmt::format(R"(,"e_{}_ability":"{}|{}","e_value_{}":{})", skill, skill, i, skill, i * 3);
             return all +
                    fmt::format(R"(,"e_atk":{},"e_def":{},"e_blood":{},"e_lock":0,"e_star":{},"e_time":{})", i, i * 2, i * 7, i % 9, 1700000000 + i);
           })}};
}

ByteArray2 push(int tag, std::string_view payload) {
  ByteArray2 frame;
  frame.writeInt(0).writeInt(ProtocolReceive::PUSH_INFO).writeStringUInt(Json::array({tag, payload}).write());
  return frame;
}

}  // namespace

void benchState() {
  const Director program{{75, 134}};
  Log::listen([](std::string_view) {});
  boot();
  const std::vector<Reply2MB> all = replies();
  size_t bytes = 0;
  for (const Reply2MB& each : all) bytes += each.text.size();
  fmt::print("megabytes {:.2f}\n", static_cast<double>(bytes) / 1e6);
  for (int round = 0; round < 5; ++round) {
    renewSession();
    double parsed = 0, applied = 0;
    for (const auto& [type, text] : all) {
      const double start = Time::steady();
      const Json reply = Json::parse(text);
      const double read = Time::steady();
      getterOf(type)->take(reply, {});
      parsed += read - start;
      applied += Time::steady() - read;
    }
    fmt::print("parse_ms {:.2f}  apply_ms {:.2f}\n", parsed * 1000, applied * 1000);
  }

  constexpr int kPushes = 10'000;
  UinfoInterface::initEvents();
  const double start = Time::steady();
  for (int i = 0; i < kPushes; i += 5) {
    MessageHandler::onMessageReceived(push(14, "3,0,0,0"));
    MessageHandler::onMessageReceived(push(40, std::to_string(i)));
    MessageHandler::onMessageReceived(push(33, R"([{"type":1,"int_value":5}])"));
    MessageHandler::onMessageReceived(push(61, ""));       // asks for the player's record
    MessageHandler::onMessageReceived(push(14, "-1,0,0,0"));
  }
  fmt::print("pushes_ms {:.1f}\n", (Time::steady() - start) * 1000);
  if (getItemNum(SILVER) != kPushes / 5 * 2) throw std::runtime_error("a push was missed");
  Log::listen(nullptr);
}
