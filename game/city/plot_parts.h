#pragma once
#include "game/city/plot.h"
#include "game/core/time_text.h"
#include "game/ui/widget.h"

// What buildings and fields share: the panel that tells how long work there still takes, and their signs.
class JobPanel {
 public:
  JobPanel(Widget ui, int pos, TimeText style = TimeText::HourClock);
  void begin(std::string_view icon);                       // offers nothing yet
  void mark(std::string_view icon) const { ui["img_type"].picture(icon); }
  void begin(BuildingState work);
  void showTime(int64_t left, int64_t need);               // in seconds
  void jumpTo(int64_t left, int64_t need);                 // something has shortened it: the bar runs there
  void tick(BuildingState work, int type, int level, int64_t left);   // level: that stands there until it is done
  void offer(std::string_view button, bool on);            // a way to end it sooner, for nothing
  void onTap(std::string_view button, Fn) const;           // "": there is none
  void show(bool shown = true) const { ui.show(shown); }
  void raise(Point roof, bool beside) const;               // what it offers, over that point of the map, or beside a sign that stands there

 private:
  Widget ui;
  int pos;
  TimeText style;
};

double percentDone(int64_t left, int64_t need);            // seconds
Widget putOnMap(const Widget& layer, std::string_view layout, int64_t pos, Point where, int depth = 0);   // it is called LAYER_POS
void hover(const Widget& sign, bool on);                   // it moves once somebody has told it how, and rests while it is hidden
void keepPlaying(const Widget& place, std::string_view animation, bool on);   // in its middle, alone
void drawLevel(const Widget& plate, int level, bool large = false);   // two digits
Color lightOfSeason(int building = 0);                     // what stands there is seen in; crops change most
bool isWanted(int building);                               // a task asks for a higher level of it
bool canChangeKinds();                                     // what fields yield, and whom the militia trains: by a technology
