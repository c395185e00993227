#include "game/world/land_question.h"

#include "game/config/lookups.h"
#include "game/core/rows.h"
#include "game/net/ask.h"
#include "game/state/season.h"

std::vector<Land> readLands(const Json& rows) {
  using namespace LandType;
  constexpr int kParts[] = {1000, 1100, 1200, 1300, 5100, 5200};
  std::vector<Land> all;
  for (const Json& row : rows) {
    Land land{row};
    const bool isOpen = land.type() == NOTHING && land.owner() && BattleSeasonOperate::isImperialCity();
    if (isOpen) land.row.set("land_type", OPEN);           // a state can occupy it
    const int type = land.type();
    if (std::ranges::count(kParts, type)) continue;
    if (land.kind().group == LandKind::Group::Town) {
      const Json town = ConfigData::getNpcCastle(land.spot(), type == NEW_FAMOUS);
      const bool isKnown = town["is_exist"].flag();
      land.row.set("detail", isKnown ? town : Json::map());
      const auto complete = [&](const char* field, const char* from) {
        if (isKnown && (type == TOWN || row[field].text().empty())) land.row.set(field, town[from]);
      };
      complete("castle_name2", "castle_name");
      complete("area_name", "area_name");
      if (type != TOWN) complete("castle_name", "castle_name");
    } else if (type == CASTLE) {
      land.row.set("castle_name2", ConfigData::getWildName(CASTLE));
    }
    all.push_back(std::move(land));
  }
  return all;
}

void askLands(Scope& scope, LandQuestion question, std::function<void(const std::vector<Land>&)> then) {
  std::string fields;
  for (const Spot spot : question.fields) addField(fields, fmt::format("{}|{}", spot.x, spot.y));
  const std::string view = question.view ? fmt::format("{},{}", question.view->x, question.view->y) : "";
  Request request("getLocalMapByPos", fields, question.view ? 1 : 0, view);
  request.tell(Tell::Window, "getLocalMapByPos error");
  if (question.isQuiet || question.view) request.wait(Wait::Quiet);
  ask(scope, std::move(request.ended([ended = std::move(question.ended)](bool ok) {
        if (ended) ended(ok);
      })),
      [then = std::move(then)](const Reply& reply) { then(readLands(reply.el(2))); });
}
