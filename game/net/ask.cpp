#include "game/net/ask.h"

#include "engine/director.h"
#include "engine/log.h"
#include "game/net/line.h"

namespace {
std::function<Json(std::string_view command, const Json& arguments)> answers;
}
void Line::answerHere(std::function<Json(std::string_view command, const Json& arguments)> call) { answers = std::move(call); }

// One question under way. Each of its callbacks is guarded alone: a fault in one must not keep a later one from giving a button free.
struct Asking {
  Request request;
  OnReply done;
  std::weak_ptr<const void> life;

  void end(const Reply* reply) const {                     // nothing: refused, or the line was lost
    const std::string& name = request.command;
    const bool ok = reply && reply->el(1).whole() == 1;
    if (ok)
      for (const OnReply& store : request.stores) Errors::guarded(name, [&] { store(*reply); });
    if (reply && !life.expired()) Errors::guarded(name, [&] { ok ? succeed(*reply) : refuse(*reply); });
    for (const auto& ended : request.ends)
      if (!life.expired()) Errors::guarded(name, [&] { ended(ok); });
  }

 private:
  void succeed(const Reply& reply) const {
    if (done) done(reply);
  }
  void refuse(const Reply& reply) const {
    if (const auto own = request.cases.find(reply.el(1).as<int>()); own != request.cases.end()) return own->second(reply);
    if (request.refusal) return request.refusal(reply);
    std::string text = CommonUtil::trasnlateSvcStr(reply.el(2).text());
    if (text.empty()) text = tr(request.unsaid);
    if (!text.empty()) tell(request.told, {RTE(text, 28)});
  }
};

void ask(Scope& scope, Request request, OnReply done) {
  const Reply reply = answers ? answers(request.command, request.arguments) : Json();
  director().timers.after(0, [asking = Asking{std::move(request), std::move(done), scope.life()}, reply] { asking.end(reply ? &reply : nullptr); });
}
