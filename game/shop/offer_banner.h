#pragma once
#include "game/net/ask.h"
#include "game/shop/price_list.h"
#include "game/ui/countdown.h"

// A pack that is sold for real money until some time.
struct PackOffer {
  Json row{};
  PriceList::Pack price{};

  int type() const { return row["type"].as<int>(); }
  int64_t end() const { return row["end_ts"].whole(); }
  int64_t gold() const { return row["sell_gold"].whole(); }    // what it costs, as orders count it
  int64_t worth() const { return row["max_gold"].whole(); }    // also in gold
};

// Packs that run by, one to a page. The shop and the page of the packs show a banner each.
class OfferBanner {
 public:
  struct Look {
    const char *question, *page;                           // to the server; the layout of a page
    std::string (*picture)(int type) = nullptr;
    double seconds = 0;                                    // until the next page; 0: five, but three when this device shows its first
    std::function<void(const Widget& page, const PackOffer&)> draw{};   // what else stands on a page
    Fn turned{};
    Widget below{};                                        // what stands outside of the pages about the one in sight
  };
  OfferBanner(Scope& shown, Widget pages, Widget dots, Look);

  void open(int start = 0, Fn arrived = {});               // a page to start with stays until a finger turns it
  void rest(bool on);                                      // while he looks at something else
  int page() const { return now; }                         // from 1
  bool isSettled() const { return !fresh; }                // whoever taps to buy can't have meant the page before
  void settle();                                           // another one stands in its place: for a second no tap can be meant for it
  const std::vector<PackOffer>& offers() const { return all; }
  const PriceList& prices() const { return list; }

 private:
  void fetch(int start, Wait, Fn arrived);
  void take(const Json& rows);
  void drawPage(const Widget& page, const PackOffer&) const;
  void drawDots();
  int dotAt(float x) const;
  void turnTo(int page);
  void run();
  bool isAbout(Point) const;                               // the one in sight

  Scope& shown;
  std::shared_ptr<Scope> turning = std::make_shared<Scope>();   // ends with shown, or when a finger takes over
  Widget pages, dots;
  Look look;
  PriceList list;
  std::vector<PackOffer> all;
  std::optional<Deadline> next;                            // when the first of them ends
  int now = 1;
  bool runs = true;                                        // by itself
  bool fresh = false;                                      // the one in sight has just come, and not by a finger
  bool isHeld = false;                                     // a finger rests on the one in sight
  double seconds = 0;
};
