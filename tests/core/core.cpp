// Events, scopes, chains, rows and texts: what every module stands on.
#include <gtest/gtest.h>

#include "engine/director.h"
#include "engine/log.h"
#include "engine/time.h"
#include "game/core/event_helper.h"
#include "game/core/flow.h"
#include "game/core/listeners.h"
#include "game/core/rows.h"
#include "game/core/session.h"
#include "game/core/texts.h"
#include "game/core/time_text.h"

namespace {

// Tests the ground layer: dispatch of events, scopes that own listeners and timers, state that
// lasts one session, rows in Json, and the translating and formatting of texts. The event center,
// the error handler, the log listener and the loaded texts are shared by the whole process, so a
// test that sets a handler or loads texts puts them back before it ends. Timers run when the
// Director of the test is updated.
constexpr Event kPing{"ping"}, kPong{"pong"};

TEST(Events, ComeByPriorityAndBearChangesFromInside) {
  // The first dispatch gives "first ab", the second "first a": by then late has been removed and
  // the scope has ended, both from inside the first one.
  std::string heard;
  Scope scope;
  EventCenter::Handle late = 0;
  // late gets its handle only on the next line; the capture by reference lets this listener see it
  // when it runs.
  EventCenter::addEventListener(kPing, [&](const Json&) { heard += "a", EventCenter::removeEventListener(kPing, late); });
  late = EventCenter::addEventListener(kPing, [&](const Json&) { heard += "never"; });
  scope.on(kPing, [&](const Json& detail) { heard += detail.text(), scope.end(); });
  // Added after the others, but heard first because of its priority. The stop that the inner
  // dispatch meets ends only that inner one, and the listeners of ping go on.
  EventCenter::addEventListener(kPing, [&](const Json&) { heard += "first ", EventCenter::dispatchEvent(kPong); }, 1000);
  EventCenter::addEventListener(kPong, [&](const Json&) { EventCenter::stop(); });
  EventCenter::addEventListener(kPong, [&](const Json&) { heard += "stopped"; });
  EventCenter::dispatchEvent(kPing, "b");
  EventCenter::dispatchEvent(kPing, "c");
  EXPECT_EQ(heard, "first abfirst a");
  EventCenter::removeAllEventListenersForEvent(kPing);
  EXPECT_FALSE(EventCenter::isHeard(kPing));
  EXPECT_TRUE(EventCenter::isHeard(kPong));
  heard.clear();
  Log::listen([&](std::string_view line) { heard = line; });
  EventCenter::dispatchEvent(kPing);                       // as if nobody had ever listened
  // The log listener writes into a local string, so it has to go before the test returns. The same
  // holds for the event listeners below.
  Log::listen({});
  EXPECT_TRUE(heard.ends_with("eventName = ping")) << heard;
  EventCenter::removeAllEventListeners();
}

TEST(Events, AnErrorEndsADispatchButAScopeKeepsItToItself) {
  const auto fail = [](const Json&) { throw std::runtime_error("new data"); };
  std::string heard;
  Errors::setHandler([&](std::string_view where, std::string_view what, Errors::Harm) { heard += fmt::format("{}: {} ", where, what); });
  Scope scope;
  // A throw from a listener of a scope is reported under the name of the event, and the next
  // listener still gets its turn.
  scope.on(kPing, fail);
  scope.on(kPing, [&](const Json&) { heard += "next "; });
  EventCenter::dispatchEvent(kPing);
  EXPECT_EQ(std::exchange(heard, {}), "ping: new data next ");
  // This listener belongs to no scope, so its error leaves dispatchEvent. It runs ahead of the
  // other two, which is why nothing is heard of them.
  EventCenter::addEventListener(kPing, fail, 1);
  EXPECT_THROW(EventCenter::dispatchEvent(kPing), std::runtime_error);
  EXPECT_EQ(heard, "");
  EventCenter::removeAllEventListeners();
  Errors::setHandler(nullptr);
}

TEST(Events, RiseThroughATree) {
  EventHelper news{Json::parse(R"({"state": {"war": ["won", "lost"]}})")};
  std::string heard;
  // Every listener raises the number after writing it, so the numbers show the order in which the
  // event was passed on.
  const auto listen = [&](const char* name, int priority, bool stops) {
    return news.addEventListener(
        name,
        [&heard, stops](EventHelper::Rising& event) {
          heard += fmt::format("{}{} ", event.name, event.data["towns"].whole());
          event.data.set("towns", event.data["towns"].whole() + 1);
          event.stopped = stops;
        },
        priority);
  };
  listen("won", 0, false);                                 // the other one stops it
  listen("won", 5, true);
  listen("state", 0, false);
  news.dispatchEvent("won", Json::map({{"towns", 3}}));
  EXPECT_EQ(std::exchange(heard, {}), "won3 ");            // nobody has ever listened to the war
  listen("war", 0, false);
  // Stopping keeps the event from the other listener of the same name, yet it still rises to war
  // and state. Without data the count starts at 0.
  news.dispatchEvent("won");
  // A name that is not in the tree reaches nobody.
  news.dispatchEvent("peace");
  EXPECT_EQ(std::exchange(heard, {}), "won0 war1 state2 ");
}

TEST(Scopes, TakeTimersListenersAndChainsWithThem) {
  Director running;
  std::string done;
  // Outlives the scope on purpose, to hold the way on from the second step until the scope is
  // gone.
  Fn answer;
  {
    Scope scope;
    scope.every(0, [&] { done += "t"; });
    scope.after(0, [&] { done += "never"; });
    // The first step calls next twice, and the second call must not start step 2 again. Step 2
    // only stores its next, so the third step is still waiting when the scope ends.
    play(scope, {[&](Fn next) { done += "1", next(), next(); }, [&](Fn next) { done += "2", answer = next; }, [&](Fn) { done += "never"; }},
         [&] { done += "."; });
    scope.after(0, scope.guard([&] { done += "never"; }));
  }
  // A late answer must not bring up the third step, and the update after it must not fire the
  // timers, which went with the scope.
  answer();
  running.update();
  EXPECT_EQ(done, "12.");
}

int visits();
struct Greeting {                                          // linked before the module that it asks
  Scope& session;
  int guests = visits();
};
// The state is built when it is first asked for, not when the program starts. Therefore greeting
// may stand before counter and still read it in an initializer.
SessionState<Greeting> greeting;
struct Counter {
  Scope& session;
  int visits = 0;
};
SessionState<Counter> counter;
int visits() { return counter->visits; }

TEST(Sessions, FindTheirStateFresh) {
  Director running;
  renewSession();
  // Hung on the scope of this session, so the listener goes when the session is renewed.
  counter->session.on(kPing, [](const Json&) { ++counter->visits; });
  EventCenter::dispatchEvent(kPing);
  // This is the first use of greeting. It is made only now, after the ping, and so finds one
  // visit.
  EXPECT_EQ(greeting->guests, 1);
  renewSession();
  EXPECT_EQ(greeting->guests, 0);
  EventCenter::dispatchEvent(kPing);
  // The ping after the renewal finds no listener, as the old scope took it along.
  EXPECT_EQ(counter->visits, 0);
}

TEST(Rows, AreFoundSortedAndReplacedByNumber) {
  Json heroes = Json::parse(R"([{"id":"3","lv":5},{"id":1,"lv":9},{"id":2,"lv":5}])");
  // The id "3" matches the number 3, and the row is replaced in its old place. Number 4 has no
  // match and is added.
  rows::put(heroes, "id", Json::map({{"id", 3}, {"lv", 7}}));
  rows::put(heroes, "id", Json::map({{"id", 4}, {"lv", 5}}));
  rows::remove(heroes, "id", 1);
  // The level sorts first and the id decides between equals: 4 and 2 share level 5 and come in
  // falling order, then 3 with level 7.
  rows::sort(heroes, {{"lv", Up}, {"id", Down}});
  EXPECT_EQ(heroes.write(), R"([{"id":4,"lv":5},{"id":2,"lv":5},{"id":3,"lv":7}])");
  EXPECT_EQ(rows::find(heroes, "id", 3)["lv"].whole(), 7);
  Json gaps = Json::parse(R"({"3":{"id":1},"7":{"id":2},"1":{"id":3}})");          // as a server sends a list that has lost some
  rows::put(gaps, "id", Json::map({{"id", 2}, {"lv", 7}}));
  rows::remove(gaps, "id", 1);
  // The keys of the remaining rows stay as they were; nothing is numbered anew.
  EXPECT_EQ(gaps.write(), R"({"7":{"id":2,"lv":7},"1":{"id":3}})");
  EXPECT_TRUE(rows::has("11,12", 12));
  // An empty text is a list without entries, not one that holds 0.
  EXPECT_FALSE(rows::has("", 0));
  EXPECT_EQ(fields("a||b|"), (std::vector<std::string>{"a", "", "b", ""}));
}

TEST(Texts, AreTranslatedAndFilled) {
  Texts::load(Json::parse(R"({"兵":"troops","{1}有{2}":"{2} of {1}"})"));
  // A text without translation is returned as it is and noted in lacking.
  EXPECT_EQ(tr("{1}秒"), "{1}秒");
  EXPECT_EQ(Texts::lacking(), (std::set<std::string, std::less<>>{"{1}秒"}));
  EXPECT_EQ(tr("{1}小时{2}%", {2.5, "100%1"}), "2.5小时100%1%");
  // tr fills one place after the other, so the {2} brought in by the first value is filled as
  // well: "a{2}" becomes "ab".
  EXPECT_EQ(tr("{1}-{2}", {"a{2}", "b"}), "ab-b");
  // quoted puts an invisible joiner behind the brace, and the later step no longer sees a place
  // there.
  EXPECT_EQ(tr("{1}-{2}", {quoted("a{2}"), "b"}), "a{\u20602}-b");
  // fill goes through the text once: the {2} that came with a value stays, and so do places
  // without a value.
  EXPECT_EQ(fill("{{1}{2}{x}{3}{1", {"a{2}", "b"}), "{a{2}b{x}{3}{1");
  // Each argument holds the next one four times, twelve steps deep. Filled in full, this would be
  // 3 * 4^12 = 50331648 copies of "xxxx", about 200 million characters, so the growth has to be
  // cut off.
  const std::string nested =
      R"({"langArgs":["{2}{2}{2}{2}","{3}{3}{3}{3}","{4}{4}{4}{4}","{5}{5}{5}{5}","{6}{6}{6}{6}","{7}{7}{7}{7}","{8}{8}{8}{8}",)"
      R"("{9}{9}{9}{9}","{10}{10}{10}{10}","{11}{11}{11}{11}","{12}{12}{12}{12}","{13}{13}{13}{13}","xxxx"],"langKey":"{1}{1}{1}"})";
  EXPECT_LT(CommonUtil::trasnlateSvcStr(nested).size(), 100'000);
  // The arguments are translated too, and the translated pattern may turn their order round.
  EXPECT_EQ(trDb("LangKey({1}有{2})_LangArgs(关羽,兵)").text(), "troops of 关羽");
  EXPECT_EQ(trDb("LangKey([{1}])_LangArgs()").text(), "[]");
  EXPECT_EQ(trDb(7).whole(), 7);
  EXPECT_EQ(CommonUtil::trasnlateSvcStr(R"(x{"langArgs":["兵",3],"langKey":"{1}+{2}"}y{"langArgs":[],"langKey":"兵"})"), "xtroops+3ytroops");
  // What cannot be parsed is left standing word for word.
  EXPECT_EQ(CommonUtil::trasnlateSvcStr(R"({"langArgs":[nonsense],"langKey":"兵"})"), R"({"langArgs":[nonsense],"langKey":"兵"})");
  Texts::load({});
  // A part without "=" is dropped, a second "=" ends the value, and the last of two equal keys
  // wins.
  EXPECT_EQ(CommonUtil::getServerTable("a=1,b,c=3=4,a=2").write(), R"({"a":"2","c":"3"})");
}

TEST(Texts, WriteSpansOfTime) {
  struct Case {
    int64_t seconds;
    const char *clock, *longClock, *hours, *words, *toMinute, *minutes, *toHour, *ago, *largest;
  };
  // 90061 is one day, one hour, one minute and one second, so each unit shows up once. The
  // negative row has to match the one for 65 apart from its sign.
  const Case cases[] = {
      {0, "00:00:00", "00:00:00", "00:00:00", "", "0分钟", "00:00", "0小时", "1分钟前", ""},
      {65, "00:01:05", "00:01:05", "00:01:05", "1分钟5秒", "1分钟", "01:05", "0小时", "1分钟前", "1分钟"},
      {3725, "01:02:05", "01:02:05", "01:02:05", "1小时2分钟5秒", "1小时2分钟", "62:05", "1小时", "1小时前", "1小时"},
      {90061, " 1D:01:01:01", "1d 01:01:01", "25:01:01", "1天1小时1分钟1秒", "1天1小时1分钟", "1501:01", "1天1小时", "1天前", "1天"},
      {604800, " 7D:00:00:00", "7d 00:00:00", "168:00:00", "7天", "7天", "10080:00", "7天0小时", "一周前", "7天"},
      {-65, "-00:01:05", "-00:01:05", "-00:01:05", "-1分钟5秒", "-1分钟", "-01:05", "-0小时", "-1分钟前", "-1分钟"},
  };
  for (const Case& each : cases) {
    SCOPED_TRACE(each.seconds);
    EXPECT_EQ(timeText(each.seconds), each.clock);
    EXPECT_EQ(timeText(each.seconds, TimeText::LongClock), each.longClock);
    EXPECT_EQ(timeText(each.seconds, TimeText::HourClock), each.hours);
    EXPECT_EQ(timeText(each.seconds, TimeText::Words), each.words);
    EXPECT_EQ(timeText(each.seconds, TimeText::WordsToMinute), each.toMinute);
    EXPECT_EQ(timeText(each.seconds, TimeText::MinuteSecond), each.minutes);
    EXPECT_EQ(timeText(each.seconds, TimeText::WordsToHour), each.toHour);
    EXPECT_EQ(timeText(each.seconds, TimeText::Ago), each.ago);
    EXPECT_EQ(timeText(each.seconds, TimeText::LargestWord), each.largest);
  }
  EXPECT_EQ(timeText(125, TimeText::ShortClock), "02:05");
  EXPECT_EQ(timeText(90061, TimeText::AllWords), "1天1时1分1秒");
  EXPECT_EQ(timeText(90000, TimeText::HourWords), "25小时");
  // The short clock leaves out the hours below one hour, and counts them on past 24 instead of
  // turning to days.
  EXPECT_EQ(timeText(360000, TimeText::ShortClock), "100:00:00");
  for (const auto& [seconds, rough] : std::map<int64_t, const char*>{{90061, "1天1小时"}, {3600, "1小时"}, {3599, "59分钟"}, {0, "0秒"}})
    EXPECT_EQ(timeText(seconds, TimeText::RoughWords), rough);
}

TEST(Texts, WriteWhateverTimeAServerSends) {
  // The ends of the range, where turning the sign of the smallest number would overflow. The years
  // are held between 1 and 9999.
  constexpr int64_t kFar = std::numeric_limits<int64_t>::max(), kLongAgo = std::numeric_limits<int64_t>::min();
  EXPECT_EQ(Time::text(kFar, "%Y"), "9999");
  EXPECT_EQ(Time::calendar(kLongAgo).year, 1);
  EXPECT_EQ(dateText(kFar).substr(0, 5), "12月");
  EXPECT_EQ(timeText(kLongAgo, TimeText::LargestWord), "-106751991167300天");
}

TEST(Texts, ShortenNumbers) {
  struct Case {
    int64_t number;
    const char *four, *three, *six;
  };
  // Numbers are cut and not rounded, so 999999999 stays 999M. Negative ones are not shortened at
  // all.
  const Case cases[] = {{999, "999", "999", "999"},
                        {9999, "9999", "9K", "9999"},
                        {12345, "12K", "12K", "12345"},
                        {1000000, "1000K", "1M", "1000K"},
                        {999999999, "999M", "999M", "999999K"},
                        {1500000000, "1B", "1B", "1500M"},
                        {-20000, "-20000", "-20000", "-20000"}};
  for (const Case& each : cases) {
    EXPECT_EQ(numberFormat(each.number), each.four);
    EXPECT_EQ(numberFormat(each.number, Short::ThreeDigits), each.three);
    EXPECT_EQ(numberFormat(each.number, Short::SixDigits), each.six);
  }
}

// clang-format off
TEST(Texts, ShortensWhatIsTooWide) {
  // Width is measured, not characters: six Chinese ones are too wide for 8, while ten letters fit
  // into 10. Line breaks vanish or become one blank, a full stop before the dots is not doubled,
  // and even with 0 shown one character is left.
  struct Case { const char* text; int most; std::optional<int> shown; const char* becomes; };
  for (const Case& each : {Case{"abcdefghij", 8, {}, "abcde..."}, {"abcdefghij", 10, {}, "abcdefghij"}, {"林破云顾长风", 8, {}, "林破云..."},
                           {"（林）\n破", 8, {}, "（林）破"}, {"My lord,\n\nhail", 20, {}, "My lord, hail"}, {"My lord. Hail", 11, {}, "My lord..."},
                           {"林破云", 4, 0, "林..."}, {"", 4, {}, ""}})
    EXPECT_EQ(getShortName(each.text, each.most, each.shown), each.becomes) << each.text;
// clang-format on
}

}  // namespace
