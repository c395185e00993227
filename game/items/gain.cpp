/*
 * Books what the player gains or spends into the kept records, and tells him of gains. The table
 * kKinds says for each item how it is booked both ways, which line tells of it and which window it
 * opens; kindOf() finds the row. addItems() asks for windows, books item by item, runs the noted
 * refetches and only then shows guests, windows and the notice. reduceItems() takes the same path
 * without telling anything. The functions that return an OnReply wrap these two for
 * Request::store().
 */
#include "game/items/gain.h"

#include "game/config/config_data.h"
#include "game/config/ids.h"
#include "game/config/item_kind.h"
#include "game/config/lookups.h"
#include "game/core/amount.h"
#include "game/core/flow.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/time_text.h"
#include "game/items/bag_room.h"
#include "game/items/gear.h"
#include "game/items/item_flights.h"
#include "game/net/message_handler.h"
#include "game/net/pushes.h"
#include "game/player/female_hero_operate.h"
#include "game/player/hero.h"
#include "game/player/hero_operate.h"
#include "game/player/hero_star_info.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/player_events.h"
#include "game/player/refetch.h"
#include "game/player/resources.h"
#include "game/player/soldier_operate.h"
#include "game/player/stamina.h"
#include "game/player/wall.h"
#include "game/player/worn.h"
#include "game/ui/managers.h"

namespace {

using namespace InfoType;

constexpr int kPeace = 15, kVipTime = 16, kAutoBuild = 23, kWallRepair = 46, kInvitation = 290, kUserBuff = 500, kStarDust = 902, kHeroToken = 11017;

// Together at the end, and each only once.
class Refetches {
 public:
  // A reward with permits 31 and 32 notes USER_CONST_FUNC twice and fetches it once.
  void note(InfoType::Id kind) {
    if (!std::ranges::count(kinds, kind)) kinds.push_back(kind);
  }
  // Quietness touches only PLAYER; the other kinds are fetched the same way in either case.
  void run(bool quietly) const {
    for (const InfoType::Id kind : kinds) refetch(session(), {kind == PLAYER && quietly ? Info(PLAYER, false) : Info(kind)});
  }

