#include "game/heroes/famous_general.h"

namespace {

bool ladyMayTry(const Json& entry, bool ladiesFull) { return entry["fh_id"].whole() > 0 && !ladiesFull; }

}  // namespace

FamousGeneral::Way FamousGeneral::way(int64_t now, bool ladiesFull) const {
  if (!entry) return lady ? Way::Lady : Way::None;
  if (!isOpen(now)) return Way::None;
  if (ladyMayTry(entry, ladiesFull)) return status() == Free || !byLady() ? Way::Lady : Way::None;
  return status() == Free ? Way::Visit : Way::None;
}

const char* FamousGeneral::state(int64_t now, bool ladiesFull) const {
  if (way(now, ladiesFull) != Way::None || (entry && !isOpen(now))) return "";
  if (!entry) return "国家等级未达成";
  if (status() == Waiting) return "等待招募";
  return ladyMayTry(entry, ladiesFull) ? "女将寻访已获得" : "名将已获得";
}
