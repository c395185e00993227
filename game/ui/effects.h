#pragma once
#include "engine/animation.h"
#include "game/core/scope.h"
#include "game/ui/widget.h"

// Lights around buttons, icons and cells. They are made once under their name, then only shown, started anew or hidden.
namespace ButtonEffect {
inline constexpr const char *CIRCLE = "circle_blue", *CIRCLE_ORANGE = "circle_red", *CIRCLE_YELLOW = "circular_prompt",
                            *CIRCLE_GREEN = "light_around2", *RECT = "science", *RECT2 = "selected_tech", *RECT3 = "supplement_soldiers",
                            *RECT4 = "forward", *RECT5 = "building_upgrades", *RECT6 = "science_blue", *PLUS = "equipment_prompt";
}
void highlight(const Widget&, std::string_view effect, bool on = true);   // around its box, whatever its size
void addBtnTxtMbBlack(const Widget& button);               // a black edge around the letters of its title
NodePtr createBlendLabel(std::string_view text, std::string_view picture, float size = 30);   // letters cut out of it
void pulse(const Widget&, bool on = true);                 // grows and shrinks like a heart
void label_shock(const Widget&);                           // once, for what has just changed

AnimationPtr playOnce(Scope&, const Widget& parent, std::string_view effect, Fn then = {});   // in its middle, then gone

// Counts in whole numbers from one to the other; a new count takes the place of one under way.
void countTo(Scope&, const Widget& label, int64_t from, int64_t to, double seconds = 0.5, std::function<std::string(int64_t)> text = {},
             Fn then = {});
// The same for a bar, up to a whole percent; each hears every value on the way.
void progressToPercent(Scope&, const Widget& bar, double percent, double seconds, std::function<void(double)> each = {}, Fn then = {});
void progressFromZero(Scope&, const Widget& bar, double seconds, std::function<void(double)> each = {}, Fn then = {});   // to where it stands
void addTipToProgressBar(const Widget& bar, std::string_view picture);   // a marker where the filling ends; again after each percent()
