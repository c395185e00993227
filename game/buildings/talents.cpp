#include "game/buildings/talents.h"

#include <cmath>

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/core/time_text.h"
#include "game/player/building.h"
#include "game/player/lord.h"
#include "game/player/vip.h"
#include "game/ui/colors.h"

namespace {

using namespace DarkWindowTxtColor;

constexpr int kForging = 1, kResearch = 2, kYield = 3;
constexpr float kLetters = 24;

int palaceLevel() { return Uinfo::getBuildingLvByType(BuildingType::PALACE); }

std::vector<TalentOffer> smiths(int kind, int talent, const std::vector<Hire>& hires) {
  constexpr int kPaid = 7;                                 // the palace from which on the same one is no longer free
  const std::optional<Hire> last = lastHire(hires, kind), active = activeHire(hires, kind);
  std::vector<TalentOffer> all;
  if (!active || active->talent != talent)
    all.push_back({talent, !last || last->talent != talent || palaceLevel() < kPaid ? TalentOffer::Free : TalentOffer::Gold});
  if (!last) return all;
  for (const Json& step : ConfigData::rows("talent_building")) {
    const int palace = step["building_level"].as<int>(), lord = step["user_lv"].as<int>();
    if (HireOffer{step}.kind() != kind || (palace <= palaceLevel() && lord <= Uinfo::getPlayerLv())) continue;
    all.push_back({HireOffer{step}.forGold(), TalentOffer::Later, palace, lord});
    break;
  }
  return all;
}

Runs line(const char* text, const std::string& value) { return {RTE(tr(text), kLetters, CUSTOM_YELLOW), RTE(" " + value, kLetters, GREEN)}; }
Runs gap() { return {RTE("\n", kLetters), RTE("\n", kLetters / 2)}; }

// What each resource gains of it, in two columns.
Runs resources(const std::string& shares) {
  constexpr int kAll = 4, kIron = 10;                      // kIron: the palace that yields it
  constexpr Size kMark{26, 26};
  std::vector<std::string> pairs = fields(shares, ',');
  if (palaceLevel() < kIron) std::erase_if(pairs, [](const std::string& pair) { return numbers(pair, '|')[0] == IRON; });
  for (int next = static_cast<int>(pairs.size()) + 1; next <= kAll; ++next) pairs.push_back(fmt::format("{}|0", next));
  Runs all;
  for (size_t i = 0; i < pairs.size(); ++i) {
    const std::vector<int64_t> pair = numbers(pairs[i], '|');
    const bool gains = pair.back() >= 50;                  // half a percent
    all.push_back(RTE(ConfigData::getItemName(static_cast<int>(pair[0])) + " ", kLetters, CUSTOM_YELLOW));
    all.push_back(RIE(gains ? "look/met.png" : "look/unmet.png", kMark));
    all.push_back(RTE(i % 2 ? "\n" : "    ", kLetters));
  }
  return all;
}

}  // namespace

bool isSmith(int kind) { return kind != kResearch && kind != kYield; }

bool hiringOpen(int kind, Tell how) {
  const ConfigData::Talent talent = ConfigData::getTalentCfg(kind);
  const bool isBuilt = Uinfo::getBuildingLvByType(talent.building) >= talent.level;
  if (!isBuilt) tell(how, runs("{1}{2}级开放{3}", {}, {ConfigData::getBuildingName(talent.building), talent.level, talent.name}));
  return isBuilt;
}

std::vector<TalentOffer> talentOffers(const Json& offer, const std::vector<Hire>& hires) {
  const int kind = HireOffer{offer}.kind(), silver = HireOffer{offer}.forSilver(), gold = HireOffer{offer}.forGold();
  std::vector<TalentOffer> all;
  if (!offer) return all;
  if (isSmith(kind)) {
    all = smiths(kind, gold, hires);
  } else {
    const std::optional<Hire> active = activeHire(hires, kind);
    if (active && active->talent == gold) return all;      // there is none better
    if (!active || active->talent != silver) all.push_back({silver, TalentOffer::Silver});
    all.push_back({gold, TalentOffer::Gold});
  }
  std::erase_if(all, [](const TalentOffer& each) { return !Talent::of(each.talent); });
  return all;
}

std::string talentShare(int talent) { return fmt::format("{}", static_cast<double>(talentStrength(talent)) / 100); }

Runs talentEffect(int talent, bool isFree) {
  const Json row = ConfigData::row("talent", talent);
  const int kind = Talent{row}.kind();
  const std::string saved = timeText(talentStrength(talent), TimeText::WordsToMinute);
  const Runs name = Runs{RTE(ConfigData::getTalentNameLv(talent), kLetters, DarkWindowTxtColor::GOLD)} + gap();
  if (kind == kYield) return name + line("基础资源产量增加", fmt::format("+{}%", talentShare(talent))) + gap() + resources(row["buff"].text());
  if (kind == kResearch) {
    const Runs text = name + line("科技研究进度加快", saved);
    if (row["need_gold"].whole() <= 0) return text;
    const bool isOpen = UinfoInterface::isVipFuncOpen(VIPFUNC::TECH_RESEARCH);
    return text + gap() +
           Runs{RTE(tr(isOpen ? "雇佣后升级太学院的同时也可\n研究科技\n" : "购买VIP5礼包后雇佣该研究员\n可升级太学院的同时研究科技\n"), 22, CUSTOM)};
  }
  const double hours = row["time"].real() / (isFree && kind == kForging ? 7200 : 3600);
  return name + line(kind == kForging ? "装备打造时间减少" : "装备重铸时间减少", saved) + gap() +
         Runs{RTE(tr("铁匠招募后持续时间：{1}", {tr("{1}小时", {fmt::format("{}", hours)})}), kLetters, CUSTOM_YELLOW)};
}
