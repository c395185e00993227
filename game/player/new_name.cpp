/*
 * Checks a new name and settles how it is paid for. payForName chooses between cards and gold and
 * hands the choice to rename; bookName turns such a choice into the handler that books the reply.
 */
#include "game/player/new_name.h"

#include "game/config/config_data.h"
#include "game/config/lookups.h"
#include "game/items/spend.h"

bool mayBeName(std::string_view name, const char* whenEmpty) {
  const bool isGood = !name.empty() && name.find_first_of(kNotInNames) == name.npos;
  if (!isGood) tell(Tell::Window, {RTE(tr(name.empty() ? whenEmpty : "不能包含@\\/?!&<>^$'\",|空格等特殊字符"))});
  return isGood;
}

bool saysSomething(std::string_view text) {
  // Bytes of Chinese characters count as well, but only through the cast: where char is signed
  // they would be negative and fail the test.
  return std::ranges::any_of(text, [](char sign) { return static_cast<unsigned char>(sign) >= 'A'; });
}

void buyNameCards(Scope& scope, int64_t count, WAY_TYPE::Id why, Fn bought) {
  const int64_t price = ConfigData::row("item", kNameCard)["price"].whole() * count;
  const Runs question = runs("是否用{1}元宝购买{2}个[{3}]并使用?", {}, {price, count, ConfigData::getItemName(kNameCard)});
  const int screen = why == WAY_TYPE::CHANGE_NAME ? UI_TYPE::PLAYER_DETAIL : UI_TYPE::CHECK_CST_INFO;
  spend(scope, {.cost = gold(price), .question = {.text = question}, .source = {screen, 0, kNameCard, why}}, std::move(bought));
}

void payForName(Scope& scope, int64_t cards, WAY_TYPE::Id why, std::function<void(NamePaid)> rename) {
  // No mixing: with 2 cards of 3 needed, gold pays for all 3.
  if (getItemNum(kNameCard) >= cards) return rename(NamePaid::Cards);
  buyNameCards(scope, cards, why, [rename = std::move(rename)] { rename(NamePaid::Gold); });
}

OnReply bookName(NamePaid by, int64_t cards) { return by == NamePaid::Cards ? spent({{kNameCard, cards}}) : spentOf(GOLD, 3); }
