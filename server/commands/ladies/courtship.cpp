// The ladies: how they are won, whom they serve, and what comes of it.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "game/ladies/couple.h"
#include "server/commands/ladies/ladies.h"
#include "server/heroes.h"
#include "server/purse.h"
#include "server/today.h"

namespace server {
namespace {

constexpr const char *kLadies = "getFemaleHeroInfos", *kChildren = "getAllHeroSons";
constexpr int64_t kGrowing = 17 * 3600;

std::string tokens(const Lady& lady, int64_t count) { return itemText(lady.token(), count); }

// Who is there already brings pieces of her instead.
Json meet(Player& player, int64_t id) {
  // An id without a row in the configuration brings nothing and leaves the records untouched.
  const Json known = ConfigData::find("female_hero", id);
  if (!known) return {};
  // Only the first entry of what give answers is returned, so that both branches describe a single
  // gain.
  if (ladyRecord(player, id)) return give(player, itemText(known["fh_itemid"].whole(), known["fh_piece_add"].whole())).el(1);
  // She starts with no hero, at the first level and with the quality of her configuration row.
  // "skills" and "days" are absent until learn and meetAgain write them.
  const Json lady = Json::map(
      {{"fhid", id}, {"h_id", 0}, {"status", 0}, {"fh_qua", known["fh_qua"]}, {"fh_flv", 1}, {"fh_flv_exp", 0}, {"isborn", 0}, {"add_fexp_ts", 0}});
  keepLady(player, lady);
  return Json::map({{"itemid", LADY_CARD}, {"count", lady}});
}

// For this item the number after the bar is the lady's id and not a count: the market writes
// LADY_CARD with her "fhid" there.
const Gain gain{LADY_CARD, meet};

// Owning her has to be ruled out before the payment, since meet would otherwise hand out pieces in
// exchange for the tokens. The price follows from the quality that she starts with.
Json summon(Player& player, int64_t id) {
  const Lady lady{ConfigData::find("female_hero", id)};
  if (!lady || ladyRecord(player, id)) return refuse("已拥有该女将");
  if (!pay(player, tokens(lady, lady.tokensNeeded()))) return refuse("女将碎片不足");
  meet(player, id);
  return ok();
}

// No tokens needed means that her quality is already at its top. The answer carries the changed
// record.
Json breakThrough(Player& player, const Json& lady) {
  const int64_t needed = Lady{lady}.tokensNeeded();
  if (needed == 0) return refuse("突破已满");
  if (!pay(player, tokens({lady}, needed))) return refuse("女将碎片不足");
  return ok(changeLady(player, lady["fhid"].whole(), [](Json& now) { now.set("fh_qua", Lady{now}.quality() + 1); }));
}

// Keeps the bond one to one: the lady who served this hero leaves him, and the new one leaves the
// hero she had. Both partings come before "h_id" is set, because part puts it back to 0 and notes
// the old hero from it.
Json assign(Player& player, int64_t id, int64_t hero) {
  if (!heroRow(player, hero)) return refuse("没有这名武将");
  const Json before = rows::find(player.data(kLadies), "h_id", hero);
  if (before["fhid"].whole() == id) return refuse("该女将已委派给这名武将");
  if (before) part(player, before);
  if (Lady{ladyRecord(player, id)}.hero()) part(player, ladyRecord(player, id));
  changeLady(player, id, [&](Json& lady) { lady.set("h_id", hero); });
  return ok();
}

// Needs the same level from which befriend opens her skills, and works once until they part, which
// clears "status".
Json marry(Player& player, const Json& lady) {
  if (Lady{lady}.level() < Lady::kMarries || Lady{lady}.married()) return refuse("无法喜结连理");
  changeLady(player, lady["fhid"].whole(), [](Json& now) { now.set("status", 1); });
  return ok();
}

// The next one that this couple can have, if they are close enough for one more.
Json nextChild(const Player& player, const Lady& lady) {
  // All children of the hero count towards the limit, whoever their mother is, while the limit
  // itself depends on the level of this lady.
  const Json before = childrenOf(player, lady.hero());
  if (before.size() >= ConfigData::find("female_hero_flv", lady.level())["max_son_count"].whole()) return {};
  // The first row that fits wins, so the order of the configuration decides. A "need_fhid" of 0
  // accepts any mother, and a child that he already has is passed over.
  for (const Json& child : ConfigData::rows("hero_son"))
    if (const int64_t mother = child["need_fhid"].whole();
        child["need_hid"].whole() == lady.hero() && (mother == 0 || mother == lady.id()) && !rows::find(before, "hsid", child["hsid"].whole()))
      return child;
  return {};
}

// Once a day. It brings a child or a story every other time.
Json meetAgain(Player& player, const Json& before) {
  constexpr int64_t kPoints = 100, kTokens = 5;
  // While a child is still at home there are no meetings either, so leaveHome or a parting has to
  // come first.
  if (!Lady{before}.married() || Lady{before}.hasChild() || before["add_fexp_ts"].whole() > player.now()) return refuse("每日只能亲密互动一次");
  // Points are added first, so a level reached by this very meeting already counts when nextChild
  // looks up how many children are allowed.
  changeLady(player, before["fhid"].whole(), [&](Json& lady) {
    befriend(lady, kPoints);                               // however fast it grows otherwise: the story says so many
    lady.set("add_fexp_ts", nextHour(player.now(), 0));
    // Counts from 0: the first, third and fifth meetings try for a child, the second and fourth
    // bring a story. When no child is due on its turn, that meeting brings points alone.
    const int64_t day = lady["days"].whole();
    lady.set("days", day + 1);
    if (const Json child = day % 2 == 0 ? nextChild(player, {lady}) : Json()) {
      for (const auto& [field, value] : {std::pair<const char*, Json>{"isborn", 1},
                                         {"born_hsid", child["hsid"]},
                                         {"born_startts", player.now()},
                                         {"hero_son_born_need_ts", kGrowing}})
        lady.set(field, value);
      // The child joins the hero's children at birth and so counts towards the limit at once;
      // isAtHome tells it from the grown ones.
      player.change(kChildren, [&](Json& all) { all.add(Json::map({{"hsid", child["hsid"]}, {"h_id", lady["h_id"]}})); });
    } else if (day % 2) {
      // The tokens wait in her record until takeStory hands them out. A reward that is still
      // waiting is replaced, not added to.
      lady.set("chip_story_reward", tokens({lady}, kTokens));
    }
  });
  return ok();
}

// The text is copied and then cleared before anything is given, so one reward can't be collected
// twice.
Json takeStory(Player& player, const Json& lady) {
  const std::string reward = lady["chip_story_reward"].text();
  if (reward.empty()) return refuse("没有可领取的奖励");
  changeLady(player, lady["fhid"].whole(), [](Json& now) { now.set("chip_story_reward", ""); });
  give(player, reward);
  return ok(reward);
}

// Ends the childhood by clearing "isborn", while the entry among the hero's children stays.
Json leaveHome(Player& player, const Json& lady) {
  if (!Lady{lady}.hasChild() || !childhood({lady}, player.now()).isOver) return refuse("子女尚未成年");
  const Json child = ConfigData::find("hero_son", lady["born_hsid"].whole());
  changeLady(player, lady["fhid"].whole(), [](Json& now) { now.set("isborn", 0); });
  // Some children join as a hero or a lady of their own; 0 means that there is none. A daughter
  // whom he already has brings pieces, as meet decides.
  if (const int64_t hero = child["add_hid"].whole()) newHero(player, hero);
  if (const int64_t daughter = child["add_fhid"].whole()) meet(player, daughter);
  return ok();
}

// Gives back the level that part wrote down, for gold. The note is removed with it, so each
// parting can be undone once.
Json restore(Player& player, const Json& lady) {
  if (!Lady{lady}.mayReturn()) return refuse("无需恢复亲昵度");
  const WayBack way = wayBack({lady});
  if (!payGold(player, way.gold)) return refuse("元宝不足");
  changeLady(player, lady["fhid"].whole(), [&](Json& now) {
    now.set("fh_flv", way.level);
    now.set("fh_flv_exp", 0);
    now.remove("rebackInfo");
    // Adds no points, but sets "skill_open" again to suit the restored level; part had cleared it.
    befriend(now, 0);
  });
  return ok(way.gold);
}

// The client names the ability, not its place. Which place holds it differs from lady to lady, so
// it is searched for in what ladySkills lists.
Json learn(Player& player, const Json& lady, int64_t ability) {
  const Json all = ladySkills(lady);
  for (int64_t place = 1; place <= all.size(); ++place) {
    const Json skill = all.el(place), next = skill["next"];
    if (next["ability_type"].whole() != ability) continue;
    // A next step without "skill_lv" means that the configuration has no further level.
    if (!skill["unlock"].flag() || !next["skill_lv"]) return refuse("无法升级");
    if (Lady{lady}.level() < next["fh_flv"].whole()) return refuse(fmt::format("女将亲密度达到Lv{}后可继续升级", next["fh_flv"].whole()));
    if (!pay(player, next["stuff"].text())) return tooPoor(player, next["stuff"].text());
    Json levels = Json::array();
    // The whole list is written anew, as a lady who has learned nothing may have none: with levels
    // 1, 0, 0 and place 2 it becomes 1, 1, 0.
    for (int64_t each = 1; each <= all.size(); ++each) levels.add(lady["skills"].el(each).whole() + (each == place));
    // Read from the changed record, so the answer already shows the new level and the step after
    // it.
    Json learned = ladySkills(changeLady(player, lady["fhid"].whole(), [&](Json& now) { now.set("skills", levels); })).el(place);
    learned.set("item_index", place);
    return ok(learned);
  }
  return refuse("没有这项技能");
}

// Of one who is there, named first.
template <class Act> Command::Answer ofLady(Act act) {
  // The act receives the record as it stood when the command came. It can't write to it, and has
  // to go through changeLady, after which its copy is out of date.
  return [act](Player& player, const Json& arguments) {
    const Json lady = ladyRecord(player, arguments.el(1).whole());
    return lady ? act(player, lady) : refuse("没有这名女将");
  };
}

const Command replies[] = {
    {"combineFemaleHeroPiece", [](Player& player, const Json& arguments) { return summon(player, arguments.el(1).whole()); }},
    {"upgradeFemaleHeroQua", ofLady(breakThrough)},
    {"putOnFemaleHero",
     [](Player& player, const Json& arguments) {
       // Checked by hand, since ofLady passes on the lady alone and the hero's id is needed too.
       return ladyRecord(player, arguments.el(1).whole()) ? assign(player, arguments.el(1).whole(), arguments.el(2).whole()) : refuse("没有这名女将");
     }},
    {"putOffFemaleHero", ofLady([](Player& player, const Json& lady) {
       part(player, lady);
       return ok();
     })},
    {"pairFemaleHero", ofLady(marry)},
    {"addFemaleHeroFriendShip", ofLady(meetAgain)},
    {"gainChipStoryReward", ofLady(takeStory)},
    {"doHeroSonLeaveHome", ofLady(leaveHome)},
    {"rollBackFemale", ofLady(restore)},
    {"getFemaleHeroSkillInfo", ofLady([](Player&, const Json& lady) { return ok(ladySkills(lady)); })},
    {"upgradeFemaleHeroSkill",
     [](Player& player, const Json& arguments) { return learn(player, ladyRecord(player, arguments.el(1).whole()), arguments.el(2).whole()); }},
    {"getHeroSons", [](Player& player, const Json& arguments) { return ok(childrenOf(player, arguments.el(1).whole())); }},
};

}  // namespace
}  // namespace server
