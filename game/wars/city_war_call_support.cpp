// A call for help in a war between players: the server posts it to the chat of the state. Each war has three.
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/player/lord.h"
#include "game/state/season.h"
#include "game/state/state_look.h"
#include "game/ui/managers.h"
#include "game/wars/city_war.h"

namespace {

constexpr int kMost = 3;

struct State {
  std::map<int64_t, int> left{};                           // by war; one that isn't here has all of them
};
AppState<State> my;                                        // a new login brings no more calls

int& leftOf(int64_t war) { return my->left.try_emplace(war, kMost).first->second; }

class CallForHelp : public Dialog {
 public:
  CallForHelp() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_send"].onTap([this] { send(); });
    ui["pnl_deny"].onTap([] { tell(Tell::Toast, runs("本次城战求援次数已达上限", {Colors::GOLD}, {}, 22)); });
  }

 private:
  void open(const Args& given) override {                  // the attacker, the defender, and the number of the war
    attacker = {given.el(1)};
    defender = {given.el(2)};
    war = given.el(3).whole();
    ui["mail_text_field"].text("");
    refresh();
  }

  void refresh() override {
    ui["title_desc"].text(situation());
    ui["num_limit"].text(tr("当前可发送{1}/{2}次", {leftOf(war), kMost}));
    ui["pnl_deny"].show(leftOf(war) == 0);
  }

  std::string situation() const {
    const bool isHis = attacker.castleId().whole() == Uinfo::getCastleId().whole();
    const Spot at = Spot::of(defender.castleId());
    const Json attackers = stateLook(attacker.state()).name, defenders = stateLook(defender.state()).name, attackerName = quoted(attacker.name()),
               defenderName = quoted(defender.name());
    const bool defends = defendsIn(defender);
    if (!isField(defender))
      return defends ? tr("我的城池[{1},{2}]被{3}的{4}发起了城战，请求支援！", {at.x, at.y, attackers, attackerName})
                     : tr("我对{1}的{2}发起了城战[{3},{4}]，请求支援！", {defenders, defenderName, at.x, at.y});
    if (defends) return tr("我国领土[{1},{2}]被{3}的{4}发起战争，请求支援！", {at.x, at.y, attackers, attackerName});
    return isHis ? tr("我对{1}的领地[{2},{3}]发起了战争，请求支援！", {defenders, at.x, at.y})
                 : tr("我国{1}对{2}的领地[{3},{4}]发起了战争，请求支援！", {attackerName, defenders, at.x, at.y});
  }

  void send() {
    const Runs question = runs("本次城战还可请求支援{1}/{2}次，确认发送？", {}, {leftOf(war), kMost});
    yesno(shown, {.text = question}, [this, id = war] {
      constexpr int kAttack = 1, kDefence = 2;
      Request call("sendPlayGroupInfoToChat", id, ui["mail_text_field"].text(), defendsIn(defender) ? kDefence : kAttack);
      ask(shown, call.once().store([id](const Reply&) { leftOf(id) = std::max(0, leftOf(id) - 1); }), [this](const Reply&) {
        tell(Tell::Toast, runs("求援信息已发送"));
        close();
      });
    });
  }

  static bool isField(const Land& target) { return BattleSeasonOperate::isImperialCity() && target.type() == LandType::OPEN; }
  static bool defendsIn(const Land& target) {              // he or his state is attacked
    return isField(target) ? target.owner() == Uinfo::getUState() : target.castleId().whole() == Uinfo::getCastleId().whole();
  }

  Land attacker{}, defender{};
  int64_t war = 0;
};
const DialogEntry<CallForHelp> entry{"city_war_call_support",
                                     {.layout = "city_war_call_support",
                                      .sample = {Json::parse(R"({"castle_id": 1255262, "state": 1, "castle_name": "山河主人"})"),
                                                 Json::parse(R"({"castle_id": 1261264, "state": 2, "castle_name": "青衫旧客"})"), 1}}};

}  // namespace