 private:
  std::vector<InfoType::Id> kinds;
};

// ---- How a gain or a cost is booked

struct Change {
  // A Change refers to the caller's item and Refetches, so it is good only while the booking call
  // runs. Whatever happens later must copy what it needs.
  const Item& item;
  Uinfo::AddOrCost sign;
  Refetches& refetches;
  // Signed, so that one function such as bookStore serves both gain and cost by adding it.
  int64_t count() const { return times(item.count, sign); }
};
using Book = std::function<void(const Change&)>;

Book refetched(InfoType::Id kind) {                        // the server books it itself
  return [kind](const Change& change) { change.refetches.note(kind); };
}

// Pieces have a number each, by which they are worn and sold. Where a reward doesn't bring it, all of their kind are fetched.
Book numbered(std::vector<InfoType::Id> kinds, Book book) {
  return [kinds = std::move(kinds), book = std::move(book)](const Change& change) {
    const Json& sent = change.item.record;
    const Json record = sent.el(1) ? sent.el(1) : sent;    // jewels come as a list
    // One of the three numbers is enough. Without it the piece isn't booked here at all: bookPiece
    // finds a piece by its number when it leaves the bag, and one kept without it couldn't be
    // taken out again.
    if (record["ue_id"] || record["umb_id"] || record["uhsid"]) return book(change);
    for (const InfoType::Id kind : kinds) change.refetches.note(kind);
  };
}

void bookCount(const Change& change) {                     // among the items
  Json& counts = changing(ITEM);
  const int64_t count = plus(counts.el(change.item.id).whole(), change.count());
  const std::string field = std::to_string(change.item.id);
  // Nothing at or below zero is kept: with 3 held and 5 spent the field goes away instead of
  // standing at -2.
  if (count > 0)
    counts.set(field, count);
  else
    counts.remove(field);
}

// A piece in the bag, by the number that tells it from others of its make, and the place that it takes there.
void bookPiece(InfoType::Id bag, InfoType::Id capacity, const Change& change) {
  const Item& item = change.item;
  // The used room moves by the real change in size, not by the sign. A piece added counts 1, and a
  // number that the bag doesn't hold counts 0.
  const int64_t before = kept(bag).size();
  // On the way out, an item without a record carries the number of the piece in its count, as
  // wear() passes it. It is no amount there.
  if (change.sign > 0)
    changing(bag).add(item.record);
  else
    rows::remove(changing(bag), Gear::kUid, item.record ? Gear{item.record}.uid() : item.count);
  const int64_t used = BagRoom{kept(capacity)}.used();
  // Room that was never fetched stays unwritten, or a record would arise that has usedCell but no
  // maxCell, by which BagRoom tells whether it has an answer.
  if (kept(capacity)) changing(capacity).set("usedCell", plus(used, kept(bag).size() - before));
}
void bookGear(const Change& change) { bookPiece(BAG, CAP_EQUIP, change); }
void bookTreasure(const Change& change) { bookPiece(SEASONTREASURE, CAP_SEASONTREASURE, change); }
void addBook(const Change& change) { Uinfo::addBook(change.item.record); }
void removeBook(const Change& change) { Uinfo::removeBook(change.item.record); }
void addJewel(const Change& change) { HeroStarInfo::add(change.item.record, {.asNew = true}); }

void bookHeroExp(const Change& change) {
  const Training gain{change.item.record};
  Json row = HeroOperate::getHeroByHid(gain.hero()).row;
  // A hero who isn't kept has no row to change, so his lesson isn't booked.
  if (!row) return;
  if (gain.after() <= 0) return HeroOperate::refreshOneHeroFromServer(gain.hero());        // it tells only the points
  row.set("h_lv", gain.after());
  row.set("h_exp", gain.pointsAfter());
  // The points that a level takes depend on quality and level, so they are looked up anew with the
  // level just set.
  row.set("h_max_exp", ConfigData::row("lv_hero", Hero{row}.quality(), gain.after())["hero_exp"]);
  HeroOperate::replaceOneHero(row);
}

// setGold takes count and sign apart, so it gets the bare count; the signed count() would apply
// the sign twice.
void bookGold(const Change& change) { Uinfo::setGold(change.item.count, change.sign, Uinfo::kSilently); }
void bookStamina(const Change& change) { PlayerInfo::addTili(change.count()); }
void bookPrestige(const Change& change) { Uinfo::refreshUface(change.count()); }
void bookStore(const Change& change) { PropertyInfo::addResInfoByType(change.item.id, change.count()); }
void bookSoldiers(const Change& change) {
  const int troop = troopOfItem(change.item.id);
  // A negative number of soldiers counts as none before the change is added: -1 kept and 100
  // gained make 100, not 99.
  SoldierOperate::setSoldierNum(troop, plus(std::max<int64_t>(0, SoldierOperate::getSoldierNum(troop)), change.count()));
}
// Gain and loss have a function each here, so both pass the count without its sign.
void addTokens(const Change& change) { FemaleHeroOperate::addFemalePieceByItemId(change.item.id, change.item.count); }
void removeTokens(const Change& change) { FemaleHeroOperate::reduceFemalePieceByItemId(change.item.id, change.item.count); }

void refetchSons(int father) {
  // Father 0 stands for none, and nothing is fetched then.
  if (father) refetch(session(), {{HERO_SON, father}});
}

void addHero(const Change& change) {
  const Item& item = change.item;
  const int hero = asInt(item.row());
  if (item.record)
    HeroOperate::addNewHero(item.record);
  else
    HeroOperate::refreshOneHeroFromServer(hero);
  // The sons of a hero are kept under HERO_SON by their father, so a new son makes that list
  // stale.
  refetchSons(ConfigData::getFatherHidBySon(hero));
}

void addLady(const Change& change) {
  const Item& item = change.item;
  // Only a lady who comes with a record and isn't kept yet is entered directly; the other cases go
  // to the server for both her record and the tokens.
  if (item.record && !FemaleHeroOperate::getFemaleHeroInfoById(asInt(item.row())))
    FemaleHeroOperate::updateFemaleHeroInfo(item.record);
  else
    refetch(session(), {FEMALE_HERO, FEMALE_HERO_PIECE});  // one whom he has keeps her record, and brings tokens
  refetchSons(ConfigData::getFatherHidByDaughter(asInt(item.row())));
  EventCenter::dispatchEvent(EventName::FEMALE_GET_OPEN_SHOP_NUM_UPDATE, Json::map({{"female_new_info", kept(FEMALE_HERO)}}));
  EventCenter::dispatchEvent(EventName::GET_FEMALE_HERO_PIECE);
}

void addSkin(const Change& change) {
  // The count is the number of the skin here, not an amount. The player's record is fetched only
  // if addSkin() answers true.
  if (HeroOperate::addSkin(asInt(change.item.count))) change.refetches.note(PLAYER);
}
// Here too the count is a number, that of the portrait, and it is the key of the row.
void addPortrait(const Change& change) { rows::put(changing(USER_PHOTO), "uphoto", Json::map({{"uphoto", change.item.count}})); }

// ---- The line of the notice that tells of a gain

using Line = std::function<Runs(const Item&)>;

Runs say(const char* text, std::initializer_list<Json> values) { return runs(text, {DarkWindowTxtColor::GREEN}, values); }

Json readable(int64_t count) {                             // in groups of three, where it takes them
  constexpr int64_t kShort = 10'000;
  // 9999 stays a plain number, 10000 is the first that goes through countText().
  return count < kShort ? Json(count) : Json(countText(count));
}

Line named(const char* text) {
  // Only the pointer is captured, so the text must live as long as the table. Literals do.
  return [text](const Item& item) { return say(text, {getItemInfo(item).name}); };
}
Line counted(const char* text, Json (*amount)(int64_t count) = readable) {
  return [=](const Item& item) {
    // An item that the configuration doesn't know, or a count of 0, gives no line, and showLines()
    // then leaves no gap for it.
    const Json row = ConfigData::find("item", item.id);
    return row && item.count != 0 ? say(text, {row["name"], amount(item.count)}) : Runs();
  };
}
// It must stand above kKinds: the rows copy it as their default line, and such objects of one file
// are initialised from top to bottom.
const Line kCounted = counted("获得：{1}*{2}");
Json duration(int64_t seconds) { return timeText(seconds, TimeText::Words); }

Runs heroLine(const Item& item) { return item.record ? Runs() : named("获得武将:{1}")(item); }         // a new one has a window
Runs tokenLine(const Item& item) { return item.record["hid"].whole() > 0 ? Runs() : kCounted(item); }   // and so has one who was there already
Runs heroExpLine(const Item& item) {
  const Training gain{item.record};
  // The points come from the record, not from the count, which is why lessons are joined by
  // addLessons().
  return gain.points() > 0 ? say("{1}经验值+{2}", {ConfigData::getHeroName(gain.hero()), readable(gain.points())}) : Runs();
}
Runs gearLine(const Item& item) { return say("获得：{1}*{2}", {getItemInfo(item).name, 1}); }
Runs treasureLine(const Item& item) {
  const Json& piece = item.record;
  // The last one found wins: e_id goes before tid, and the bare count serves only where the record
  // has neither.
  Json kind = item.count;
  if (piece["tid"]) kind = piece["tid"];
  if (piece["e_id"]) kind = piece["e_id"];
  return say("获得：{1}*{2}", {ConfigData::row("season_talisman", kind.whole())["name"], 1});
}
Runs jewelLine(const Item& item) {
  const ItemView view = getItemInfo(item);
  const Color color = DarkWindowTxtColorByQua[view.quality];
  Runs line = runs("获得将星:|{1}", {DarkWindowTxtColor::GREEN, color}, {view.name});
  // A list of three jewels adds x3, named and coloured after the item as a whole. A single record
  // has no first element and adds nothing.
  if (item.record.el(1)) line.push_back(RTE(fmt::format("x{}", item.record.size()), 25, color));
  return line;
}
Runs citySkinLine(const Item& item) { return say("获得城池皮肤:{1}", {ConfigData::row("city_skin", item.row())["name"]}); }
Runs heroSkinLine(const Item& item) { return item.count ? say("获得{1}:{2}", {ConfigData::getItemName(item.id), getItemInfo(item).name}) : Runs(); }
// The count names a row of buff_user here, so it isn't shown as an amount.
Runs buffLine(const Item& item) { return say("道具{1}效果已生效", {ConfigData::row("buff_user", item.count)["desc"]}); }

// ---- The window of its own that a gain opens

using Window = std::function<Fn(const Item&)>;             // asked before the gain is booked; nothing: none

// Whoever joins him is shown one after the other, and so is who was there already and brings tokens.
using Guest = std::function<Step(const Item&)>;
Step heroJoins(const Item& item) {
  if (!item.record) return {};
  // The hero's number is copied, as the step may run long after the items are gone. The dialog
  // gets done, by which the next guest has his turn.
  return [hero = item.row()](const Fn& done) { openDialog("GetNewHero", hero, Json(), done); };
}
Step heroIsKnown(const Item& item) {
  // The counterpart of tokenLine(), which tests the same field the other way round. Tokens with a
  // hid open a window, those without get a line, and none are told twice.
  if (item.record["hid"].whole() <= 0) return {};
  return [hero = item.record["hid"], count = item.count](const Fn& done) { openDialog("GetNewHero", hero, count, done); };
}
Fn vipRises(const Item& item) {
  return [count = item.count] { openDialog("VIP", count); };
}
Fn ladyJoins(const Item& item) {                           // that he didn't have her before can only be told now
  const int lady = asInt(item.row());
  if (!lady) return {};
  return [lady, isNew = !FemaleHeroOperate::getFemaleHeroInfoById(lady)] { openDialog("GetNewFemaleHero", lady, isNew); };
}

void addCount(Item& told, const Item& more) { told.count = plus(told.count, more.count); }
// The sum goes into the record, where heroExpLine() looks: lessons of 200 and 300 for one hero are
// told as 500.
void addLessons(Item& told, const Item& more) { told.record.set("exp", Training{told.record}.points() + Training{more.record}.points()); }

// ---- What each item does: all of it stands here

struct Kind {
  // Rows without member names fill items, gained, spent and line in this order, so these four
  // can't change places without changing the table.
  std::vector<int> items{};                                // that are alike
  // The defaults describe a thing that is merely counted: in and out among the items, told by name
  // and amount. A row names only where it differs, and one that gives gained alone still spends by
  // bookCount.
  Book gained = bookCount, spent = bookCount;
  Line line = kCounted;
  Guest guest{};
  Window window{};
  const char* hero = "hid";                                // the field of its record that says for whom it is: that is told one by one
  void (*join)(Item& told, const Item& more) = addCount;   // of two that are told as one
  bool isQuiet = false;                                    // only told where somebody asks for it
  bool works = false;                                      // at once: the first is told, and PLAYER_BUFFADD
};
const Book kNotHere = [](const Change&) {};                // the client keeps none of it
const Kind kKinds[] = {
    {{SILVER, WOOD, FOOD, IRON, 5, 6, 7, 8, 9}, bookStore, bookStore},     // 5 to 9 lie in no store; screens only hear of them
    {{soldierItem(SoldierType::FOOT), soldierItem(SoldierType::ARCHER), soldierItem(SoldierType::RIDER)}, bookSoldiers, bookSoldiers},
    {{GOLD}, bookGold, bookGold},
    {{STAMINA}, bookStamina, bookStamina},
    {{PRESTIGE}, bookPrestige, bookPrestige},
    {.items = {LORD_EXP}, .gained = refetched(PLAYER), .spent = refetched(PLAYER), .line = counted("{1}+{2}"), .isQuiet = true},
    {.items = {VIP_EXP}, .gained = refetched(PLAYER), .spent = refetched(PLAYER), .window = vipRises},
    {{kPeace, kVipTime}, refetched(PLAYER), refetched(PLAYER), counted("{1}+{2}", duration)},
    {{40, 63}, refetched(PLAYER)},                         // points, of friends and of offices
    {{25, 31, 32, 33, 34, 35, 36}, refetched(USER_CONST_FUNC)},            // permits
    {{44, 45, 47, 48}, refetched(BUFF_USER)},              // flags and drums
    {{56}, refetched(PRODUCE_TEAM)},                       // hourglasses
    {{57}, refetched(BUILDING_TEAM)},
    {{kStarDust}, refetched(ITEM)},
    {{kAutoBuild}, [](const Change&) { EventCenter::dispatchEvent(EventName::AUTO_BUILDING); }},
    {{kWallRepair}, [](const Change&) { UinfoInterface::checkWall(); }},
    {{kInvitation}, kNotHere},
    {.items = {kUserBuff}, .line = buffLine, .works = true},

    {.items = {HERO_CARD}, .gained = addHero, .line = heroLine, .guest = heroJoins},
    {.items = {HERO_EXP}, .gained = bookHeroExp, .spent = bookHeroExp, .line = heroExpLine, .hero = "h_id", .join = addLessons},
    {.items = {HERO_SKIN}, .gained = addSkin, .line = heroSkinLine},
    {.items = {kHeroToken}, .line = tokenLine, .guest = heroIsKnown},
    {.items = {LADY_CARD}, .gained = addLady, .line = named("获得女将:{1}"), .window = ladyJoins},

    {{EQUIPMENT}, numbered({BAG}, bookGear), bookGear, gearLine},
    {{TREASURE}, numbered({SEASONTREASURE, CAP_SEASONTREASURE}, bookTreasure), bookTreasure, treasureLine},
    {{BOOK}, numbered({ALL_HERO_BOOKS}, addBook), removeBook, named("获得兵书:{1}")},
    {.items = {JEWEL}, .gained = numbered({HERO_STAR}, addJewel), .line = jewelLine},

    {.items = {PORTRAIT}, .gained = addPortrait, .line = named("获得{1}")},
    {.items = {CHAT_BUBBLE}, .line = named("获得{1}")},
    {.items = {CITY_SKIN}, .gained = kNotHere, .line = citySkinLine},
    {.items = {SEASON_FLAG}, .line = named("获得城池旗帜:{1}")},
    {.items = {SEASON_FRAME}, .line = named("获得赛季称号:{1}")},
};
// kOthers is nothing but the defaults, so an item without a row of its own is counted among the
// items. Neither lists an item; both are reached through kindOf() alone.
const Kind kLadyTokens{{}, addTokens, removeTokens}, kOthers;   // by their kind in the configuration

const Kind& kindOf(int item) {
  // The table goes before the configuration: ItemKind is asked only about items that no row lists.
  // If two rows listed the same item, the first would win.
  const auto found = std::ranges::find_if(kKinds, [item](const Kind& kind) { return std::ranges::count(kind.items, item) > 0; });
  return found != std::end(kKinds) ? *found : ItemKind::of(item).isLadyToken() ? kLadyTokens : kOthers;
}

void book(const Change& change) {
  const Kind& kind = kindOf(change.item.id);
  (change.sign > 0 ? kind.gained : kind.spent)(change);
}

// ---- The notice

bool joins(const Item& item, const Item& other) {          // pieces and rows are told one by one
  const Kind& kind = kindOf(item.id);
  // Besides the item, the hero must be the same: experience for two heroes makes two lines. Where
  // neither record has the field both sides read alike, so 5 and 7 of a plain item become 12.
  return item.id == other.id && !item.isRow() && !kind.works && item.record[kind.hero].whole() == other.record[kind.hero].whole();
}

Items merged(const Items& items) {
  // Only for telling; addItems() books the items as they came. The first of a kind keeps its
  // place, so A, B, A becomes A with both counts, then B.
  Items all;
  for (const Item& item : items) {
    const auto same = std::ranges::find_if(all, [&](const Item& other) { return joins(item, other); });
    if (same == all.end())
      all.push_back(item);
    else
      kindOf(item.id).join(*same, item);
  }
  return all;
}

void showGuests(const Items& items) {
  // A guest function may answer with an empty step, for instance a hero without a record, and then
  // takes no place in the queue.
  std::vector<Step> windows;
  for (const Item& item : merged(items))
    if (const Guest& guest = kindOf(item.id).guest)
      if (Step window = guest(item)) windows.push_back(std::move(window));
  play(session(), std::move(windows));
}

void showLines(const Items& items, GainNotice notice = {}) {
  Runs all;
  bool works = false;
  for (const Item& item : merged(items)) {
    const Kind& kind = kindOf(item.id);
    // std::exchange hands back the old value: the first item that works at once gets false and is
    // told, the later ones get true and are skipped. Other kinds never reach it, as && stops
    // before.
    if ((kind.works && std::exchange(works, true)) || (kind.isQuiet && !notice.showexp)) continue;
    const Runs line = kind.line(item);
    // The break goes only between two lines with words, so items that a window tells of leave no
    // blank line.
    if (!line.empty() && !all.empty()) all.push_back(RTE("\n"));
    all = std::move(all) + line;
  }
  // One event for the whole list, however many effects began, and it is sent even where the notice
  // has no words.
  if (works) EventCenter::dispatchEvent(EventName::PLAYER_BUFFADD);
  if (!all.empty()) tell(Tell::Toast, all);
}

void announce(const Items& items, Show how) {
  const Json list = rewardList(items);
  switch (how) {
    // News has had its windows from addItems() by now. There is no default, so that a compiler can
    // warn when a new Show has no case here.
    case Show::None:
    case Show::News: return;
    case Show::Toast: return showLines(items);
    case Show::Toasts: return MessageManager::showItemsGet(items);
    case Show::Window: return DialogManager.showDialog("RewardWindow", list);
    case Show::Toy: return DialogManager.showDialog("when_getNewToys", list);
    case Show::Toys: return DialogManager.showDialog("when_getNewToys2", list, 4, true, true);
    case Show::Fly: return MessageManager::showItemMoveBulk(items);
  }
}

const Loads listening{Loads::START, [] {
                        // Pushed items are booked like those of a reply. No list of them is shown,
                        // unless askerHasGone() turns News into a toast.
                        onDecoded(session(), EventName::ITEMS_UPDATE, [](const Json& items) { addItems(getRewardTable(items), Show::News); });
                        session().on(EventName::BE_BROTHER_REWARD_PUSH, [](const Json& rewards) { addItems(getRewardTable(rewards), Show::Window); });
                        session().on(EventName::GET_SYS_STAGING_DATA, [](const Json&) { UinfoInterface::getSysStagingData(); });
                      }};

}  // namespace

