#include "game/ladies/lady.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/names.h"
#include "game/config/pictures.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/items/items.h"
#include "game/ladies/child.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero.h"
#include "game/player/portraits.h"
#include "game/player/refetch.h"
#include "game/ui/colors.h"
#include "game/ui/hold.h"

namespace {

int64_t tokensFor(const Lady& lady) { return ConfigData::getUnlockHeroPieceNum(lady.quality()); }

int serviceOf(int hero, const Json& heroes) {              // its place in the order of the list
  constexpr Duty kOrder[] = {Duty::Army, Duty::Wall, Duty::Resource, Duty::Free};
  const Json row = rows::find(heroes, Hero::kId, hero);
  return row ? static_cast<int>(std::ranges::find(kOrder, Hero{row}.duty()) - kOrder) : static_cast<int>(std::size(kOrder));
}

const char* signOf(int ability) {
  using namespace ABILITY_TYPE;
  switch (ability) {
    case ABILITY_TYPE_ATK: return "look/buff-attack.png";
    case ABILITY_TYPE_DEF: return "look/buff-defence.png";
    case ABILITY_TYPE_FORCIABLE_ATK: return "look/buff-storm.png";
    case ABILITY_TYPE_FORCIABLE_DEF:
    case ABILITY_TYPE_FEMALE_FORCIABLE_DEF: return "look/buff-guard.png";
    case ABILITY_TYPE_EXTRA_INC: return "look/buff-talent.png";
    default: return "look/buff-troops.png";
  }
}

struct ChildKind {
  int64_t type;
  const char *name, *promise;
};
constexpr ChildKind kChildren[] = {{1, "后勤", "出师加成\n父辈属性"}, {2, "武将〔child〕", "出师后可\n上阵杀敌"}, {3, "女将", "出师后可\n成女将"}};
const ChildKind& childKind(const Json& child) {
  const auto kind = std::ranges::find(kChildren, child["hs_type"].whole(), &ChildKind::type);
  return kind == std::end(kChildren) ? kChildren[0] : *kind;
}

}  // namespace

Lady ladyBy(int id) {
  const Json own = FemaleHeroOperate::getFemaleHeroInfoById(id);
  return {own ? own : ConfigData::find("female_hero", id)};
}

std::vector<ListedLady> listLadies(const Json& owned, const Json& tokens, const Json& heroes) {
  std::vector<ListedLady> all;
  for (const Json& row : owned) all.push_back({{row}, Lady{row}.hero() ? LadyStanding::Serves : LadyStanding::Rests});
  for (const Json& row : tokens) {
    const auto [token, count, record] = Item::of(row);
    const Lady lady{ConfigData::getFemaleHeroInfoByPiece(token)};
    if (!lady || count <= 0 || rows::find(owned, Lady::kId, lady.id())) continue;
    all.push_back({lady, count >= tokensFor(lady) ? LadyStanding::Callable : LadyStanding::Unknown});
  }
  std::ranges::sort(all, {}, [&heroes](const ListedLady& each) {
    const int service = each.standing == LadyStanding::Serves ? serviceOf(each.lady.hero(), heroes) : 0;
    return std::tuple(each.standing, service, -each.lady.quality(), each.lady.id());
  });
  return all;
}

std::string childPicture(const Json& child, int64_t age) {
  constexpr int64_t kBaby = 4, kSmall = 12;
  if (age <= kBaby) return "hero6/yinger.jpg";
  if (age <= kSmall) return child["hs_sex"].whole() == 1 ? "hero6/nanhai.jpg" : "hero6/nvhai.jpg";
  return fmt::format("hero3/{}.jpg", Child{child}.picture());
}

std::string kindOfChild(const Json& child) { return tr(childKind(child).name); }
std::string promiseOf(const Json& child) { return tr(childKind(child).promise); }
std::string helpOf(const Json& child) {
  const Abilities help = shownAbilities({ConfigData::getHeroSonBaseAbility(Child{child}.id())});
  if (help.empty()) return "";
  return tr("增加{1}{2}点{3}", {ConfigData::getHeroName(Child{child}.father()), help[0].value, ABILITY_NAME(help[0].type)});
}

Board board(const Lady& lady, int64_t now, bool seen) {
  if (lady.hasChild()) return seen ? Board{.panel = "pnl_children"} : Board{.say = Board::Birth, .button = "btn_next"};
  if (seen && !lady.row["chip_story_reward"].text().empty()) return {.panel = "pnl_piece"};
  const bool back = lady.mayReturn();
  if (lady.level() < Lady::kMarries) return {.say = back ? Board::Nothing : Board::Advice, .back = back};
  if (!lady.married()) return {.button = "btn_marry", .back = back};
  if (lady.nextMeeting() <= now) return {.say = Board::Hope, .button = "btn_birth", .back = back};
  if (!seen) return {.say = Board::Love, .button = "btn_next"};
  return {.say = back ? Board::Once : Board::OnceAndHope, .back = back};
}

Runs hopeOf(int64_t children) {
  constexpr const char* kNext[] = {"二胎", "三胎", "四胎", "五胎"};
  constexpr Color kMark = LightWindowTxtColor::GREEN, kInk = LightWindowTxtColor::CUSTOM;
  if (children <= 0) return runs("亲昵等级8|后亲密互动有几率生儿育女", {kMark, kInk});
  const Json level = rows::find(ConfigData::rows("female_hero_flv"), "max_son_count", children + 1);   // the lowest stands first
  if (!level || children > std::ssize(kNext)) return runs("当前武将已子孙满堂", {kInk});
  return runs("亲昵等级{1}|后亲密互动有几率生育{2}", {kMark, kInk}, {level["lv"], tr(kNext[children - 1])});
}

void refetchLadies(Scope& scope, Fn then) {
  refetch(scope, {InfoType::ALL_FEMALE_HERO, InfoType::ALL_HERO}, [hold = holdTouches(), then = std::move(then)](bool) {
    if (then) then();
  });
}

OnReply ladiesChanged(const Scope& scope, Fn then) {
  return [then = Fn(scope.guard(std::move(then)))](const Reply&) { refetchLadies(session(), then); };
}

void drawLady(const Widget& cell, const Lady& lady, bool grey) {
  cell["face"].picture(getFemaleHeroHeadPath(lady.id())).grey(grey);
  drawQuality(cell, lady.quality());
  cell["seal"].hide();                                     // of soldiers
  cell["name"].text(ConfigData::getFemaleHeroName(lady.id()));
}

void drawAbilities(const Widget& holder, std::string_view name, const Abilities& all) {
  constexpr size_t kLines = 3;
  const Abilities shown = shownAbilities(all, kLines);
  for (size_t line = 0; line < kLines; ++line) {
    const Widget cell = holder[fmt::format("{}_{}", name, line + 1)];
    cell.show(line < shown.size());
    if (line >= shown.size()) continue;
    cell["sign"].picture(signOf(shown[line].type));
    cell["name"].text(ABILITY_NAME(shown[line].type));
    cell["value"].text(fmt::format("+{}", shown[line].value));
  }
}

void drawMatch(const Widget& stars, int64_t match) {
  constexpr int kMost = 12;
  for (int star = 1; star <= kMost; ++star) stars[fmt::format("star_{}", star)].show(star <= match);
}
