// What drawing and reading cost on this machine. Where the whole client plays, it does so in a window if there is a display; xvfb-run gives one
// that nobody sees. Without, all is the same but for the copying into the window.
//   kelvora_bench scene   2000 moving pictures and 300 texts, of which 30 change at each update; bare: only their triangles, by OpenGL
//   kelvora_bench idle    a dialog that stands still
//   kelvora_bench json    a login bundle of 1.5 MB
//   kelvora_bench state   the state of a player with 300 heroes, and 10,000 pushes
//   kelvora_bench login   from the login button into the city, with the time of each loading step; then once more after a logout
//   kelvora_bench config  the configuration, with its rows and with ten times as many: at the login, and each table when it is first asked
//   kelvora_bench city    the rich player's city in full size, while its map moves
//   kelvora_bench window [740x1316]   the share of a core that login, city, map, lists and a battle take in a window of that size; needs a display
//   kelvora_bench world   ten minutes of flight over the map of the world
//   kelvora_bench war     the field of the capital war, while all bases and heroes change at each update
//   kelvora_bench chat    the chat with a thousand messages: opened, one more at each update, scrolled through
//   kelvora_bench text    1000 lines of chat, of 60 letters in two colours with a link, read and laid out
//   kelvora_bench dialogs [WORD]   every dialog whose name holds it, for the first time over the city: how long the player waits, and the memory
//   kelvora_bench list    2000 rows in a list, filled, filled again, and scrolled through
//   kelvora_bench fights  [even, campaign, prices, wars, days]   who wins on the rules of the local game, and what it costs: see fights.h
//   kelvora_bench battle  the largest fight: all rows on both sides, with skills and numbers
//   kelvora_bench dialog  the reward window with 40 items, opened, drawn and closed
#include <cstdio>
#include <exception>
#include <numeric>

#include "engine/director.h"
#include "engine/draw/screen.h"
#include "engine/host/window.h"
#include "engine/named_screen.h"
#include "engine/time.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/list_view.h"
#include "game/config/config_data.h"
#include "game/config/database.h"
#include "game/items/items.h"
#include "game/start/boot.h"
#include "game/ui/chat_text.h"
#include "game/ui/lists.h"
#include "game/ui/managers.h"
#include "tools/benchmarks/bare_batch.h"
#include "tools/benchmarks/battle.h"
#include "tools/benchmarks/chat.h"
#include "tools/benchmarks/city.h"
#include "tools/benchmarks/dialogs.h"
#include "tools/benchmarks/fights.h"
#include "tools/benchmarks/json.h"
#include "tools/benchmarks/login.h"
#include "tools/benchmarks/session.h"
#include "tools/benchmarks/state.h"
#include "tools/benchmarks/war.h"
#include "tools/benchmarks/window.h"
#include "tools/benchmarks/world.h"
#include "tools/fresh_folder.h"

namespace {
constexpr int kWidth = 75, kHeight = 134, kUpdates = 300, kRounds = 5;

// The stage of all rounds: a small picture that shows the whole design area.
struct Stage {
  Window window{{.size = {kWidth, kHeight}, .hidden = true}};
  Screen card;
  Director program{{kWidth, kHeight}};
  Canvas canvas;

