// Red packets: recharging, or spending in the festival, brings draws, and each draw opens one of those that are still closed.
#include "game/activities/page.h"
#include "game/core/amount.h"
#include "game/draws/lights.h"
#include "game/items/gain.h"
#include "game/items/item_flights.h"
#include "game/items/items.h"
#include "game/items/remedy.h"

namespace {

struct PacketKind {
  const char *info, *draw;
  bool isFestival = false;
};
constexpr PacketKind kRecharge{"getAct167Info", "doAct167"}, kFestival{"getAct606Info", "doAct606", true};

struct Packets {
  Json all{}, steps{}, opened{};                           // what is in them; what earns a draw each; which have been opened
  int64_t progress = 0;

  std::vector<int> closed() const {
    std::vector<int> places;
    for (int place = 1; place <= all.size(); ++place)
      if (!opened.el(place).flag()) places.push_back(place);
    return places;
  }
  int64_t reached() const {
    int64_t count = 0;
    while (count < steps.size() && steps.el(count + 1)["charge"].whole() <= progress) ++count;
    return count;
  }
  int64_t draws() const { return std::max<int64_t>(0, reached() + static_cast<int64_t>(closed().size()) - all.size()); }
  int64_t next() const { return steps.el(reached() + 1)["charge"].whole(); }                  // 0 when all are reached
};

class RedPackets : public ActivityPage {
 public:
  explicit RedPackets(const PacketKind& kind) : kind(kind) {
    ui["btn_choose"].onTap([this] { draw(); });
    if (kind.isFestival) return;
    write(ui["pnl_desc"],
          runs("充值元宝领红包抽取次数，每充满进度条一次，获得抽红包次数1次。最多可获得8次机会。", {DarkWindowTxtColor::CUSTOM}, {}, 24),
          {.lineSpace = 10});
    ui["btn_charge"].onTap([] { openCharge(); });
  }

 private:
  void load() override {
    ui["light"].hide();
    timeLeft(ui["lbl_last_time"]);
    ask(shown, Request(kind.info).tell(Tell::Toast), [this](const Reply& reply) {
      packets = {reply.el(2), reply.el(3), reply.el(4), reply.el(5).whole()};
      refresh();
    });
  }

  void refresh() override {
    if (!packets.all) return;
    for (int place = 1; place <= packets.all.size(); ++place) drawPacket(place, packets.all.el(place), packets.opened.el(place).flag());
    const int64_t goal = packets.next() ? packets.next() : packets.steps.el(packets.steps.size())["charge"].whole();
    ui["lbl_cur_time"].text(tr("当前可抽次数：{1}", {packets.draws()}));
    ui["btn_choose"].grey(packets.draws() <= 0);
    ui["lbl_charge"].text(tr("当前进度：{1}/{2}", {packets.progress, goal}));
    ui["pb_charge"].percent(percentOf(packets.progress, goal));
    if (kind.isFestival)
      write(ui["pnl_desc"], festivalAim(), kCentred);
    else
      ui["lbl_desc_time"].text(aim());
  }
  void drawPacket(int place, const Json& packet, bool isOpen) const {
    const char* const closed = packet["grand"].whole() == 1 ? "ui_hp/images/img_0358.png" : "ui_hp/images/img_0356.png";
    const auto part = [&](const char* name) { return ui[fmt::format("{}{}", name, place)]; };
    part("img").picture(isOpen ? "ui_hp/images/img_0357.png" : closed);
    part("img").onTap([held = getRewardTable(packet["reward"])] { openDialog("RewardWindow", rewardList(held)); });
    part("img_opened").show(isOpen);
  }

  std::string aim() const {
    if (packets.next()) return tr("充满{1}可获得1次抽红包机会", {packets.next()});
    return packets.draws() > 0 ? tr("今日还有抽红包次数{1}次", {packets.draws()}) : tr("今日的抽红包次数已用尽");
  }
  Runs festivalAim() const {
    constexpr float kText = 26;
    constexpr Color kInk = DarkWindowTxtColor::CUSTOM, kCount = DarkWindowTxtColor::GREEN;
    if (packets.next())
      return placed("消耗{1}{2}，可获得|{3}次|抽红包机会", {kInk, kCount, kInk},
                    {{RIE("ui_hp/icon/icon_040.png")}, {RTE(std::to_string(packets.next()), kText, kInk)}, {RTE("1", kText, kCount)}}, kText);
    if (packets.draws() > 0) return runs("今日还有抽红包次数|{1}次|", {kInk, kCount}, {packets.draws()}, kText);
    return runs("今日的抽红包次数已用尽", {kInk}, {}, kText);
  }

  void draw() {
    if (!packets.all) return;
    if (packets.draws() <= 0) return tell(Tell::Toast, runs("当前没有可抽取次数"));
    ask(shown, Request(kind.draw).tell(Tell::Toast).store(gained(3, Show::None)), [this](const Reply& reply) {
      const int place = reply.el(2).as<int>();
      const Fn arrived = [this, place, won = getRewardTable(reply.el(3))] { unpack(place, won); };
      const std::vector<LightStep> plan = lightOverPackets(packets.closed(), place);
      if (plan.empty()) return arrived();
      runLight(shown, ui["light"], [this](int each) { return ui[fmt::format("pnl{}", each)]; }, plan, arrived);
    });
  }
  void unpack(int place, const Items& won) {
    packets.opened.set(std::to_string(place), 1);
    if (packets.draws() <= 0) setRedSpot(aid, false);
    refresh();
    const Fn then = [won, tells = kind.isFestival] {
      if (tells) MessageManager::showItemsGet(won);
    };
    openDialog("Activity167_get_reward", packets.all.el(place)["grand"], [won, then] { openDialog("RewardWindow", rewardList(won), true, then); });
  }

  const PacketKind& kind;
  Packets packets;
};
const DialogEntry<RedPackets> recharge{"Activity167", {.layout = "Activity167", .host = Host::Page, .sample = {167}}, kRecharge};
const DialogEntry<RedPackets> festival{"Activity606", {.layout = "Activity606", .host = Host::Page, .sample = {606}}, kFestival};

}  // namespace
