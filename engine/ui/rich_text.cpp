/*
 * Keeps a list of runs in step with the child nodes that stand among them, and works on the signs
 * the layout makes of them. Runs come and go through insertRun and takeRun, which end in
 * runsChanged. Drawing, typing, underlines and links all find their places by sign, and a sign
 * leads back to its run by index.
 */
#include "engine/ui/rich_text.h"

#include "engine/action.h"
#include "engine/control.h"
#include "engine/draw/canvas.h"

RichText::RichText(std::vector<TextRun> runs) : TextNode(Align::Top) { setRuns(std::move(runs)); }

// The copied runs still point to the other text's nodes, so each pair notes which child such a
// node is, for runs() to swap in this text's own. Calling other.runs() settles pairs still open
// there. Typing and a pressed link aren't taken over.
RichText::RichText(const RichText& other) : TextNode(other), runs_(other.runs()), underlined(other.underlined), downwards(other.downwards) {
  const std::vector<NodePtr>& nodes = other.children();
  for (size_t run = 0; run < runs_.size(); ++run)
    if (const NodePtr& node = runs_[run].node) copied.emplace_back(run, std::ranges::find(nodes, node) - nodes.begin());
  changed();
}

const std::vector<TextRun>& RichText::runs() const {
  // Emptied at the first call, so the pairs are used once; one whose child isn't there by then is
  // dropped.
  for (const auto& [run, child] : std::exchange(copied, {}))
    if (child < children().size()) runs_[run].node = children()[child];
  return runs_;
}

void RichText::runsChanged() {
  // Parts count signs over all runs, so they would mark other letters now.
  underlined.clear();
  changed();
  stopTyping();
}

void RichText::setRuns(std::vector<TextRun> runs) {
  // takeRun only detaches a node; one that the new runs use again must not be removed.
  while (!runs_.empty())
    if (const NodePtr node = takeRun(runs_.size() - 1).node; node && std::ranges::find(runs, node, &TextRun::node) == runs.end()) node->remove();
  for (TextRun& run : runs) addRun(std::move(run));
}

void RichText::shrink(float by, float least) {
  for (TextRun& run : runs_) {
    if (run.node) continue;
    // Size 15 with by 0.5 and least 10 gives ceil(7.5) = 8, raised to 10, and a share of 10 / 15.
    // The smallest share is kept.
    const float size = std::exchange(run.style.size, std::max(least, std::ceil(run.style.size * by)));
    share_ = std::min(share_, run.style.size / size);
  }
  changed();
}

void RichText::addRun(TextRun run) { insertRun(runs_.size(), std::move(run)); }

void RichText::insertRun(size_t at, TextRun run) {
  // Settles the copied pairs before the insertion shifts the indexes they hold.
  runs();
  if (run.node && run.nodeSize == Size{}) run.nodeSize = {run.node->box().width, run.node->box().height};
  if (run.node) add(run.node);
  // A place past the end appends. The run is moved away here, so its node had to be added before.
  runs_.insert(runs_.begin() + static_cast<ptrdiff_t>(std::min(at, runs_.size())), std::move(run));
  runsChanged();
}

TextRun RichText::takeRun(size_t at) {
  runs();
  if (at >= runs_.size()) return {};
  TextRun run = std::move(runs_[at]);
  runs_.erase(runs_.begin() + static_cast<ptrdiff_t>(at));
  // The node may have gone to another parent meanwhile, and then stays there.
  if (run.node && run.node->parent() == this) run.node->detach();
  runsChanged();
  return run;
}

void RichText::lay(TextLayout& layout, Size box) const {
  TextLayout::Options how = options(box.width);
  // A column is as long as the box is high, so the height serves as line width.
  if (downwards) how = {.width = box.height, .lineSpace = how.lineSpace, .downwards = true};
  layout.set(runs(), how);
}

void RichText::setDownwards(bool on) {
  if (std::exchange(downwards, on) != on) changed();
}

void RichText::arrange() {
  TextNode::arrange();
  const Point upperLeft = corner();
  for (const TextLayout::Sign& sign : layout().signs())
    if (const NodePtr& node = runs()[sign.run].node) {
      const Point anchor = node->anchor();
      // Layout counts y down from the corner, nodes count up. A box at y 10, 20 high, with
      // anchor.y 0.5 puts the node 10 + 10 = 20 below the corner.
      node->setPosition({upperLeft.x + sign.box.x + anchor.x * sign.box.width, upperLeft.y - sign.box.y - (1 - anchor.y) * sign.box.height});
    }
}

RichText::Part RichText::partOf(int64_t tag) const {
  const TextLayout& all = layout();
  Part part;
  for (int i = 0; const TextLayout::Sign& sign : all.signs()) {
    if (all.runs()[sign.run].tag == tag) {
      if (part.count == 0) part.first = i;
      // Signs between runs of the same tag count too: tagged signs 2 and 5 give first 2, count 4.
      // Without any the count stays 0.
      part.count = i + 1 - part.first;
    }
    ++i;
  }
  return part;
}