void addItems(const Items& items, Show how) {
  // None counts on the asker to tell of the gain later. If he has gone nobody would, so a toast
  // takes over.
  if (askerHasGone() && (how == Show::None || how == Show::News)) how = Show::Toast;
  Refetches refetches;
  std::vector<Fn> windows;
  for (const Item& item : items) {                         // of two who are the same lady only the first is new
    // This has to come before book(): ladyJoins() looks whether she is kept already, and addLady()
    // may enter her. The function that it returns is only called once everything is booked.
    if (const Window& own = kindOf(item.id).window)
      if (Fn window = own(item)) windows.push_back(std::move(window));
    book({item, Uinfo::Add, refetches});
  }
  refetches.run(how == Show::None);
  if (how != Show::None) {
    // Guests are handed to play() first, then the items' own windows open, and the announcement
    // comes last.
    showGuests(items);
    for (const Fn& open : windows) open();
  }
  // A reply without a reward gives an empty list, which must not open an empty window.
  if (!items.empty()) announce(items, how);
}

void reduceItems(const Items& items) {
  Refetches refetches;
  // Costs are given as positive counts and turned by the sign: 3 orders spent reach bookCount as
  // -3.
  for (const Item& item : items) book({item, Uinfo::Cost, refetches});
  refetches.run(false);
}

