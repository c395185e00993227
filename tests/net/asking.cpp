#include "game/items/gain.h"
#include "tests/stage.h"

namespace {

class AskServer : public Stage {
 protected:
  Request request() {
    return Request("buy", 7, "silk")
        .store([this](const Reply& reply) { heard += "store " + reply.el(2).text() + ", "; })
        .on(100, [this](const Reply&) { heard += "too little, "; })
        .ended([this](bool ok) { heard += ok ? "over" : "over, in vain"; });
  }
  std::string hear(Json reply) { return hear(std::move(reply), request()); }
  std::string hear(Json reply, const Request& question) {
    answer("buy", std::move(reply));
    heard.clear();
    ask(scope, question, [this](const Reply&) { heard += "done, "; });
    pass(0.1);
    return heard;
  }
  Scope scope;
  std::string heard;
};

}  // namespace

TEST_F(AskServer, RepliesReachTheirCallbacksInOrder) {
  EXPECT_EQ(hear(Json::array({1, "x"})), "store x, done, over");
  EXPECT_EQ(sent("buy"), Json::array({7, "silk"}));
  EXPECT_EQ(hear(Json::array({100, "gold"})), "too little, over, in vain");
  EXPECT_EQ(hear(Json::array({0, "no"})), "over, in vain");
  EXPECT_EQ(hear(Json::array({2, "x"}), request().lenient()), "store x, done, over");
  EXPECT_EQ(hear(Json::array({0, "no"}), request().lenient()), "over, in vain");
}

TEST_F(AskServer, AnEndedScopeStillBooks) {
  answer("buy", Json::array({1, "x"}));
  ask(scope, request(), [this](const Reply&) { heard += "done, "; });
  scope.end();
  pass(0.1);
  EXPECT_EQ(heard, "store x, ");
}

TEST_F(AskServer, WhatIsUnderWayIsPaidOnceAndAnsweredToWhoeverStillWaits) {
  answer("buy", Json::array({1, "x"}));
  Scope next;
  for (Scope* opening : {&scope, &scope, &next, &next}) ask(*opening, request().once(), [this](const Reply&) { heard += "done, "; });
  ask(next, request().once(), [this](const Reply&) { heard += ", other lines, "; });       // as two modules that share the session
  scope.end();
  pass(0.1);
  EXPECT_EQ(times("buy"), 1);
  EXPECT_EQ(heard, "store x, done, overover, other lines, over");
  ask(next, request().once());
  pass(0.1);
  EXPECT_EQ(times("buy"), 2);
}

TEST_F(AskServer, WhatIsWonWithoutAnybodyToTellItIsToldInPassing) {
  answer("draw", Json::array({1, "10|18"}));
  const Request draw = Request("draw").store(gained(2, Show::None));
  ask(scope, draw);
  pass(0.1);
  EXPECT_FALSE(says("18"));
  ask(scope, draw);
  scope.end();
  pass(0.5);
  EXPECT_TRUE(says("18"));

  answer("draw", refuse("签已抽完"));
  for (const Request& question : {Request("draw"), Request("draw").pays()}) {
    EXPECT_FALSE(says("签已抽完"));
    ask(scope, question);
    scope.end();
    pass(0.5);
  }
  EXPECT_TRUE(says("签已抽完"));
}
