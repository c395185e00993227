// One level of a technology: what it brings, how far it is, and the order to research its next stage.
#include "game/buildings/academy.h"
#include "game/city/produce_team.h"
#include "game/config/config_data.h"
#include "game/items/remedy.h"
#include "game/player/bonuses.h"
#include "game/player/player_events.h"
#include "game/ui/dialog.h"
#include "game/ui/effects.h"
#include "game/ui/question.h"

namespace {

constexpr int kStages = 7;                                 // places for them
constexpr Color kStraw{236, 232, 195};

bool isOneOfMany(const Tech& tech) {
  return std::ranges::any_of(ConfigData::rows("tech2", tech.type()), [](const Json& row) { return Tech{row}.level() > 1; });
}

Runs priceOf(const Tech& tech) {
  const auto seconds = static_cast<int64_t>(tech.row["needtime"].real() * (1 - Uinfo::getReducePerTech()));
  Runs line = runs("研究消耗", {kStraw}, {}, 24);
  for (const Item& item : getRewardTable(tech.row["needitem"]))
    line = line + Runs{RTE(" ", 24)} + costRuns({item}, {.icon = true, .size = 24, .need = kStraw});
  return line + runs("\n\n研究时间  |{1}", {kStraw, DarkWindowTxtColor::GREEN}, {timeText(seconds, TimeText::HourClock)}, 24);
}

class TechDetail : public Dialog {
 public:
  TechDetail() {
    ui["btn_close"].onTap([this] { close(); });
    ui["btn_research"].onTap([this] { research(); });
  }

 private:
  void open(const Args& given) override {
    const Tech known{given.el(1)};
    tech = {ConfigData::row("tech", known.id())};
    stage = known.stage();
    const int current = Academy::research().tech;
    ui["btn_research"].show(!given.el(2).flag()).enable();
    ui["lbl_busy"].show(given.el(2).flag() && current != 0 && current != tech.id());
    highlight(ui["btn_research"], ButtonEffect::RECT2, given.el(3).whole() == tech.id());
    shown.on(EventName::PRODUCE_START, [this](const Json& job) {
      if (Product{job}.type() == ProduceType::TECH) close();
    });
    refreshOn({EventName::RESOURCE_INFO_UPDATED});
    refresh();
  }

  void refresh() override {
    const int64_t stages = tech.stages();
    ui["img_icon"].picture(techPicture(tech));
    ui["lbl_title"].text(isOneOfMany(tech) ? tr("{1} Lv.{2}", {tech.name(), tech.level()}) : tech.name());
    ui["lbl_desc"].text(techLine(tech));
    ui["lbl_progress"].text(tr("研究进度:{1}/{2}", {stage, stages}));
    for (int i = 1; i <= kStages; ++i) {
      const Widget sign = ui[fmt::format("stage_{}", i)]["img_stage"];
      sign.show(i <= stage || i > stages).picture(i <= stage ? "look/stage-done.png" : "look/stage-none.png");
    }
    write(ui["pnl_cost"], priceOf(tech), kCentred);
    ui["btn_research"].grey(static_cast<bool>(Academy::research()));
  }

  void research() {
    if (Academy::research()) return tell(Tell::Toast, runs("无法同时研究多个科技"));
    Items cost = getRewardTable(tech.row["needitem"]);
    std::erase_if(cost, [](const Item& item) { return item.id > IRON; });   // the server knows about the rest
    const Source source{
        .screen = UI_TYPE::BUILDING, .building = BuildingType::LIBRARY, .way = WAY_TYPE::TECH_UPDATE, .more = std::to_string(tech.id())};
    if (!checkRes(cost, source)) return;
    ui["btn_research"].enable(false);                      // until it has begun, so that nobody orders it twice
    ProduceTeam::produceTech(tech.id(), shown.guard([this](bool ok) { ui["btn_research"].enable(!ok); }));
  }

  Tech tech{};
  int64_t stage = 0;                                       // so many are done
};
const Json kSample = Json::map({{"tid", 2006}, {"tstep", 2}});
const DialogEntry<TechDetail> entry{"TechDetail", {.layout = "tech_detail_2", .sample = {kSample}}};

}  // namespace
