/*
 * Keeps what the server told about the treasure bowl for the length of the session. While player
 * data loads, it asks for the record, and readBowl() turns the packed text into bags and an offer.
 * The hint on the building reads the same stored bowl to tell whether a bag may be opened.
 * todaysBowl() hands out a reference to it, so a change made through that shows in the hint too.
 */
#include "game/buildings/bowl.h"

#include "game/city/signs.h"
#include "game/config/ids.h"
#include "game/core/dice.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/ui/managers.h"

namespace {

struct State {
  Scope& session;
  Bowl bowl{};
};
SessionState<State> my;

std::optional<Hint> freeBag() {
  if (!my->bowl.canOpen(getSvcTime())) return {};
  return Hint{tr("免费聚宝"), [] { openDialog("TreasureBowl"); }};
}

const Loads entry{Loads::PLAYER_DATA, [] {
                    ask(my->session, Request("getTreasureBowlInfo").quiet(), [](const Reply& reply) { my->bowl = readBowl(reply.el(2)); });
                    hint(my->session, BuildingType::JU_BAO_PEN, freeBag);
                  }};

Json split(std::string_view text, char separator) {        // so that missing parts read as nothing
  Json parts = Json::array();
  for (const std::string& part : fields(text, separator)) parts.add(part);
  return parts;
}

}  // namespace

// data: "item|count|price,...;state,...". price: "price|item|count|state" of the offer.
Bowl readBowl(const Json& record) {
  constexpr int kOver = 2;                                 // status: he has bought
  Bowl bowl{.opens = record["ts"].whole(), .tomorrow = record["status"].whole() == kOver};
  const Json lists = split(record["data"].text(), ';'), states = split(lists.el(2).text(), ',');
  for (const Json& text : split(lists.el(1).text(), ',')) {
    // el() counts from 1, so the number of bags before the push, plus one, finds the state of this
    // one. From "7|10|50,8|1|90;0,2" the second bag becomes item 8, one piece, price 90, state 2.
    const Json bag = split(text.text(), '|'), state = states.el(std::ssize(bowl.bags) + 1);
    bowl.bags.push_back({{bag.el(1).as<int>(), bag.el(2).whole()}, bag.el(3).whole(), state.as<int>()});
  }
  const Json offer = split(record["price"].text(), '|');
  bowl.offer = {{offer.el(2).as<int>(), offer.el(3).whole()}, offer.el(1).whole(), offer.el(4).as<int>()};

  const auto isBought = [](const Bowl::Bag& bag) { return bag.state == Bowl::Bought; };
  // The status alone is enough, even where no single state says Bought.
  bowl.bought = bowl.tomorrow || isBought(bowl.offer) || std::ranges::any_of(bowl.bags, isBought);
  if (bowl.tomorrow) shuffle(bowl.bags);
  return bowl;
}

Bowl& todaysBowl() { return my->bowl; }
