/*
 * Picks the picture files for players' heads and draws what surrounds a portrait: frame, light,
 * quality ground, break stars and drill mark. Head numbers pass through known(), which puts the
 * head from the kept PLAYER info in place of kOwnHead. The frame and the mighty mark are child
 * pictures found again by name and hidden rather than removed, so one portrait can be redrawn
 * without piling up nodes.
 */
#include "game/player/portraits.h"

#include "engine/ui/image.h"
#include "game/config/pictures.h"
#include "game/core/rows.h"
#include "game/platform/profile.h"
#include "game/platform/user.h"
#include "game/player/getters.h"
#include "game/player/hero.h"
#include "game/player/kept.h"
#include "game/ui/effects.h"

namespace {

// A child that already has the name is returned as it is, with its old order; the result is null
// if that child is no Image. The middle anchor lets callers place a new one by its centre.
std::shared_ptr<Image> childPicture(const NodePtr& parent, std::string_view name, int order) {
  if (const NodePtr known = parent->child(name)) return std::dynamic_pointer_cast<Image>(known);
  const auto picture = make<Image>();
  picture->setName(name);
  picture->setAnchor({0.5f, 0.5f});
  picture->setSlot({.apart = true});
  picture->setOrder(order);
  parent->add(picture);
  return picture;
}

const char* lightOf(int head, HeadForm form) {
  if (form != HeadForm::Small) return nullptr;
  switch (head) {
    case 15: return "top up_general";
    case 16: return "lvbu_snow";
    case 18: return "zhugeliang01";
    default: return nullptr;
  }
}

int known(int head) { return head == kOwnHead ? Profile{kept(InfoType::PLAYER)}.head() : head; }

// One reply fills two infos: asking for USER_PHOTO also brings PHOTO_EX, the list that getPortrait
// searches.
void setPhotos(const Reply& reply, const Json&) {
  changing(InfoType::USER_PHOTO) = reply.el(2);
  changing(InfoType::PHOTO_EX) = reply.el(3);
}
const Getters entry{
    {.type = InfoType::USER_PHOTO, .question = [](const Json&) { return Request("getUserPhotoEx", User::uid).quiet(); }, .store = setPhotos}};

}  // namespace

Json Uinfo::getPortrait(int64_t photo) { return rows::find(kept(InfoType::PHOTO_EX), "photo", photo); }

std::string getPlayerHead(int head, HeadForm form) {
  // Files count one higher than heads, so head 15 is hero/user_16.jpg. Widened before the
  // addition, so even the largest int cannot overflow.
  const int64_t number = int64_t{known(head)} + 1;
  switch (form) {
    case HeadForm::Small: return fmt::format("hero/user_{:02}.jpg", number);
    case HeadForm::Large: return fmt::format("hero/biguser_{:02}.png", number);
    // A fixed zero instead of padding: head 9 gives user_new_010.png, where the small form gives
    // user_10.jpg.
    case HeadForm::Bar: return fmt::format("hero/user_new_0{}.png", number);
    case HeadForm::Server: return fmt::format("hero/newuser_{:02}.png", number);
  }
  return "";
}

void loadPlayerHead(const Widget& picture, int head, HeadForm form, HeadLook look) {
  constexpr int kHasGray = 15;
  const int number = known(head);
  // Head 15 has a gray file of its own; the others keep their usual picture when gray and merely
  // lose the light.
  picture.clear().picture(look.gray && number == kHasGray ? "hero/user_16_gray.jpg" : getPlayerHead(number, form));
  if (const char* const light = look.gray ? nullptr : lightOf(number, form)) highlight(picture, light);
}

void addHeadFrame(const Widget& head, int frame, const Widget& holder, std::string_view plain) {
  constexpr const char* kName = "HeadFrame";
  constexpr float kHeadSize = 120;                         // that frames are made for
  const NodePtr node = holder.node(), face = head.node();
  if (!node || !face) return;
  if (frame == 0) {
    if (!plain.empty()) holder.picture(plain);
    if (const NodePtr old = node->child(kName)) old->setVisible(false);
    return;
  }
  holder.picture("");
  const auto picture = childPicture(node, kName, 10);
  // A face 60 wide at scale 1.5 covers 90, so its frame is drawn at 90 / 120 = 0.75.
  const float scale = face->scale().x * face->size().width / kHeadSize;
  picture->setPicture(fmt::format("ui_hp/frame/frame{:02}.png", frame));
  picture->setVisible(true);
  picture->setScale({scale, scale});
  // By way of world coordinates, as the face need not be a child of the holder.
  picture->setPosition(node->toLocal(face->toWorld({face->size().width / 2, face->size().height / 2})));
}

void drawQuality(const Widget& portrait, int quality) {
  portrait["qua"].picture(getGeneralTxBgByQua(quality));
  portrait["ground"].picture(fmt::format("look/face-{}.png", quality)).show(quality > 0);
}

void setMightIconByHeroType(const Widget& portrait, const Json& hero, Point at) {
  constexpr const char* kName = "mighty";
  constexpr int kStars = 2;
  const int breaks = Hero{hero}.breaks();
  for (int star = 1; star <= kStars; ++star)
    if (const std::string name = fmt::format("h_breakStar{}", star); portrait.has(name)) portrait[name].show(star <= breaks);
  const NodePtr node = portrait.node();
  if (!node) return;
  if (breaks == 0 || !hero["htype"]) {
    if (const NodePtr old = node->child(kName)) old->setVisible(false);
    return;
  }
  // A mark made by an earlier call also ends here: it keeps its first size and place, and "at" is
  // not read again.
  if (const NodePtr mark = node->child(kName)) return mark->setVisible(true);   // a layout may have a place for it
  const Size size = node->size();
  // Width 100 gives 0.5 * 2 = 1, a mark of 32 by 48; width 200 gives 1.5, held at 1.1.
  const float x = size.width / 200, scale = std::clamp(x * (2.5f - x), 0.f, 1.1f);
  const auto mark = childPicture(node, kName, 1);
  mark->setKeepsSize(true);
  mark->setPicture("ui_hp/icon/icon_0103.png");
  mark->setSize({32 * scale, 48 * scale});
  mark->setPosition({size.width * at.x, size.height * at.y});
}

void setDrillGroundHeroUILogo(const Widget& portrait, const Json& hero, DrillSign drill) {
  constexpr const char* kMark = "img_drillGround";
  const bool trains = drill.byRecord ? hero["military_ground"].whole() == 1
                                     : static_cast<bool>(rows::find(kept(InfoType::DRILLGROUND_HERO), Hero::kId, Hero{hero}.id()));
  if (portrait.has(kMark)) portrait[kMark].show(trains);
}
