// The switches of the game: sounds, help with troops, what he may be notified of, and the language. They count when saved.
#include <set>

#include "engine/ui/check_box.h"
#include "game/core/session.h"
#include "game/net/ask.h"
#include "game/platform/lang_manager.h"
#include "game/platform/platform.h"
#include "game/platform/user.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"

namespace {

using User::Switch;

// What the server keeps as well, in the order in which it takes them. Two stand among the first rows.
struct Notice {
  Switch which;
  const char* text = nullptr;
};
constexpr Notice kNotices[] = {{Switch::Mubin, "募兵完成通知"},
                               {Switch::Attacked, "被人攻打通知"},
                               {Switch::Zhencha, "被人侦查通知"},
                               {Switch::Blood, "皇城血战开启通知"},
                               {Switch::Tili, "体力值满通知"},
                               {Switch::Equip, "装备打造完成通知"},
                               {Switch::Tech, "科技研发完成通知"},
                               {Switch::Build, "建筑升级完成通知"},
                               {Switch::Zuofang, "作坊生产完成通知"},
                               {Switch::Xisui, "洗髓次数满通知"},
                               {Switch::Xilian, "洗练次数满通知"},
                               {Switch::Jubao, "聚宝盆冷却完成通知"},
                               {Switch::Caiji, "资源采集完成通知"},
                               {Switch::Zhengshou, "征收次数满通知"},
                               {Switch::Chengfang, "城防军冷却完成通知"},
                               {Switch::NightPush},
                               {Switch::AutoAddSoldier},
                               {Switch::CaijiAtked, "采集时被攻打通知"},
                               {Switch::Banquet, "出师大宴体力领取通知"}};

struct Row {
  const char* layout;
  std::string text;
  std::function<bool()> isOn{};
  Fn tap{};
};
Row heading(const char* text) { return {"option_title_item", tr(text)}; }
Row link(const char* text, Platform::Privacy page) {
  return {"option_item_extra", tr(text), [] { return false; }, [page] { Platform::showPrivacy(page); }};
}

class Option : public Dialog {
 public:
  Option() {
    ui["btn_save"].onTap([this] { save(); });
    ui["btn_close"].onTap([this] { close(); });
    ask(life, Request("getAppPushInfo").wait(Wait::Box).tell(Tell::Silent), [this](const Reply& reply) { take(reply.el(2)); });
  }

 private:
  void open(const Args&) override {
    on.clear();
    touched.clear();
    for (const Switch which : {Switch::Music, Switch::Sound}) set(which, User::isEnabled(which));
    for (const Notice& notice : kNotices) set(notice.which, User::isEnabled(notice.which));
    language = LangManager::getCurrentLang();
    refresh();
  }

  void refresh() override {
    fillList(
        ui["list"], [](const Row& row) { return row.layout; }, rows(),
        [this](const Widget& cell, const Row& row) {
          if (!row.tap) return void(cell["lbl_title"].text(row.text));
          cell["lbl_name"].text(row.text);
          cell["check"].tick(row.isOn()).as<CheckBox>()->onTick([this, tap = row.tap](bool) {
            tap();
            drawAgain(ui["list"]);
          });
        });
  }

  std::vector<Row> rows() {
    std::vector<Row> all{heading("系统设置"),           option("音乐", Switch::Music),
                         option("音效", Switch::Sound), option("夜间推送", Switch::NightPush),
                         heading("游戏设置"),           option("战前自动补兵", Switch::AutoAddSoldier)};
    if (const std::vector<Language>& languages = LangManager::getLangMap(); languages.size() > 1) {
      all.push_back(heading("语言设置"));
      for (const auto& [code, name, title, ok] : languages)
        all.push_back({"option_item", name, [this, code] { return language == code; }, [this, code] { language = code; }});
    }
    all.push_back(heading("推送设置"));
    for (const Notice& notice : kNotices)
      if (notice.text) all.push_back(option(notice.text, notice.which));
    if (Platform::callNativeSelfFunc("needShowGerenXinxiTiaokuan").whole() > 0)
      for (const Row& row :
           {heading("隐私权政策&服务条款"), link("隐私权政策", Platform::Privacy::Policy), link("服务条款", Platform::Privacy::Terms)})
        all.push_back(row);
    return all;
  }

  Row option(const char* text, Switch which) {
    const auto turn = [this, which] {
      set(which, !on.contains(which));
      touched.insert(which);
    };
    return {"option_item", tr(text), [this, which] { return on.contains(which); }, turn};
  }
  void set(Switch which, bool isOn) {
    if (isOn)
      on.insert(which);
    else
      on.erase(which);
  }

  // The server's own, which may come after he has begun to choose.
  void take(const Json& kept) {
    if (!kept || hasSent) return;
    for (const auto& [which, text] : kNotices) {
      const bool isOn = kept[User::serverField(which)].whole() == 1;
      User::setEnabled(which, isOn);
      if (!touched.contains(which)) set(which, isOn);
    }
    refresh();
  }

  void save() {
    for (const Switch which : {Switch::Music, Switch::Sound}) User::setEnabled(which, on.contains(which));
    const auto isNew = [this](const Notice& notice) { return on.contains(notice.which) != User::isEnabled(notice.which); };
    if (std::ranges::any_of(kNotices, isNew)) send(std::make_index_sequence<std::size(kNotices)>());
    for (const Notice& notice : kNotices) User::setEnabled(notice.which, on.contains(notice.which));
    if (LangManager::setLangIngame(language)) tell(Tell::Window, runs("语言设置已保存，将在游戏重启后生效。"));
    close();
  }
  template <size_t... Place> void send(std::index_sequence<Place...>) {
    hasSent = true;
    ask(session(), Request("setAppPush", (on.contains(kNotices[Place].which) ? 1 : 0)...).wait(Wait::Box));
  }

  std::set<Switch> on, touched;
  std::string language;
  bool hasSent = false;
};
const DialogEntry<Option> entry{"Option", {.layout = "GameOption"}};

}  // namespace
