#include "engine/ui/rows.h"

#include <algorithm>
#include <numeric>

namespace {
class Blank : public Node {};
}  // namespace

Rows::Rows(Node& itsHolder, Source itsSource, const Rect& sight, Rows* before)
    : holder(&itsHolder), source(std::make_shared<Source>(std::move(itsSource))), drawn(source->count), left(source->count),
      uneven(before && before->uneven && source->count <= kMany) {
  if (before) before->end();
  for (const NodePtr& child : itsHolder.children())
    if (!child->slot().apart) children.push_back(child);
  for (; children.size() > source->count; children.pop_back()) children.back()->remove();
  std::vector<bool> seen;
  for (const NodePtr& child : children) seen.push_back(seen.size() < kAtOnce || uneven || inSight(*child, sight));
  for (size_t row = 0; row < source->count; ++row) {
    const bool serves = row < children.size() && children[row]->name() == source->kind(row);
    if (!serves || !(seen[row] || dynamic_cast<Blank*>(children[row].get()))) put(row, blank(row));
  }
}

void Rows::end() {
  source = nullptr;
  left = 0;
}

void Rows::begin(const Rect& sight) {
  if (uneven) return all();
  std::vector<size_t> first(std::min(children.size(), kAtOnce));
  std::iota(first.begin(), first.end(), size_t{0});
  draw(std::move(first));
  see(sight);
}

bool Rows::inSight(const Node& child, const Rect& sight) {
  const Size size = child.size();
  const Point at = child.position() - Point{child.anchor().x * size.width, child.anchor().y * size.height};
  return at.x < sight.x + sight.width && at.x + size.width > sight.x && at.y < sight.y + sight.height && at.y + size.height > sight.y;
}

// The first of its kind is no blank, since it tells how large the others are.
NodePtr Rows::blank(size_t row) {
  const std::string_view name = source->kind(row);
  const auto known = kinds.find(name);
  NodePtr made = known == kinds.end() ? source->make(row) : make<Blank>();
  made->setName(name);
  if (known == kinds.end()) {
    kinds.emplace(name, Kind{made->size(), made->slot(), made->anchor()});
  } else {
    made->setSize(known->second.size);
    made->setSlot(known->second.slot);
    made->setAnchor(known->second.anchor);
  }
  return made;
}

void Rows::put(size_t row, const NodePtr& child) {
  if (row == children.size()) {
    holder->add(child);
    children.push_back(child);
    return;
  }
  const auto place = std::ranges::find(holder->children(), children[row]) - holder->children().begin();
  children[row]->remove();
  holder->insert(static_cast<size_t>(place), child);
  children[row] = child;
}

// All are made before the first is drawn, so that the list is laid out once when one asks for its size.
void Rows::draw(std::vector<size_t> rows) {
  const std::shared_ptr from = source;
  for (const size_t row : rows) {
    if (!drawn[row]) --left;
    drawn[row] = true;
  }
  std::erase_if(rows, [this](size_t row) { return !stands(row); });
  for (const size_t row : rows) {
    if (!dynamic_cast<Blank*>(children[row].get())) continue;
    const NodePtr made = from->make(row);
    made->setName(from->kind(row));
    put(row, made);
  }
  std::vector<Size> sizes;
  if (!uneven && !complete() && children.size() <= kMany)
    for (const size_t row : rows) sizes.push_back(children[row]->size());
  for (const size_t row : rows) {
    from->draw(children[row], row);
    if (source != from) return;                            // it has filled the list anew
  }
  for (size_t i = 0; i < sizes.size(); ++i) uneven |= !children[rows[i]]->visible() || children[rows[i]]->size() != sizes[i];
  if (uneven) all();
}

void Rows::all() {
  std::vector<size_t> others;
  for (size_t row = 0; row < drawn.size(); ++row)
    if (!drawn[row]) others.push_back(row);
  if (!others.empty()) draw(std::move(others));
}

void Rows::see(const Rect& sight) {
  if (complete()) return;
  std::vector<size_t> seen;
  for (size_t row = 0; row < children.size(); ++row)
    if (!drawn[row] && stands(row) && inSight(*children[row], sight)) seen.push_back(row);
  if (!seen.empty()) draw(std::move(seen));
}

NodePtr Rows::at(size_t row) {
  if (row >= children.size() || !stands(row)) return nullptr;
  if (!drawn[row]) draw({row});
  return children[row];
}

void Rows::drawAgain() {
  const std::shared_ptr from = source;
  for (size_t row = 0; row < drawn.size() && from && from == source; ++row)
    if (drawn[row] && stands(row)) from->draw(children[row], row);
}
