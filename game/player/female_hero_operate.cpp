/*
 * Keeps the ladies and their tokens as two kinds of player state, filled by the getters entered
 * here and changed row by row afterwards. Each change of a token goes through showInBag() too, so
 * that the item bag holds the same count. The questions about ladies and tokens read the kept rows
 * directly.
 */
#include "game/player/female_hero_operate.h"

#include "game/config/config_data.h"
#include "game/core/amount.h"
#include "game/core/rows.h"
#include "game/core/server_time.h"
#include "game/items/spend.h"
#include "game/platform/user.h"
#include "game/player/getters.h"
#include "game/player/hero.h"
#include "game/player/kept.h"
#include "game/player/lady.h"
#include "game/player/player_events.h"
#include "game/ui/managers.h"

namespace {

const Json& ladies() { return kept(InfoType::FEMALE_HERO); }
const Json& pieces() { return kept(InfoType::FEMALE_HERO_PIECE); }

void setLadies(const Reply& reply, const Json&) {
  changing(InfoType::FEMALE_HERO) = reply.el(2);
  // Sent after the list has been replaced, so listeners that read the kept state find the new
  // ladies.
  EventCenter::dispatchEvent(EventName::FEMALE_GET_OPEN_SHOP_NUM_UPDATE, Json::map({{"female_new_info", reply.el(2)}}));
}
// Tokens lie in the bag as well, and prices look for them there.
void showInBag(const Json& piece) {
  const std::string item = std::to_string(Item::of(piece).id);
  Json& bag = changing(InfoType::ITEM);
  // At zero or less the item leaves the bag, while the token's own row stays with its count.
  if (piece["count"].whole() > 0)
    bag.set(item, piece["count"]);
  else
    bag.remove(item);
}
void setPieces(const Reply& reply, const Json&) {
  changing(InfoType::FEMALE_HERO_PIECE) = reply.el(2);
  for (const Json& piece : pieces()) showInBag(piece);
}
// Sets the total, not a difference. The whole row is built anew, so a token that had no row gets
// one.
void setPieceNum(int item, int64_t count) {
  const Json piece = Json::map({{"itemid", item}, {"count", count}, {"uid", User::uid}});
  rows::put(changing(InfoType::FEMALE_HERO_PIECE), "itemid", piece);
  showInBag(piece);
}

// ALL_FEMALE_HERO has no question of its own; partsOf() turns it into its three parts.
const Getters entry{{.type = InfoType::FEMALE_HERO, .question = asks("getFemaleHeroInfos"), .store = setLadies},
                    {.type = InfoType::FEMALE_HERO_PIECE, .question = asks("getItemsInfoByType", ITEM_TYPE::FEMALE_HERO_ITEM), .store = setPieces},
                    {.type = InfoType::ALL_FEMALE_HERO, .parts = {InfoType::FEMALE_HERO, InfoType::FEMALE_HERO_PIECE, InfoType::HERO_SON}}};

}  // namespace

Json FemaleHeroOperate::getFemaleHeroInfoById(int lady) { return rows::find(ladies(), Lady::kId, lady); }
Json FemaleHeroOperate::getFemaleInfoByHid(int hero) { return rows::find(ladies(), Hero::kId, hero); }
void FemaleHeroOperate::updateFemaleHeroInfo(Json record) { rows::put(changing(InfoType::FEMALE_HERO), Lady::kId, std::move(record)); }

// Looks for a married couple without a child whose next meeting time has come; a time equal to now
// counts. Without ladies the answer is false.
bool FemaleHeroOperate::getCloseInteractionStatusOfAll() {
  return std::any_of(ladies().begin(), ladies().end(), [](const Json& row) {
    const Lady lady{row};
    return !lady.hasChild() && lady.married() && lady.nextMeeting() <= getSvcTime();
  });
}

bool FemaleHeroOperate::femaleInfoNotEmpty() { return ladies().size() || pieces().size(); }

// A token without a row counts as 0, which lets addFemalePieceByItemId() start from nothing.
int64_t FemaleHeroOperate::getPieceNum(int item) { return rows::find(pieces(), "itemid", item)["count"].whole(); }

void FemaleHeroOperate::addFemalePieceByItemId(int item, int64_t count) {
  setPieceNum(item, plus(getPieceNum(item), count));
  EventCenter::dispatchEvent(EventName::GET_FEMALE_HERO_PIECE);
}

void FemaleHeroOperate::reduceFemalePieceByItemId(int item, int64_t count) {
  // Without a row nothing is taken, as otherwise a row with a negative count would arise. With 5
  // tokens, taking 2 writes 3.
  if (rows::find(pieces(), "itemid", item)) setPieceNum(item, getPieceNum(item) - count);
}

// The scope is held by reference in the reply's callback, so it must still live when the answer
// comes.
void FemaleHeroOperate::jumpToPalaceGarthAfterForceGet(Scope& scope, int lady) {
  constexpr int64_t kPrice = 2000;
  const Question question{.text = runs("是否花费{1}元宝大索天下，使皇宫内院刷新出该女将？（原本主要女将会被替换）", {}, {kPrice})};
  spend(scope, {.cost = gold(kPrice), .question = question, .shortage = Shortage::Server},
        Request("doMarketInnerForceVisit", lady).store(spent(gold(kPrice))), [&scope](const Reply&) {
          yesno(scope, {.text = runs("皇宫内院已刷新该女将，快快前去觐见吧！"), .no = nullptr}, [] {
            // Everything is closed first; the other way round the palace page would be closed as
            // well.
            DialogManager.closeAllDialog();
            openDialog("ModMarket", "palace");
          });
        });
}