RichText::Part RichText::line(int number) const {
  // A binary search, which needs the signs in order of their lines.
  const auto found = std::ranges::equal_range(layout().signs(), number, {}, &TextLayout::Sign::line);
  return {static_cast<int>(found.begin() - layout().signs().begin()), static_cast<int>(found.size())};
}

std::vector<RichText::Part> RichText::places(std::string_view text) const {
  const TextLayout& all = layout();
  const int count = static_cast<int>(all.signs().size());
  std::vector<Part> found;
  // Tries every sign as a start, so "aa" in "aaa" is found at 0 and at 1. A match must end where a
  // sign ends, and a sign without text breaks it.
  for (int first = 0; first < count && !text.empty(); ++first) {
    std::string_view rest = text;
    int next = first;
    for (; next < count && !rest.empty(); ++next) {
      const std::string_view sign = all.text(all.signs()[next]);
      if (sign.empty() || !rest.starts_with(sign)) break;
      rest.remove_prefix(sign.size());
    }
    if (rest.empty()) found.push_back({first, next - first});
  }
  return found;
}

void RichText::underline(Part part) {
  if (part.count <= 0) return;
  underlined.push_back(part);
  redraw();
}

void RichText::setShown(float count, float soft) {
  if (shown.count == count && shown.soft == soft) return;
  shown = {count, soft};
  for (int i = 0; const TextLayout::Sign& sign : layout().signs()) {
    // Nodes aren't drawn with the letters, so they fade by their own opacity.
    if (const NodePtr& node = runs()[sign.run].node) node->setOpacity(static_cast<int>(255 * shown.at(i)));
    ++i;
  }
  redraw();
}

void RichText::type(double perSecond, std::function<void(int)> each) {
  constexpr double kFade = 0.2;                            // seconds, of each sign
  if (typing) return;
  const int count = static_cast<int>(layout().signs().size());
  const auto soft = static_cast<float>(perSecond * kFade);
  setShown(0, soft);
  // told catches up when one step passes several signs, so each is called for every one in turn.
  // Checking typing lets the callback stop it midway.
  const auto step = [this, soft, count, told = 0, each = std::move(each)](Node&, double shown) mutable {
    setShown(static_cast<float>(shown), soft);
    while (each && typing && told < count && told <= shown) each(told++);
  };
  // Runs past the last sign until that has faded in: 10 signs at 15 per second end at 9 + 3 = 12,
  // after 12 / 15 = 0.8 seconds.
  const double last = count - 1 + perSecond * kFade;
  typing = run(sequence(wait(1 / perSecond), tween(last / perSecond, 0, last, step), call([this] { stopTyping(); })));
}

void RichText::stopTyping() {
  if (!typing) return;
  // Set to 0 before stopping, so a nested call returns at once.
  stop(std::exchange(typing, 0));
  setShown(std::numeric_limits<float>::max());
}

void RichText::draw(Canvas& canvas) {
  TextNode::draw(canvas);
  const int count = static_cast<int>(layout().signs().size());
  // A part may reach past the last sign, so its end is cut. Lines fade in with their letters.
  for (const Part& part : underlined)
    for (int sign = part.first; sign < std::min(part.first + part.count, count); ++sign) layout().underline(canvas, corner(), sign, shown.at(sign));
}

void RichText::onLink(int64_t tag, Fn act, std::function<bool()> takes) {
  // Listens once, at the first link; later calls only add to the map or replace the tag's entry.
  if (links.empty())
    listen({.began = [this](const Finger& finger) { return press(finger.at); },
            .ended =
                [this](const Finger&) {
                  const auto link = links.find(std::exchange(pressed, 0));
                  if (link == links.end()) return;
                  const Fn call = link->second.act;        // it may change the links
                  call();
                },
            .cancelled = [this](const Finger&) { pressed = 0; }});
  links[tag] = {std::move(act), std::move(takes)};
}

bool RichText::press(Point at) {
  // One press at a time; a second finger is turned away until the first ends.
  if (pressed) return false;
  // A sign that a clipping control above cuts off can't be pressed.
  for (const Node* above = parent(); above; above = above->parent())
    if (const auto* control = dynamic_cast<const Control*>(above); control && control->clips() && !control->covers(at)) return false;
  const Point here = toLocal(at), upperLeft = corner();
  const TextLayout::Sign* sign = layout().signAt({here.x - upperLeft.x, upperLeft.y - here.y});
  if (!sign) return false;
  const auto link = links.find(runs()[sign->run].tag);
  if (link == links.end() || (link->second.takes && !link->second.takes())) return false;
  pressed = link->first;
  return true;
}
