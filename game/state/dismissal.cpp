/*
 * Asks the player to confirm, sends the dismissal through spend and then tells the result; an
 * official flagged is_freefire costs an empty Items, another kOfficialsPrice gold.
 */
#include "game/state/dismissal.h"

#include "game/config/names.h"
#include "game/items/gain.h"
#include "game/items/spend.h"
#include "game/state/offices.h"

void dismiss(Scope& scope, const Profile& official, Fn then) {
  const int office = official.post();
  const bool isFree = official.row["is_freefire"].flag();
  const std::initializer_list<Json> who = {official.name(), chief_name(office)};
  const Deal deal{.cost = isFree ? Items() : gold(kOfficialsPrice),
                  .question = {.text = runs(isFree ? "确定要罢免{1}的{2}职位?" : "花费100元宝罢免{1}的{2}职位?", {}, who), .yes = "确认"}};
  // Built before the request, so the answer's handler needs nothing from the official's profile.
  const Runs done = runs("已罢免{1}的{2}职位", {}, who);
  spend(scope, deal, Request("fireGoodBoy", official.uid(), office).store(spentOf(GOLD, 2)), [done, then](const Reply&) {
    tell(Tell::Window, done);
    then();
  });
}
