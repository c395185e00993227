// A general of a state who has been caught speaks: on his way to the hall of worthies, or when the player wants him there.
#include "game/city/building_manager.h"
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/config/pictures.h"
#include "game/core/session.h"
#include "game/heroes/captive.h"
#include "game/heroes/hero_face.h"
#include "game/items/items.h"
#include "game/net/pushes.h"
#include "game/player/hero.h"
#include "game/player/lord.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

constexpr Color kBase{218, 196, 159}, kGreen{138, 255, 68}, kBlue{128, 170, 255};
constexpr float kSize = 24;

class GeneralTalk : public Dialog {
 public:
  GeneralTalk() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_ok"].onTap([this] {
      const auto go = std::exchange(act, {});
      close();
      go({});
    });
  }

 private:
  // "unlock", "female_unlock" or "surrender", the captive, and what follows: else the way to the hall.
  void open(const Args& given) override {
    const Captive captive{given.el(2)};
    const bool asksPrice = given.el(1).text() == "surrender";
    act = given.calls(3) ? given.call(3) : goToHall;
    drawRoundFace(ui["pnl_head"], getHeroImagePath(captive.hero()));
    ui["pnl_head"]["aura"].color(QUA_CLR[qualityOf(captive)]);
    ui["btn_close"].text(tr(asksPrice ? "我去准备" : "暂时不要"));
    ui["btn_ok"].text(tr(asksPrice ? "给你" : "前往招募"));
    write(ui["pnl_text"], asksPrice ? demand(captive) : defiance(captive, given.el(1).text() == "female_unlock"), kCentred);
  }

  static void goToHall(const Json&) {
    DialogManager.closeAllDialog();
    BuildingManager::openMenu(BuildingType::TAVERN);
  }

  static int qualityOf(const Captive& captive) { return Hero{ConfigData::row("hero", captive.hero())}.quality(); }

  static Runs defiance(const Captive& captive, bool byLady) {
    const std::string name = ConfigData::getHeroName(captive.hero());
    const Color color = Colors::hero(qualityOf(captive));
    return runs(byLady ? "名将|{1}|已被押赴|聚贤馆|。名将|{2}|:今日汝以美人计擒吾，非吾不敌，吾绝不轻易屈服！"
                       : "名将|{1}|已被押赴|聚贤馆|。名将|{2}|:今日失手为你所趁，非战之罪，我绝不轻易屈服！",
                {kBase, color, kBase, kGreen, kBase, color, kBase}, {name, name}, kSize);
  }

  static Runs demand(const Captive& captive) {
    const std::string name = ConfigData::getHeroName(captive.hero()), price = getRewardStr(rewardList(captive.price(Uinfo::getOfficeLv())));
    const Color color = Colors::hero(qualityOf(captive));
    if (Uinfo::getOfficeLv() >= captive.office())
      return runs("名将|{1}|:你也算是一条骁勇多谋的好汉！不过想要我向你称臣，还尚不够格，你若能拿出|{2}|，我兴许会考虑一下！",
                  {kBase, color, kBase, kGreen, kBase}, {name, price}, kSize);
    return runs("名将|{1}|:你连|{2}|的爵位都未达到！算了，虽你爵位过低，但我敬你有经天纬地之才，若你拿出双倍的诚意：|{3}|，我兴许会考虑考虑！",
                {kBase, color, kBase, kBlue, kBase, kGreen, kBase}, {name, ConfigData::getOfficeName(captive.office()), price}, kSize);
  }

  std::function<void(const Json&)> act;
};
const DialogEntry<GeneralTalk> entry{
    "GeneralTalk", {.layout = "GeneralTalk", .sample = {"surrender", Json::map({{"hid", 1000201}, {"surrend_items", "11017|40,1|500000"}})}}};

const Loads listening{
    Loads::START,
    [] { session().on(EventName::GENERAL, [](const Json& hero) { openDialog("GeneralTalk", "unlock", Json::map({{"hid", hero.whole()}})); }); }};

}  // namespace
