/*
 * Builds questions to the game server, sends them and hands out the answers. A Request gathers its
 * settings through chained calls; ask() joins it with the callback and the life of the scope into
 * an Asking, which the callback of the socket keeps alive until the line answers or is lost. A
 * question marked as unique that is already under way is not sent again: the new Asking joins the
 * first. At the end the stores of the first run before any asker is told.
 */
#include "game/net/ask.h"

#include "engine/log.h"
#include "game/core/session.h"
#include "game/net/game_socket.h"

// One question under way. Each of its callbacks is guarded alone: a fault in one must not keep a later one from giving a button free.
struct Asking {
  Request request;
  OnReply done;
  std::weak_ptr<const void> life;
  // Each lambda has a type of its own, so the type of done tells which place in the code asked. It
  // is taken at construction and stays right when join() replaces done. Askers without a callback
  // all have the type void here.
  const std::type_info& from = done.target_type();         // the lines that ask
  std::vector<std::shared_ptr<const Asking>> others{};     // who has asked the same meanwhile: one question, one payment, an answer for each

  void end(const Reply* reply) const {                     // nothing: refused, or the line was lost
    // A lost line counts as status 0 and so fails even a lenient request. Status 2 is a success
    // for a lenient one and a refusal for the others.
    const int64_t status = reply ? reply->el(1).whole() : 0;
    const bool ok = request.isLenient ? status != 0 : status == 1;
    if (ok) book(*reply);
    // tellAsker() stays silent once a scope has ended, so a refused payment is told here when no
    // asker is left; with one still there, its own refuse() does it.
    if (reply && !ok && request.paid && isForNobody()) tellWhy(*reply);
    tellAsker(reply, ok);
    for (const auto& other : others) other->tellAsker(reply, ok);
  }
  // The newcomer is only told the result. Its stores are not run, as end() books for the first
  // question alone, so nothing is booked twice.
  void join(const std::shared_ptr<Asking>& next) {
    if (isAskedBy(*next)) {                                // an impatient finger hears one answer
      // An empty function would let refuse() go on to tellWhy(); one that does nothing stops it.
      // The ends of the newcomer are kept, so its button is still given free.
      next->done = next->request.refusal = [](const Reply&) {};
      next->request.cases.clear();
    }
    others.push_back(next);
  }
  static inline bool hasNoAsker = false;                   // for what is booked just now

 private:
  template <class F> void guarded(F call) const { Errors::guarded(request.command, call, Errors::Harm::Passing); }
  bool isAskedBy(const Asking& next) const {               // by the same lines, in the same opening: modules may share the session
    // Compares the owners of the two lives, which works even after both have ended, when lock()
    // would give null for either.
    const bool isSameOpening = !life.owner_before(next.life) && !next.life.owner_before(life);
    return (isSameOpening && from == next.from) || std::ranges::any_of(others, [&](const auto& other) { return other->isAskedBy(next); });
  }
  bool isForNobody() const {
    return life.expired() && std::ranges::all_of(others, [](const auto& other) { return other->life.expired(); });
  }
  void book(const Reply& reply) const {
    // Set only while the stores run, since askerHasGone() reads it from inside them. It is shared
    // by all questions and has to be reset afterwards.
    hasNoAsker = isForNobody();
    for (const OnReply& store : request.stores) guarded([&] { store(reply); });
    hasNoAsker = false;
  }
  void tellAsker(const Reply* reply, bool ok) const {
    if (reply && !life.expired())
      guarded([&] {
        if (ok)
          succeed(*reply);
        else
          refuse(*reply);
      });
    for (const auto& ended : request.ends)
      if (!life.expired()) guarded([&] { ended(ok); });
  }
  void succeed(const Reply& reply) const {
    if (done) done(reply);
  }
  void refuse(const Reply& reply) const {
    // The handler for this very status goes first, then the general one, and the message only when
    // neither is set.
    if (const auto own = request.cases.find(reply.el(1).as<int>()); own != request.cases.end()) return own->second(reply);
    if (request.refusal) return request.refusal(reply);
    tellWhy(reply);
  }
  void tellWhy(const Reply& reply) const {
    std::string text = CommonUtil::trasnlateSvcStr(reply.el(2).text());
    // The words of the server come first, then those given to tell(); if both are empty, the
    // refusal passes without a message.
    if (text.empty()) text = tr(request.unsaid);
    if (!text.empty()) tell(request.told, {RTE(text)});
  }
};

namespace {

struct State {
  // The pointers are weak, so an entry here doesn't keep a question alive.
  std::map<std::string, std::weak_ptr<Asking>> once{};
};                                                         // what must not be under way twice
AppState<State> my;

}  // namespace

bool askerHasGone() { return Asking::hasNoAsker; }

Request& Request::wait(Wait how) {
  waiting = how;
  return *this;
}
Request& Request::tell(Tell how, const char* otherwise) {
  told = how;
  unsaid = otherwise;
  return *this;
}
Request& Request::on(int status, OnReply call) {
  cases[status] = std::move(call);
  return *this;
}
Request& Request::refused(OnReply call) {
  refusal = std::move(call);
  return *this;
}
Request& Request::store(OnReply call) {
  stores.push_back(std::move(call));
  return *this;
}
Request& Request::ended(std::function<void(bool ok)> call) {
  ends.push_back(std::move(call));
  return *this;
}
Request& Request::lenient() {
  isLenient = true;
  return *this;
}
Request& Request::once() {
  unique = true;
  return *this;
}
Request& Request::pays() {
  paid = true;
  return once();
}
Request& Request::secret() {
  hidden = true;
  return *this;
}

// Built on ended(), so it shares its place in the order: after the refusal has been handled, and
// also when the line was lost.
Request& Request::failed(Fn call) {
  return ended([call = std::move(call)](bool ok) {
    if (!ok) call();
  });
}

Request Request::login(std::string_view function, const Json& parameters) {
  // An empty function still needs a name for the log and the socket, but request.function stays
  // empty, and ask() then sends the arguments alone.
  Request request(function.empty() ? "loginAccount" : function);
  request.arguments = parameters;
  request.function = function;
  request.opcode = ProtocolSend::LOGIN;
  return request.secret();
}

void ask(Scope& scope, Request request, OnReply done) {
  const std::string arguments = request.arguments.write();
  // Command and written arguments form the key: the same command with other arguments is another
  // question and is sent. Key and values are made before the request is moved away.
  const std::string once = request.unique ? request.command + arguments : "";
  const Json values = request.function.empty() ? Json::array({arguments}) : Json::array({request.function, arguments});
  const auto asking = std::make_shared<Asking>(std::move(request), std::move(done), scope.life());
  if (!once.empty()) {
    std::weak_ptr<Asking>& underWay = my->once[once];
    // Whoever joins sends nothing. If the earlier question no longer exists, lock() gives null and
    // the new one takes over its entry.
    if (const auto first = underWay.lock()) return first->join(asking);
    underWay = asking;
  }
  const Request& sent = asking->request;
  if (COMMAND_DEBUG && sent.opcode == ProtocolSend::GAME) tell(Tell::Toast, {RTE("send: " + sent.command)});
  GameSocket::send(sent.opcode, values,
                   {sent.command,
                    [asking, once](const Reply* reply) {
                      // Taken out before the answer is handed on, so that a callback asking the
                      // same again sends a new question instead of joining one that has just
                      // ended. For requests that aren't unique the key is empty and nothing is
                      // erased.
                      my->once.erase(once);
                      asking->end(reply);
                    },
                    sent.waiting, sent.hidden});
}
