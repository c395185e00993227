// The enthronement: a new king is congratulated, then led to the name of his state, its officials and their rights.
#include "game/state/king_guide.h"

#include "game/net/ask.h"
#include "game/player/kept.h"
#include "game/player/lord.h"
#include "game/player/records.h"
#include "game/state/drapes.h"
#include "game/state/independence.h"
#include "game/state/state_info.h"
#include "game/ui/managers.h"
#include "game/ui/runs.h"

namespace {

class Enthronement : public Dialog {
 public:
  Enthronement() {
    ui["shade"].onTap([this] { close(); });
  }

 private:
  void refresh() override {
    constexpr float kLetters = 28;
    // The first king of a state reads of his new state, a later one gets the shorter greeting.
    const bool isFirst = Independence{Uinfo::getInfoFromLocal(InfoType::STATEINDEPENDENCE)}.isFirst();
    const char* const text = isFirst
                                 ? "恭喜主公，已成功击败其他竞争者，登基为王，请进入国家界面查看您的新国家吧。（若您已在国家界面，请退出重新进入）"
                                 : "恭喜主公登基为王！\n祝主公能带领麾下将士，一统天下！";
    hangDrapes(ui);
    write(ui["Panel_text"], runs(text, {}, {}, kLetters), kCentredLines);
  }
};
const DialogEntry<Enthronement> entry{"StateGuideManager", {.layout = "enthronement"}};

}  // namespace

// Decides which step may begin, from the step asked for and the one stored; 0 as the question
// means "go on from where he is". A stored step outside Name to Privileges gives 0, so the guide
// has to be begun before it can go on.
int nextKingStep(int asked, const Json& independence) {
  using namespace KingStep;
  const int stored = Independence{independence}.step();
  // A king who isn't the first of his state gets no guide.
  const bool cameOtherwise = Independence{independence}.isCrowned() && !Independence{independence}.isFirst();
  if (cameOtherwise || stored < Name || stored > Privileges) return 0;
  switch (asked) {
    // Going on from Naming returns to Name, as the naming wasn't finished; from Named it moves to
    // Officials. Stored 5 stays 5.
    case 0: return stored == Naming ? Name : stored == Named ? Officials : stored;
    case Named: return Named;
    case Officials: return stored == Named || stored == Officials ? Officials : 0;
    // The other steps run only while they are the stored one: asking for 5 at stored 4 gives 0.
    default: return asked == stored ? asked : 0;
  }
}

void guideKing(int asked) {
  const int step = nextKingStep(asked, kept(InfoType::STATEINDEPENDENCE));
  if (step == 0) return;
  // Stored before the event goes out, so that listeners find the new step in the record.
  changing(InfoType::STATEINDEPENDENCE).set("guide_step", step);
  EventCenter::dispatchEvent(EventName::KING_GUIDE_STEP, step);
}

void beginKingGuide() {
  // Needed first, because nextKingStep refuses a record without a valid step.
  changing(InfoType::STATEINDEPENDENCE).set("guide_step", KingStep::Name);
  guideKing();
}

void pointForKing(Scope& scope) {
  // Read before the request, whose answer overwrites guide_step.
  const int step = StateInfo::getGuideStep();
  Uinfo::synchronizate_StateIndependenceGuideStep(scope);
  EventCenter::dispatchEvent(EventName::KING_GUIDE_HAND, step);
}

void Uinfo::synchronizate_StateIndependenceGuideStep(Scope& scope) {
  ask(scope, Request("updateIndependentStateGuideStep").store([](const Reply& reply) {
    Json& info = changing(InfoType::STATEINDEPENDENCE);
    info.set("guide_step", reply.el(2).whole());
    if (reply.el(2).whole() >= 1) info.set("state_independent", 1);
  }));
}
