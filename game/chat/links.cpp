/*
 * Decides whether a chat message leads somewhere, what its text looks like and what a touch opens.
 * A table has one entry for each message type, with a check of the data, an action and, for some,
 * a text with names to fill in. linkOf() finds the entry, dataOf() parses what was sent along, and
 * leads() must agree before anything is opened. isLink(), openLink() and chatRuns() all go through
 * these three, so that what looks like a link and what opens are decided alike. A message that
 * fails the check is still drawn, but without a touch of its own.
 */
#include "game/chat/links.h"

#include "game/bars/main_btn_bar.h"
#include "game/chat/chat_types.h"
#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/config/spot.h"
#include "game/core/session.h"
#include "game/heroes/hero_types.h"
#include "game/heroes/shared_hero.h"
#include "game/net/ask.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/book.h"
#include "game/player/hero.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/shell/game_ui.h"
#include "game/ui/managers.h"

namespace {

constexpr const char* kPanel = "ChatUI";

std::string nameIn(const char* table, const Json& id) { return ConfigData::find(table, id.whole())["name"].text(); }
// An id that is not in the table gives an empty name, which the checks below take as missing.
std::string heroName(const Json& id) { return ConfigData::find("hero", id.whole()) ? ConfigData::getHeroName(id.as<int>()) : ""; }

// ---- Places

int worldOf(const Json& castleId) { return static_cast<int>(std::clamp<int64_t>(castleId.whole() / 1'000'000, 0, 10)); }
// The world is the id divided by a million, and 1 to 9 are accepted: 1250300 is in world 1, while
// 12000000 is held at 10 and refused. worldOf() clamps before it narrows to int, so that a huge id
// can't wrap round into a valid world.
bool isPlace(const Json& castleId) { return worldOf(castleId) >= 1 && worldOf(castleId) < 10 && Spot::of(castleId).isInWorld(); }
// Worlds 2 to 9 pass isPlace() and are links, but a touch on them just closes the chat.
void goTo(const Json& castleId) {                          // a place of another world is nowhere on this map
  if (worldOf(castleId) != 1) return DialogManager.closeDialogByName(kPanel);
  if (MainBtnBar::checkFuncOpen("world")) GameUI::switchToWorldCastle(castleId);
}
void answerCall(const Message&, const Json& data, const Widget&) {
  // The bound itself is enough: where 30 is wanted, level 29 gets the window and level 30 goes on
  // to the place.
  const int64_t level = data["lv_lower_bound"].whole();
  if (Uinfo::getPlayerLv() < level) return tell(Tell::Window, runs("{1}级及以上的玩家才可以响应召唤...", {}, {level}));
  goTo(data["castle_id"]);
}
// Set as a function and not as a value, so that each call looks anew at which dialog is open.
const Loads entry{
    Loads::TOOLS,
    [] { placeLinks().open = [] { return MainBtnBar::checkFuncOpen("world") && (DialogManager.isShow(kPanel) || DialogManager.isShow("Mail")); }; }};

// ---- What somebody has, or has lived through

int64_t ownUid() { return User::profile().uid(); }

// The owner depends on the kind: the speaker for a battle, the player himself for a scouting
// report, and whoever "mInfo" names for gathering. Without "mInfo" the dialog gets an empty map in
// its place.
void openMail(const char* kind, const Json& data, int64_t owner) {
  openDialog("Mail", data["mid"].whole(), kind, owner, data["mInfo"] ? data["mInfo"] : Json::map(), data["share_uid"].whole());
}
void openDuel(const Message& message, const Json& data, const Widget&) {
  // The data has other field names than the record that is handed on. Who shared it is taken from
  // the message, not from the data.
  const Json record = Json::map({{"atk_uid", data["atkUid"].whole()},
                                 {"def_uid", data["defUid"].whole()},
                                 {"share_uid", message.speaker().uid()},
                                 {"result", data["win"]},
                                 {"change", data["change"]}});
  openDialog("BattleArenaRecordDetail", data["mid"].whole(), record, "mail", "pvp2", true);
}
void becomeBrothers(const Message&, const Json& data, const Widget&) {
  // The dialog opens only with the answer. Its element 2 is a text that holds JSON itself, so it
  // is parsed once more, and entries without a uid are left out.
  ask(session(), Request("attendSwearBrotherhood", Profile{data}.uid(), data["ts"]).tell(Tell::Toast), [](const Reply& reply) {
    Json brothers = Json::array();
    for (const Json& one : Json::parse(reply.el(2).text()))
      if (Profile{one}.uid() != 0) brothers.add(one);
    openDialog("BeBrothers", brothers);
  });
}
void openBook(const Message&, const Json& data, const Widget& beside) {
  const Book book{SharedHero{data}.books()};
  openDialog("BookTip", beside, Json::map({{"book_info", book.row}}), book.uid(), Json(), 0, HERO_OPEN_TYPE::HERO_SHARE);
}

// ---- All kinds

struct Link {
  int type;
  // Has to hold before open is called, so the actions below don't check their data again.
  bool (*isWhole)(const Json& data);
  // May be null only where isWhole is false for all data, as in the last entry of the table.
  void (*open)(const Message& message, const Json& data, const Widget& beside);
  const char* text = nullptr;                              // in place of the message's own: the part behind "|" is the link
  // Goes together with text: an entry has both or neither, and chatRuns() relies on it when it
  // fills the text in.
  std::vector<std::string> (*names)(const Json& data) = nullptr;
};
using Names = std::vector<std::string>;
// The first entry of a type is the one found, so a type should stand here once. isWhole and names
// may read different fields: a book needs a list that is not empty for the one and a known "md_id"
// for the other, and leads() wants both.
constexpr Link kLinks[] = {
    {LinkType::BATTLE, [](const Json& data) { return data["mid"].whole() > 0; },
     [](const Message& message, const Json& data, const Widget&) { openMail("battle", data, message.speaker().uid()); }},
    {LinkType::CASTLE, [](const Json& data) { return isPlace(data["castle_id"]); },
     [](const Message&, const Json& data, const Widget&) { goTo(data["castle_id"]); }},
    {LinkType::SCOUTING, [](const Json& data) { return data["mid"].whole() > 0; },
     [](const Message&, const Json& data, const Widget&) { openMail("ivt", data, ownUid()); }},
    {LinkType::DUEL, [](const Json& data) { return data["mid"].whole() > 0 && data["atkUid"] && data["defUid"]; }, openDuel},
    {LinkType::GATHERING, [](const Json& data) { return data["mid"].whole() > 0 && data["mInfo"]["mid"].whole() > 0; },
     [](const Message&, const Json& data, const Widget&) { openMail("collect", data, Profile{data["mInfo"]}.uid()); }},
    {LinkType::BROTHERS, [](const Json& data) { return Profile{data}.uid() > 0 && data["ts"].whole() > 0; }, becomeBrothers},
    {LinkType::WAR, [](const Json& data) { return isPlace(data["aim_pos"]); },
     [](const Message&, const Json& data, const Widget&) { goTo(data["aim_pos"]); }},
    {LinkType::CALL, [](const Json& data) { return isPlace(data["castle_id"]); }, answerCall},
    {LinkType::TOWNS, [](const Json&) { return true; }, [](const Message&, const Json&, const Widget&) { openDialog("StateCity"); }},
    {LinkType::HERO, [](const Json& data) { return !heroName(Hero{SharedHero{data}.hero()}.id()).empty(); },
     [](const Message&, const Json& data, const Widget&) { openDialog("HeroDetail", data, Json(), HERO_OPEN_TYPE::HERO_SHARE); },
     "我分享了武将:|【{1}】", [](const Json& data) { return Names{heroName(Hero{data}.id())}; }},
    {LinkType::BOOK, [](const Json& data) { return SharedHero{data}.books().size() > 0; }, openBook, "我分享了兵书:|【{1}】",
     [](const Json& data) { return Names{nameIn("military_books", data["md_id"])}; }},
    {LinkType::JEWEL, [](const Json& data) { return !nameIn("hero_star_jewel", SharedHero{data}.jewels()["hsid"]).empty(); },
     [](const Message&, const Json& data, const Widget&) { openDialog("HeroStarTip", SharedHero{data}.jewels()); }, "我分享了将星:|【{1}】",
     [](const Json& data) { return Names{nameIn("hero_star_jewel", data["hsid"])}; }},
    {LinkType::TREASURE, [](const Json&) { return true; },
     [](const Message&, const Json& data, const Widget& beside) { openDialog("SeasonTreasureTip", data["seasonTailsman"], "share", -1, beside); },
     "我分享了宝物:|【{1}】", [](const Json& data) { return Names{nameIn("season_talisman", data["seasonTailsman"]["e_id"])}; }},
    {10010, [](const Json&) { return false; }, nullptr, "{1} VS {2} |[点击播放]",
     [](const Json& data) { return Names{getShortName(data["uname_atk"].text(), 24), getShortName(data["uname_def"].text(), 24)}; }},
};

const Link* linkOf(const Message& message) {
  if (message.channel() == ChannelType::WORLD && !message.ofServer()) return nullptr;      // what players say there is plain
  const Link* const found = std::ranges::find(kLinks, message.type(), &Link::type);
  return found == std::end(kLinks) ? nullptr : found;
}
Json dataOf(const Message& message) { return Json::parse(message.data()); }

// A single empty name drops them all: {"A", ""} becomes {}, and the message's own text is shown
// rather than a sentence with a hole in it.
Names namesOf(const Link& link, const Json& data) {        // none, when one of them is missing
  Names names = link.names ? link.names(data) : Names();
  return std::ranges::count(names, "") ? Names() : names;
}
bool leads(const Link& link, const Json& data) { return link.isWhole(data) && (!link.names || !namesOf(link, data).empty()); }

}  // namespace

