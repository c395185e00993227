/*
 * Fills one shelf cell from an Offer: a tag, when there is one, replaces the count, and a sold
 * offer keeps its price.
 */
#include "game/shop/offers.h"

void drawOffer(const Widget& cell, const Offer& offer) {
  const ItemView goods = getItemInfo(offer.goods);
  cell["lbl_name"].text(goods.name).color(LightWindowTxtColorByQua[goods.quality]);
  drawItem(cell["cell"], offer.goods, {.count = offer.tag.empty()});
  drawPrice(cell["btn_buy"], offer.price);
  cell["lbl_soldierName"].text(offer.tag);
  cell["pnl_soldierName"].show(!offer.tag.empty());
  cell["sold"].show(offer.isSold);
}
