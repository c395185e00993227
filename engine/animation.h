#pragma once
#include <optional>
#include <string>
#include <string_view>

#include "engine/node.h"

struct Figure;
struct Movement;
struct Pose;
class Animation;
using AnimationPtr = std::shared_ptr<Animation>;

// A few pictures that move as their data say: effects, soldiers, buildings.
// Playback is no action: it rests while the node is out of the running scene, goes on when it is back, and no "stop all" ends it.
class Animation : public Node {
 public:
  static AnimationPtr of(std::string_view name);           // not playing, but with its size; nothing only without a name
  static void load(std::string_view path);                 // ahead of use, with its pictures; path: its name in a folder, with an ending
  static void unload(std::string_view path);               // those that are shown keep their data
  explicit Animation(std::shared_ptr<Figure>);

  enum class Rounds : uint8_t { AsData, Once, Forever };
  void play(std::string_view movement = {}, Rounds = Rounds::AsData);   // from its first frame, also the one that runs; no name: the first
  void skipTo(double share);                               // of the movement that has just begun: 0 to 1
  void onComplete(Fn);                                     // a movement that played once has ended; it stays on its last frame
  void setSpeed(float);                                    // 1 for a new one

  bool playing() const { return playing_; }                // also while it rests
  float speed() const { return speed_; }
  const std::string& movement() const;                     // the last that was played
  double length() const;                                   // its seconds at speed 1
  std::optional<Affine> bone(std::string_view part) const; // where a part stands now, seen from here

 protected:
  Animation(const Animation&);                             // shows and plays what the first one does
  NodePtr clone() const override { return NodePtr(new Animation(*this)); }
  void update(double seconds) override;
  void draw(Canvas&) override;

 private:
  void wake();                                             // asks for updates only while they change or end something
  Pose pose(size_t part) const;
  Affine place(size_t part) const;
  Rect boxOf(size_t part) const;

  std::shared_ptr<Figure> figure;
  const Movement* shown;
  double time = 0, owed = 0;                               // owed: has passed, but does not show yet
  float speed_ = 1;
  bool playing_ = false, loops = false;
  Fn complete;                                             // stays behind when the node is copied
};