bool isLink(const Message& message) {
  const Link* const link = linkOf(message);
  return link && leads(*link, dataOf(message));
}

// Checks for itself, so it may be called for any message; one that leads nowhere does nothing.
void openLink(const Message& message, const Widget& beside) {
  const Link* const link = linkOf(message);
  if (const Json data = dataOf(message); link && leads(*link, data)) link->open(message, data, beside);
}

// With names, the entry's text is filled in and the part behind "|" takes the link colour: names A
// and B in the last entry give "A VS B " and then the coloured "[点击播放]". Without names the
// message's own text is used.
Runs chatRuns(const Message& message, float size, Color color, Ground ground, const Fn& touched) {
  const Link* const link = linkOf(message);
  const Json data = link ? dataOf(message) : Json();
  const Names names = link ? namesOf(*link, data) : Names();
  const Color shown = ground == Ground::Paper ? Colors::paperLowColor(2) : Colors::xColor(2);
  // One name is both front and back, so it is passed twice; the texts with one name use only {1}.
  Runs text = names.empty() ? delegateMsg2(delegateLocation(message.text()), size, color, ground)
                            : runs(link->text, {color, shown}, {names.front(), names.back()}, size);
  // The last entry of the table ends here: its text is filled in, but isWhole is false, so no run
  // gets the touch.
  if (!touched || !link || !leads(*link, data)) return text;
  // In a text of the message's own every run leads on, in a filled one only the last. Runs that
  // already have a tap keep it.
  for (Run& run : text)
    if (!run.tap && (names.empty() || &run == &text.back())) run.tap = touched;
  return text;
}