  Stage() { card.intoTarget(kWidth, kHeight); }
  void update() {
    program.update();
    if (!program.needsDrawing() || !program.paint(canvas)) return;
    card.draw(canvas, program.fit().visible, kWidth, kHeight);
    finishDrawing();
  }
};

std::vector<PicturePtr> balls() {
  std::vector<PicturePtr> all;
  for (uint32_t number = 0; number < 32; ++number) {
    std::vector<uint32_t> pixels;
    for (int y = 0; y < 64; ++y)
      for (int x = 0; x < 64; ++x) {
        const bool inside = (x - 32) * (x - 32) + (y - 32) * (y - 32) < 900;
        pixels.push_back(inside ? 0xff000000 | number * 8 << 16 | static_cast<uint32_t>(x) * 4 << 8 | static_cast<uint32_t>(y) * 4 : 0);
      }
    all.push_back(pictures::made(fmt::format("bench/{}", number), 64, 64, pixels.data()));
  }
  return all;
}

std::string eightSigns(int number) {
  static const std::vector<std::string> signs{"天", "地", "玄", "黄", "宇", "宙", "洪", "荒", "日", "月", "盈", "昃", "辰", "宿", "列", "张",
                                              "寒", "来", "暑", "往", "秋", "收", "冬", "藏", "闰", "余", "成", "岁", "律", "吕", "调", "阳"};
  std::string text;
  for (int i = 0; i < 8; ++i) text += signs[static_cast<size_t>(number * 7 + i * (number % 5 + 1)) % signs.size()];
  return text;
}

Point placeOf(int number, int update) {
  return {static_cast<float>((number * 37 + update * (1 + number % 3)) % 686), static_cast<float>((number * 53 + update * 2) % 1270)};
}

void scene() {
  Stage stage;
  const NodePtr root = make();
  const std::vector<PicturePtr> pictures = balls();
  std::vector<NodePtr> sprites;
  for (int i = 0; i < 2000; ++i) root->add(sprites.emplace_back(make<Image>(pictures[static_cast<size_t>(i) % pictures.size()]->name())));
  std::vector<std::shared_ptr<Label>> labels;
  for (int i = 0; i < 300; ++i) {
    root->add(labels.emplace_back(make<Label>(eightSigns(i), TextStyle{.size = 24})));
    labels.back()->setPosition({static_cast<float>(i % 3 * 250), static_cast<float>(i / 3 * 13)});
  }
  stage.program.run(root);
  std::optional<BareBatch> bare;
  if (hasOpenGl()) bare.emplace();
  int update = 0;
  for (int round = 0; round < kRounds; ++round) {
    const double start = Time::processor();
    for (int i = 0; i < kUpdates; ++i, ++update) {
      for (int n = 0; n < 2000; ++n) sprites[static_cast<size_t>(n)]->setPosition(placeOf(n, update));
      for (int n = 0; n < 30; ++n) labels[static_cast<size_t>((update * 30 + n) % 300)]->setText(eightSigns(update + n));
      stage.update();
    }
    const double drawn = Time::processor();
    fmt::print("frame_ms {:.3f}", (drawn - start) * 1000 / kUpdates);
    for (int i = 0; bare && i < kUpdates; ++i) {
      bare->draw(stage.canvas, stage.program.fit().visible, kWidth, kHeight);
      finishDrawing();
    }
    fmt::print("{}\n", bare ? fmt::format("  bare_ms {:.3f}", (Time::processor() - drawn) * 1000 / kUpdates) : "");
  }
  fmt::print("of processor time, all threads together\ndraw_calls {}\n", stage.card.drawCalls());
}

void idle() {
  const NamedScreen* dialog = NamedScreen::find("dialog");
  if (!dialog) throw std::runtime_error("there is no screen called dialog");
  Stage stage;
  dialog->show();
  for (int i = 0; i < 60; ++i) stage.update();             // it opens
  const double start = Time::processor();
  for (int i = 0; i < kUpdates; ++i) stage.update();
  fmt::print("frame_ms {:.4f}\n", (Time::processor() - start) * 1000 / kUpdates);
}

void text() {
  constexpr int kLines = 1000;
  const Director program{{kWidth, kHeight}};
  const NodePtr bubble = make();
  bubble->setSize({500, 100});
  std::vector<std::string> lines;
  for (int i = 0; i < kLines; ++i) {
    std::string line;
    for (int part = 0; part < 6; ++part) line += eightSigns(i + part) + (part == 2 ? "#4" : part == 3 ? "#" : "");
    lines.push_back(line + "攻打" + fmt::format("[{},{}]", 100 + i % 400, 300) + "速来");
  }
  for (int round = 0; round < kRounds; ++round) {
    const double start = Time::processor();
    for (const std::string& line : lines) write(Widget(bubble), delegateMsg2(delegateLocation(line), 24), {.shrink = false});
    fmt::print("line_us {:.2f}\n", (Time::processor() - start) * 1e6 / kLines);
  }
}

void config() {
  const auto measure = [](const char* what, const std::function<void()>& work) {
    const double start = Time::processor();
    work();
    fmt::print("{}_ms {:.2f}\n", what, (Time::processor() - start) * 1000);
  };
  for (const int times : {1, 10}) {
    DataBase::connect("res/db/game.db");
    for (const Json& table : DataBase::query("SELECT name FROM sqlite_master WHERE type = 'table'"))
      DataBase::execute(fmt::format("INSERT INTO {0} SELECT {0}.* FROM {0}, (SELECT 1 FROM cfg_lv_role LIMIT {1})", table["name"].text(), times - 1));
    fmt::print("rows x{}\n", times);
    measure("changed_file", [] { DataBase::connect("res/db/game.db"); });
    measure("login", [] { ConfigData::init(); });
    for (const char* table : {"building", "lv_building", "building_unlock", "item", "tech", "monst", "guide"})
      measure(table, [table] { ConfigData::rows(table); });
  }
}

void list() {
  Stage stage;
  boot();
  const auto view = make<ListView>();
  view->setSize({700, 1000});
  std::vector<int> rows(2000);
  std::iota(rows.begin(), rows.end(), 1);
  const auto fill = [&] {
    fillList(Widget(view), "item_props", rows, [](const Widget& cell, int row) { cell["count"].text(std::to_string(row)); });
    stage.program.update();
  };
  const auto measured = [](auto&& call) {
    const double start = Time::processor();
    call();
    return (Time::processor() - start) * 1000;
  };
  const NodePtr scene = make();
  scene->add(view);
  stage.program.run(scene);
  for (int round = 0; round < kRounds; ++round) {
    view->removeChildren();
    stage.program.update();
    const double first = measured(fill), again = measured(fill);
    view->scrollTo({0, 100}, 1);
    const double scrolled = measured([&] {
      for (int i = 0; i < 30; ++i) stage.program.update();
    });
    fmt::print("fill_ms {:.2f}  again_ms {:.2f}  scrolling_update_ms {:.2f}\n", first, again, scrolled / 30);
  }
}

void dialog() {
  Stage stage;
  boot();
  NamedScreen::find("dialog")->show();                     // fonts and pictures are there, as in the game
  stage.update();
  const NodePtr scene = make();
  scene->setSize(stage.program.fit().scene);
  stage.program.run(scene);
  Items items;
  const Json all = ConfigData::rows("item");
  for (const Json& row : all)
    if (row["item_type"].whole() > 0 && items.size() < 40) items.push_back({row["itemid"].as<int>(), row["itemid"].whole() * 7});
  const Json rewards = rewardList(items);
  std::vector<double> times;
  for (int i = 0; i < 100; ++i) {
    const double start = Time::processor();
    DialogManager.showDialog("RewardWindow", rewards);
    stage.update();
    DialogManager.closeDialogByName("RewardWindow");
    times.push_back((Time::processor() - start) * 1000);
  }
  fmt::print("first_ms {:.2f}\n", times.front());
  std::ranges::sort(times);
  fmt::print("median_ms {:.2f}\nslowest_ms {:.2f}\n", times[50], times.back());
}

void battle() {
  Stage stage;
  boot();
  const NodePtr scene = make();
  scene->setSize(stage.program.fit().scene);
  stage.program.run(scene);
  DialogList::open("Battle", Args({largestFight()}));
  DialogManager.closeAllDialog();                          // nobody waits for the page before
  std::vector<double> updates;
  double all = 0;
  for (int i = 0; i < 900; ++i) {
    const double start = Time::processor();
    stage.program.update();
    updates.push_back((Time::processor() - start) * 1000);
    stage.update();
    all += (Time::processor() - start) * 1000;
  }
  fmt::print("update_ms {:.3f}\nwith_drawing_ms {:.2f}\n", std::accumulate(updates.begin(), updates.end(), 0.0) / 900, all / 900);
  std::ranges::sort(updates);
  fmt::print("median_ms {:.3f}\nslowest_ms {:.2f}\n", updates[450], updates.back());
}

std::string more;                                          // what stands behind the name

const std::pair<std::string_view, void (*)()> kBenchmarks[] = {{"scene", scene},
                                                               {"idle", idle},
                                                               {"json", benchJson},
                                                               {"state", benchState},
                                                               {"login", benchLogin},
                                                               {"city", benchCity},
                                                               {"chat", benchChat},
                                                               {"world", benchWorld},
                                                               {"war", benchWar},
                                                               {"text", text},
                                                               {"config", config},
                                                               {"list", list},
                                                               {"battle", battle},
                                                               {"fights", [] { benchFights(more); }},
                                                               {"dialog", dialog},
                                                               {"dialogs", [] { benchDialogs(more); }},
                                                               {"window", [] { benchWindow(more); }}};

}  // namespace

int main(int count, char** words) {
  const std::string_view what = count > 1 ? words[1] : "";
  if (count > 2) more = words[2];
  const auto* const chosen = std::ranges::find_if(kBenchmarks, [=](const auto& each) { return each.first == what; });
  if (chosen == std::end(kBenchmarks)) {
    for (const auto& each : kBenchmarks) fmt::print(stderr, "tools/bench {}\n", each.first);
    return 2;
  }
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  try {
    const FreshFolder folder;
    chosen->second();
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