void showAddItemsMessage(const Items& items, GainNotice notice) {
  showGuests(items);
  showLines(items, notice);
}

OnReply gained(int element, Show how) {
  // The closure keeps its own copies of element and how, since the reply arrives after this
  // function has returned.
  return [=](const Reply& reply) { addItems(getRewardTable(reply.el(element)), how); };
}
OnReply spent(int element) {
  return [=](const Reply& reply) { reduceItems(getRewardTable(reply.el(element))); };
}
OnReply spent(Items cost) {
  return [cost = std::move(cost)](const Reply&) { reduceItems(cost); };
}
OnReply spentToday(Items cost) {
  return [cost = std::move(cost)](const Reply&) {
    // The expected cost is taken off at once, so the count isn't stale until the server's own
    // figure arrives.
    reduceItems(cost);
    for (const Item& item : cost) Uinfo::getItemNumByServer(session(), item.id);           // what it has left him
  };
}
OnReply spentOf(int item, int element) {
  // The element is read as a positive amount to take off: 50 in the reply costs 50.
  // CastleMove::request() books its gold this way.
  return [=](const Reply& reply) { reduceItems({{item, reply.el(element).whole()}}); };
}

void UinfoInterface::getSysStagingData() {
  constexpr int kGiftPack = 3, kFirst = 101;
  static constexpr const char* kNames[] = {"新手礼包", "升级礼包", "绿甲礼包", "绿符礼包", "绿盔礼包", "绿印礼包", "成长礼包", "讨伐礼包"};
  ask(session(), Request("getSysStagingData").wait(Wait::Box).tell(Tell::Silent), [](const Reply& reply) {
    Items all;
    for (const Json& each : reply.el(2)) {
      if (each["type"].whole() != kGiftPack) continue;
      // 101 gives place 0 and 108 gives 7, the last of the eight names. With another number the
      // toast is left out, but the reward below is still collected.
      const int64_t pack = each["info"].whole() - kFirst;
      if (pack >= 0 && pack < std::ssize(kNames)) tell(Tell::Toast, runs("获得{1}", {}, {tr(kNames[pack])}));
      for (const Item& item : getRewardTable(each["reward"])) all.push_back(item);
    }
    // The rewards of all packs are shown together in one call, and not at all where none was
    // waiting.
    if (!all.empty()) UICommon::Ani_GetItem(all);
  });
}
