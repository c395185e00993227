#include "game/buildings/talent_bar.h"

#include <cmath>

#include "game/buildings/talents.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/ui/actions.h"
#include "game/ui/effects.h"
#include "game/ui/managers.h"
#include "game/ui/question.h"

namespace {

constexpr int kForging = 1, kYield = 3;
constexpr int kSmithsFrom = 23;                            // the lord's level; the smithy itself hires at any, and so does the recast

struct Words {
  const char *name = "", *would = "", *does = "";          // what the first of them would do, what the hired one does
  int first;                                               // of his kind
};
constexpr Words kWords[] = {{},
                            {"铁匠", "可减少{1}打造时间", "打造装备时间减少 {1}", 1001},
                            {"研究员", "可加快{1}研究进度", "科技研究进度加快 {1}", 2001},
                            {"内政官", "可提升{1}%基础产量", "资源产量增加 {1}%", 3001},
                            {"铁匠", "可减少{1}重铸时间", "重铸装备时间减少 {1}", 1001}};

std::string effect(const char* text, int talent) {
  const Talent who = Talent::of(talent);
  if (!who) return "";
  const int64_t strength = talentStrength(talent);
  return who.kind() == kYield ? tr(text, {(strength + 50) / 100}) : tr(text, {timeText(strength, TimeText::WordsToMinute)});
}

}  // namespace

TalentBar::TalentBar(const Widget& ui, Scope& itsShown, int itsKind) : bar(ui["talent_bar"]), shown(itsShown), kind(itsKind) {
  bar.onTap([this] {
    bar["img_hand"].hide();
    employ();
  });
  bar["img_hand"].node()->run(Actions::upAndDown2(0.5, 8));
}

void TalentBar::open() {
  hires.clear();
  rows = {};
  offer = {};
  isWanted = false;
  fetch = {};
  next.emplace(shown, [this] { fetch(); });
  bar["img_hand"].hide();
  highlight(bar["img_qua"], "blacksmith_employee", false);
  drawNobody();
}

bool TalentBar::isLocked() const {
  const ConfigData::Talent talent = ConfigData::getTalentCfg(kind);
  return Uinfo::getBuildingLvByType(talent.building) < talent.level;
}

bool TalentBar::isOpen(Tell how) const {
  if (!hiringOpen(kind, how)) return false;
  const bool isGrown = kind != kForging || Uinfo::getPlayerLv() >= kSmithsFrom;
  if (!isGrown) tell(how, runs("需要主公等级到达{1}级", {}, {kSmithsFrom}));
  return isGrown;
}

bool TalentBar::canHire() const {
  if (!hiringOpen(kind) || (isSmith(kind) && Uinfo::getPlayerLv() < kSmithsFrom)) return false;
  const std::optional<Hire> last = lastHire(hires, kind);
  return !last || !last->active() || (last->talent != HireOffer{offer}.forSilver() && last->talent != HireOffer{offer}.forGold());
}

void TalentBar::drawNobody() const {
  const ConfigData::Talent talent = ConfigData::getTalentCfg(kind);
  bar["img_face"].picture("look/nobody.png");
  bar["img_qua"].picture("look/portrait-1.png");
  bar["pnl_time"].hide();
  if (isLocked()) {
    bar["lbl_name"].text(tr("{1}{2}级解锁Lv.1{3}", {ConfigData::getBuildingName(talent.building), talent.level, tr(kWords[kind].name)}));
    bar["lbl_effect"].text(effect(kWords[kind].would, kWords[kind].first));
  } else {
    bar["lbl_name"].text(fetch ? tr("{1}(未雇佣)", {talent.name}) : talent.name);   // the building has not told yet
    bar["lbl_effect"].text(talent.text);
  }
}

void TalentBar::draw() {
  const std::optional<Hire> last = lastHire(hires, kind);
  if (!last || !last->active()) return drawNobody();
  const Talent who = Talent::of(last->talent);
  if (!who) return;
  bar["lbl_name"].text(ConfigData::getTalentNameLv(last->talent));
  bar["lbl_effect"].text(effect(kWords[who.kind()].does, last->talent));
  bar["img_face"].picture(ConfigData::getTalentImagePath(last->talent));
  bar["img_qua"].picture(fmt::format("look/portrait-{}.png", who.quality()));
  bar["pnl_time"].show();
  countdown(shown, bar["lbl_time"], {.end = last->end, .style = TimeText::LongClock});
}

void TalentBar::show(const Json& itsHires, const Json& itsOffer, Fn itsFetch, bool asks) {
  rows = itsHires;
  offer = itsOffer;
  fetch = std::move(itsFetch);
  hires = readHires(rows);
  const bool can = canHire();
  highlight(bar["img_qua"], "blacksmith_employee", can);
  draw();
  const std::optional<Hire> last = lastHire(hires, kind);
  next->due(last && last->active() ? last->end : 0);
  if (std::exchange(isWanted, false)) return employ();
  if (asks && kind == kYield && can && !(last && last->active())) yesno(shown, {.text = runs("内政官已过期，是否重新招募？")}, [this] { employ(); });
}

void TalentBar::employ(const Fn& before, bool explains) {
  if (!isOpen(explains ? Tell::Window : Tell::Silent)) return;
  if (!fetch) return void(isWanted = true);                // until the building has told who would serve
  if (before) before();
  const std::function<void(const Json&)> hired = shown.guard([this](const Json& reply) { took(reply); });
  openDialog("EmployTalent", Json::array({rows, offer}), hired);
}

void TalentBar::took(const Json& reply) {
  fetch();
  show(reply.el(3), offer, fetch);
  if (isSmith(kind)) EventCenter::dispatchEvent(EventName::BLACKSMITH_EMPLOYED);
}

void TalentBar::showHand() { bar["img_hand"].show(); }
