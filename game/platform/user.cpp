/*
 * Keeps the device's switches in the store and gives access to the player's profile, which is
 * owned elsewhere. A switch is looked up in kSwitches by its enum value, which gives its key in
 * the store, its field on the server and its default. The profile comes through two function
 * pointers that a Keeper fills in, so one must have been constructed before profile() or
 * renewProfile() is called.
 */
#include "game/platform/user.h"

#include "engine/data/store.h"
#include "engine/host/audio.h"
#include "game/platform/config.h"
#include "game/platform/game_server.h"

namespace {

struct Row {
  const char *key, *field;
  bool usual = true;
};
// clang-format off
constexpr Row kSwitches[] = {
    {"music", ""}, {"sound", ""}, {"autoAdd", "add_soldier_pre"}, {"push", ""}, {"night_push", "push_night", false}, {"mubin_push", "push_soldier"},
    {"attack_push", "push_be_atk"}, {"zhencha_push", "push_be_detect"}, {"blood_push", "push_battle_center"}, {"tili_push", "push_tili"},
    {"equip_push", "push_equip"}, {"tech_push", "push_tech"}, {"build_push", "push_buildinglvup"}, {"zuofang_push", "push_produce"},
    {"xisui_push", "push_hero_wash"}, {"xilian_push", "push_wash"}, {"jubao_push", "push_treasure_bowl"}, {"caiji_push", "push_battle_res"},
    {"zhengshou_push", "push_tax_count"}, {"chengfang_push", "push_wall"}, {"caijiAtked_push", "push_collection"}, {"banquet_push", "push_act147"}};
// clang-format on
static_assert(std::size(kSwitches) == static_cast<size_t>(User::Switch::Banquet) + 1);

// The enum value is the index, so kSwitches must keep the order of User::Switch. The static_assert
// compares only the counts; two swapped rows would still compile.
const Row& rowOf(User::Switch which) { return kSwitches[static_cast<size_t>(which)]; }

Json (*recordNow)() = nullptr;
void (*fetchRecord)() = nullptr;

}  // namespace

int64_t User::serverId() { return GameServer{server}.index(); }
std::string User::serverName() { return GameServer{server}.name(); }

User::Keeper::Keeper(Json (*now)(), void (*renew)()) {
  recordNow = now;
  fetchRecord = renew;
}
Profile User::profile() { return {recordNow()}; }
void User::renewProfile() { fetchRecord(); }

void User::clear() {
  uid = 0;
  uidkey = main_server = sincode = "";
  branch_server = {};
  anti_addiction = false;
}

bool User::isEnabled(Switch which) {
  const Row& row = rowOf(which);
  // The first look at a switch writes its default, so afterwards the store holds "true" or
  // "false". NightPush is the one that starts as "false".
  if (store().get(row.key).empty()) store().set(row.key, row.usual ? "true" : "false");
  return store().get(row.key) == "true";
}

void User::setEnabled(Switch which, bool enable) {
  // Read before the write, so that enabling music that is already on doesn't raise MUSIC_ENABLE
  // again.
  const bool before = isEnabled(which);
  store().set(rowOf(which).key, enable ? "true" : "false");
  if (which != Switch::Music) return;
  if (!enable) Audio::stopMusic();
  if (enable && !before) EventCenter::dispatchEvent(EventName::MUSIC_ENABLE);
}

std::string_view User::serverField(Switch which) { return rowOf(which).field; }

void User::initFromLocal() {
  // A mode that is missing or not above 0 leaves the configured one in place.
  if (const int mode = Json(store().get("s_list_mode")).as<int>(); mode > 0) Config::GAME_SERVERLIST_MODE = mode;
}

void User::setServerListMode(int mode) {
  Config::GAME_SERVERLIST_MODE = mode;
  store().set("s_list_mode", std::to_string(mode));
}

void User::setMainServerUrl(std::string_view url) { store().set("main_server_url", url); }
