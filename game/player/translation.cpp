#include "game/player/translation.h"

#include "game/net/ask.h"
#include "game/player/kept.h"

void setTranslateBtnVisible(std::initializer_list<Widget> buttons) {
  for (const Widget& button : buttons) button.show(kept(InfoType::Language).whole() == 1);
}

void doTranslate(Scope& scope, std::string_view text, std::function<void(const std::string&)> then) {
  ask(scope, Request("chatTranslate", text), [then = std::move(then)](const Reply& reply) { then(reply.el(2).text()); });
}
