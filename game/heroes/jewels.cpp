/*
 * Reads jewel records against the configuration: it words their properties, lists their lines, and
 * judges which groove to fill and which suit lines work. Jewel::lines() turns a record into
 * JewelLine values that keep their raw row, and serves() and works() later read the suit's
 * conditions from that row. A changed record goes through keepJewel(), which updates the stored
 * one and tells the listeners.
 */
#include "game/heroes/jewels.h"

#include "game/config/config_data.h"
#include "game/config/names.h"
#include "game/core/texts.h"
#include "game/player/hero_star_info.h"

namespace {

Json property(int id, int level = 1) { return ConfigData::find("hero_star_prop_ability", id, level); }

struct KindOfLine {
  JewelLine::Kind kind;
  const char* field;
  int color;                                               // that of a quality
};
// JewelLine::color() uses the kind as an index into this table, so the rows must stay in the order
// of the enum. It is also the order in which lines() lists them.
constexpr KindOfLine kKinds[] = {{JewelLine::Main, "main_prop", 4}, {JewelLine::Sub, "sub_prop", 6}, {JewelLine::Suit, "suit_prop", 2}};

}  // namespace

std::string propertyName(int id) { return property(id)["name"].text(); }

std::string propertyValue(int id, int64_t amount) { return propertyRange(id, amount, amount); }

std::string propertyRange(int id, int64_t least, int64_t most) {
  const bool isPercent = property(id)["percent"].flag();   // counted in hundredths
  // A percent amount of 250 reads "2.5%". In a range the sign comes once, behind the second
  // number.
  const auto text = [isPercent](int64_t amount) { return isPercent ? fmt::format("{}", static_cast<double>(amount) / 100) : std::to_string(amount); };
  return text(least) + (least == most ? "" : "~" + text(most)) + (isPercent ? "%" : "");
}

std::string propertyRange(int id, int level) {
  const Json row = property(id, level);
  return propertyRange(id, row["value_lower_bound"].whole(), row["value_upper_bound"].whole());
}

std::string suitName(int suit) { return ConfigData::find("hero_star_suit", suit, 2)["name"].text(); }

std::string JewelLine::name() const { return propertyName(property); }
std::string JewelLine::value() const { return propertyValue(property, amount); }
std::string JewelLine::text() const { return kind == Suit ? tr("{1}件{2} +{3}", {pieces, name(), value()}) : tr("{1} +{2}", {name(), value()}); }
Color JewelLine::color() const { return Colors::heroStar(kKinds[kind].color); }

std::string Jewel::name() const { return ConfigData::find("hero_star_jewel", make())["name"].text(); }

std::string Jewel::title() const {
  const Json main = row["main_prop"].el(1);
  // A jewel without a main property has nothing to look up, so its plain name must do.
  if (!main) return name();
  const Json what = property(main["prop_id"].as<int>())["shortname"];
  return suit() ? tr("{1}·{2}·{3}", {name(), what, suitName(suit())}) : tr("{1}·{2}", {name(), what});
}

// The record doesn't say how many pieces a suit line needs, so it is counted from its position:
// the first gets 2, the second 4. works() reckons back from that, so the order of "suit_prop" must
// be kept.
std::vector<JewelLine> Jewel::lines() const {
  std::vector<JewelLine> all;
  for (const KindOfLine& kind : kKinds) {
    const Json lines = row[kind.field];
    int pieces = 0;
    for (const Json& line : lines)
      all.push_back(
          {kind.kind, line["prop_id"].as<int>(), line["ability"].el(1)["value"].whole(), kind.kind == JewelLine::Suit ? pieces += 2 : 0, line});
  }
  return all;
}

// Only a jewel that HeroStarInfo already holds is exchanged there; another isn't added. The event
// goes out in both cases.
void keepJewel(const Json& changed) {
  const Jewel jewel{changed};
  if (HeroStarInfo::getStarInfoByTypeAndUhsid(jewel.type(), jewel.uid())) {
    HeroStarInfo::reduce(changed);
    HeroStarInfo::add(changed);
  }
  EventCenter::dispatchEvent(EventName::JEWEL_CHANGED, changed);
}

Jewel seen(const Jewel& jewel) {
  if (!jewel.isNew()) return jewel;
  Json row = jewel.row;
  row.remove("new");
  keepJewel(row);
  return {row};
}

// Places count from 1, which leaves 0 free for "none open". With 1 taken, 2 closed and 3 open and
// empty it gives 3. Once all open ones are taken, the chosen place comes back as it was given.
int grooveToFill(const Json& grooves, int chosen) {
  bool anyOpen = false;
  for (int place = 1; place <= grooves.size(); ++place) {
    const Groove groove{grooves.el(place)};
    if (groove.open() && !groove.taken()) return place;
    anyOpen = anyOpen || groove.open();
  }
  return anyOpen ? chosen : 0;
}

// A hero id in the ability decides alone; the troop counts only where that id is 0.
bool serves(const JewelLine& line, const Hero& wearer) {
  const Json ability = line.row["ability"].el(1);
  const int64_t hero = ability["hid"].whole();
  return hero ? hero == wearer.id() : ability["self_soldier"].as<int>() == wearer.troop();
}

bool works(const JewelLine& line, const Hero& wearer, const Json& grooves) {
  if (!serves(line, wearer)) return false;
  const int suit = line.row["suit_id"].as<int>();
  const std::vector<int> needed = HEROSTAR_SUITNUM(suit);
  // Pieces 2 and 4 become the indexes 0 and 1. Pieces 0 would wrap to a huge index, which the
  // check of the size below turns into false. If a suit needs {2, 4} and three are worn, its first
  // line works and its second doesn't.
  const auto place = static_cast<size_t>(line.pieces / 2 - 1);
  const int64_t worn = std::count_if(grooves.begin(), grooves.end(), [suit](const Json& groove) { return Groove{groove}.jewel().suit() == suit; });
  return place < needed.size() && worn >= needed[place];
}
