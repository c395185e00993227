// The wash shop: equipment gets other skills, by luck; treasures get better ones for what they are refined with.
#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/deeds.h"
#include "server/pieces.h"
#include "server/purse.h"

namespace server {
namespace {

constexpr int kSecretPlace = 4, kSecretFrom = 4;           // kSecretFrom: the quality
constexpr int64_t kFreeWash = 19, kMost = 12, kEvery = 600;   // the item that stands for one; so many, one after so many seconds

struct Skill {
  int64_t type = 0, level = 0;
};

std::vector<Skill> skillsOf(const Json& piece) {
  std::vector<Skill> all;
  for (const std::string& entry : fields(piece["wash_info"].text(), ',')) all.push_back({numbers(entry, '|').front(), numbers(entry, '|').back()});
  return all;
}

void teach(Json& piece, const std::vector<Skill>& skills) {
  std::string text;
  for (const Skill& skill : skills) addField(text, fmt::format("{}|{}", skill.type, skill.level));
  piece.set("wash_info", text);
  piece.set("e_star", skills.size());
  piece.set("has_star_ex", skills.size() == kSecretPlace ? 1 : 0);
}
Json withSkills(Player& player, const Json& equipment, const std::vector<Skill>& skills) {
  return changePiece(player, EQUIPMENT, equipment["ue_id"].whole(), [&](Json& piece) { teach(piece, skills); });
}

int64_t anyType() {
  constexpr int kTypes = 9;
  return roll(1, kTypes);
}

bool isFinished(const Json& piece) {                       // but for the hidden one, its skills are as good as they can be
  const std::vector<Skill> skills = skillsOf(piece);
  const int64_t open = piece["e_max_star"].whole(), best = piece["e_max_star_level"].whole();
  return std::ssize(skills) >= open && std::all_of(skills.begin(), skills.begin() + open, [best](const Skill& skill) { return skill.level >= best; });
}

bool givesSecrets(const Player& player, const Json& piece) {
  constexpr int kSecrets = 113;                            // the technology
  return piece["e_qua"].whole() >= kSecretFrom && rows::find(player.data("getTechFinishedInfo"), "tid", kSecrets);
}

Json counters(Player& player) {
  const int64_t now = player.now(), count = held(player, kFreeWash), since = player.world["washing"]["since"].whole();
  const int64_t more = std::clamp<int64_t>((now - since) / kEvery, 0, std::max<int64_t>(0, kMost - count));
  const int64_t begun = count + more >= kMost ? now : since + more * kEvery;
  if (more > 0) give(player, itemText(kFreeWash, more));
  player.set("washing", "since", begun);
  return Json::map(
      {{"w_cur_num", count + more}, {"w_max_num", kMost}, {"left_ts", begun + kEvery - now}, {"washItem", player.world["washing"]["secrets"]}});
}

Json ownPiece(const Player& player, int kind, const Json& number) { return rows::find(pieces(player, kind), "ue_id", number.whole()); }

int64_t nextLevel(const Player& player, int64_t level, bool forGold) {
  constexpr int64_t kTwiceAsOften = 142, kWeak = 4;        // the activity, and the level from which a step up is then twice as likely
  constexpr int kRare = 5;                                 // for gold one in so many succeeds: gear shall cost what aptitudes do
  const bool isLucky = level == kWeak && activityOf(player, kTwiceAsOften);
  if (forGold) return level + (roll(1, kRare) <= (isLucky ? 2 : 1) ? 1 : 0);
  if (isLucky && roll(1, 3) <= 2) return level + 1;
  return level + roll(-1, isLucky ? 0 : 1);
}

// For gold a skill never gets worse. A hidden one is rare and may be washed out again, but comes for sure when the others are alike and as good as
// they can be.
std::vector<Skill> washed(const Player& player, const Json& piece, bool forGold) {
  constexpr int kSeldom = 40;
  const bool hadSecret = skillsOf(piece).size() == kSecretPlace;
  std::vector<Skill> skills = skillsOf(piece);
  const Skill secret = hadSecret ? skills.back() : Skill{anyType(), piece["e_max_star_level"].whole()};
  skills.resize(static_cast<size_t>(piece["e_max_star"].whole()));
  for (Skill& skill : skills) skill = {anyType(), std::clamp<int64_t>(nextLevel(player, skill.level, forGold), 1, piece["e_max_star_level"].whole())};
  const int64_t best = piece["e_max_star_level"].whole();
  const auto isAlike = [&](const Skill& skill) { return skill.type == skills.front().type && skill.level == best; };
  if (givesSecrets(player, piece) && std::ranges::all_of(skills, isAlike))
    skills.push_back(skills.front());
  else if (hadSecret ? roll(1, 2) == 1 : givesSecrets(player, piece) && roll(1, kSeldom) == 1)
    skills.push_back(secret);
  return skills;
}

Json wash(Player& player, const Json& piece, bool forGold) {
  constexpr int64_t kGold = 5;
  if (!piece || piece["e_qua"].whole() <= 1) return refuse("该装备无法洗炼");
  counters(player);                                        // with those that have come meanwhile
  if (forGold ? !payGold(player, kGold) : !pay(player, fmt::format("{}|1", kFreeWash))) return refuse(forGold ? "元宝不足" : "免费次数不足");
  const Json after = withSkills(player, piece, washed(player, piece, forGold));
  did(player, Deed::Washed, piece["e_id"].whole());
  return ok(after, counters(player), forGold ? kGold : 0);
}

Json washSecret(Player& player, const Json& piece) {
  constexpr int64_t kGold = 200;
  if (!piece || !givesSecrets(player, piece) || !isFinished(piece)) return refuse("该装备无法激活秘技");
  const int64_t free = player.world["washing"]["secrets"].whole();
  if (free == 0 && !payGold(player, kGold)) return refuse("元宝不足");
  player.set("washing", "secrets", std::max<int64_t>(0, free - 1));
  std::vector<Skill> skills = skillsOf(piece);
  skills.resize(kSecretPlace);
  skills.back() = {anyType(), piece["e_max_star_level"].whole()};
  const Json after = withSkills(player, piece, skills);
  return ok(after, counters(player), free > 0 ? 0 : kGold);
}

// A treasure gets a new skill, or one of its own rises; once all are finished it is ready for the hidden one.
Json refine(Player& player, const Json& piece, bool secret) {
  if (!piece || piece["secretWash"].flag() != secret) return refuse("该宝物无法精炼");
  if (!secret && isFinished(piece)) return refuse("该宝物已精炼至最高");
  const Json row = ConfigData::find("season_talisman", piece["e_id"].whole());
  const std::string price = row[secret ? "secret_refine_stuff" : "refine_stuff"].text();
  if (!pay(player, price)) return tooPoor(player, price);
  const int64_t best = piece["e_max_star_level"].whole();
  std::vector<Skill> skills = skillsOf(piece);
  const auto weak = std::ranges::find_if(skills, [best](const Skill& skill) { return skill.level < best; });
  if (secret)
    skills.push_back({anyType(), best});
  else if (std::ssize(skills) < piece["e_max_star"].whole())
    skills.push_back({anyType(), 1});
  else if (weak != skills.end())
    ++weak->level;
  return ok(changePiece(player, TREASURE, piece["ue_id"].whole(), [&](Json& now) {
    teach(now, skills);
    now.set("secretWash", !secret && skills.size() < kSecretPlace && now["e_qua"].whole() >= kSecretFrom && isFinished(now) ? 1 : 0);
  }));
}

const Command replies[] = {
    {"getWashInfo", [](Player& player, const Json&) { return ok(counters(player)); }},
    {"reflashWash",
     [](Player& player, const Json& arguments) {
       constexpr int64_t kForGold = 2;
       return wash(player, ownPiece(player, EQUIPMENT, arguments.el(1)), arguments.el(2).whole() == kForGold);
     }},
    {"equipGoldWashSecret", [](Player& player, const Json& arguments) { return washSecret(player, ownPiece(player, EQUIPMENT, arguments.el(1))); }},
    {"doSeasonTalismanRefine",
     [](Player& player, const Json& arguments) { return refine(player, ownPiece(player, TREASURE, arguments.el(1)), false); }},
    {"doSeasonTalismanSecretRefine",
     [](Player& player, const Json& arguments) { return refine(player, ownPiece(player, TREASURE, arguments.el(1)), true); }},
};

}  // namespace
}  // namespace server
