// Another name for the player, by a card or for gold, and another head.
#include "engine/ui/layout.h"
#include "game/core/rows.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/player/lord.h"
#include "game/player/new_name.h"
#include "game/player/portraits.h"
#include "game/player/records.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

constexpr int kEverybodys = 6;                             // heads from 0 on; the others have to be won

// What to do for a head that he hasn't got.
struct Way {
  int head;
  const char* text;
};
constexpr Way kWays[] = {{10, "雪夜甄姬活动获得"}, {11, "幸运罗盘活动获得"}, {12, "幸运罗盘活动获得"},
                         {13, "专属活动获得"},     {14, "幸运罗盘活动获得"}, {15, "周年庆活动获得"},
                         {16, "圣诞狂欢活动获得"}, {17, "贺新春活动获得"},   {18, "周年庆活动获得"}};

bool owns(int head) { return head < kEverybodys || rows::find(Uinfo::getInfoFromLocal(InfoType::USER_PHOTO), "uphoto", head); }
int ownHead() { return User::profile().head(); }

std::vector<int> allHeads() {
  std::vector<int> all;
  for (int head = 0; head < kEverybodys; ++head) all.push_back(head);
  for (const Json& row : Uinfo::getInfoFromLocal(InfoType::PHOTO_EX)) all.push_back(row["photo"].as<int>());
  return all;
}

class ChangeName : public Dialog {
 public:
  ChangeName() {
    ui["edit_name"].text(Uinfo::getPlayerName());
    ui["btn_random"].show(!Platform::isFunctionOpen("forceTypeUname")).onTap([this] {
      ask(shown, Request("getRandName").wait(Wait::Box).tell(Tell::Silent), [this](const Reply& reply) { ui["edit_name"].text(reply.el(2).text()); });
    });
    ui["btn_use"].onTap([this] { use(); });
    ui["btn_confirm"].onTap([this] { wear(); });
    ui["btn_close"].onTap([this] { close(); });
  }

 private:
  void open(const Args& given) override {                  // who wants to know of a change
    then = given.call(1);
    chosen = ownHead();
    refresh();
  }

  void refresh() override {
    const int64_t cards = getItemNum(kNameCard);
    ui["lbl_count"].text(cards > 0 ? fmt::format("x{}", cards) : "");
    ui["btn_use"].text(tr(cards > 0 ? "使用" : "购买并使用"));
    layouts::setStyle(*ui["btn_use"].node(), cards > 0 ? "to-green" : "to-purple");
    drawChosen();
    fillGrid(ui["scv_head"], "player_head_item", allHeads(), [this](const Widget& cell, int head) { draw(cell, head); });
  }

  void drawChosen() const {
    loadPlayerHead(ui["img_head"], chosen, HeadForm::Large);
    ui["btn_confirm"].grey(!owns(chosen));
  }
  void draw(const Widget& cell, int head) {
    const bool isOwn = owns(head);
    loadPlayerHead(cell["img_head"], head, HeadForm::Small, {.gray = !isOwn});
    cell["img_head"].grey(!isOwn);
    cell["img_qua"].picture(fmt::format("look/portrait-{}.png", Uinfo::getPortrait(head)["quality"].as<int>())).grey(!isOwn);
    cell["img_lock"].show(!isOwn);
    cell["img_chosen"].show(head == chosen);
    cell.onTap([this, head] { choose(head); });
  }

  void choose(int head) {
    chosen = head;
    drawChosen();
    drawAgain(ui["scv_head"]);
    if (const auto* const way = std::ranges::find(kWays, head, &Way::head); !owns(head) && way != std::end(kWays)) tell(Tell::Toast, runs(way->text));
  }

  void use() {
    const std::string name = ui["edit_name"].text();
    if (!mayBeName(name, "请先输入新的名字")) return;
    if (name == Uinfo::getPlayerName() && chosen == ownHead()) return tell(Tell::Toast, runs("报告主公，您没有做任何改动"));
    payForName(shown, 1, WAY_TYPE::CHANGE_NAME, [this, name](NamePaid by) {
      const auto keep = [name](const Reply&) { Uinfo::setName(name); };
      ask(shown, Request("changeUserNameOnly", name, static_cast<int>(by)).wait(Wait::Box).pays().store(bookName(by, 1)).store(keep),
          [this](const Reply&) { leave(); });
    });
  }

  void wear() {
    if (!owns(chosen)) return tell(Tell::Toast, runs("未获得该头像"));
    if (chosen == ownHead()) return leave();
    const auto keep = [head = chosen](const Reply&) { Uinfo::setPhoto(head); };
    ask(shown, Request("changeUserPhoto", chosen).wait(Wait::Box).store(keep), [this](const Reply&) { leave(); });
  }

  void leave() {
    close();
    then({});
  }

  int chosen = 0;
  std::function<void(const Json&)> then;
};
const DialogEntry<ChangeName> entry{"ChangeName", {.layout = "ChangeName"}};

}  // namespace
