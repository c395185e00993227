/*
 * Checks that Json reads, changes, compares and writes values without surprises. Most texts go
 * through one helper that fails the test as soon as the parser complains; the refusals call the
 * parser directly to see where it stopped. Numbers keep the spelling they came with, numbers out
 * of range are bounded, and lists may be used like maps whose names count from 1. Values behave as
 * copies, so changing one leaves the others alone.
 */
#include "engine/json.h"

#include <gtest/gtest.h>

#include "engine/time.h"
#include "tests/printing.h"

namespace {
// The check does not end the test, so callers still get a value after a failure. The message shows
// 80 bytes at most, since some texts here are megabytes long.
Json parsed(std::string_view text) {
  Json::Error error;
  Json json = Json::parse(text, &error);
  EXPECT_EQ(error.message, "") << text.substr(0, 80);
  return json;
}
}  // namespace

TEST(Json, WritesWhatCame) {
  // The texts must come back byte for byte, with the order of the fields, spellings such as 0.10
  // and 1E+40, and numbers longer than any integer type. Even the sign cut in the middle is kept.
  for (const std::string text : {
           R"({"z":1,"a":[],"m":{},"刘备字玄德":"青龙偃月刀","n":null,"t":true,"f":false})",
           R"([0.1,0.10,1.0,-0,-0.0,1e5,1E+40,123456789012345678901234567890])",
           R"([9223372036854775807,-9223372036854775808,1152921504606846976,18446744073709551615])",
           "[\"cut \xe4\xbd\",\"\\u0000\\n\\\"\\\\ /\"]",
       }) {
    EXPECT_EQ(parsed(text).write(), text);
    EXPECT_EQ(parsed(parsed(text).write(true)), parsed(text));
  }
  // The two escaped halves are joined into one sign.
  EXPECT_EQ(parsed(R"("\u5218\ud83d\ude00")").text(), "刘😀");
  // The mark at the start is skipped. Numbers beyond a double become the greatest one, be they
  // written with an exponent or as 400 digits, while 1e-400 stays and the same characters inside a
  // text are not touched.
  EXPECT_EQ(parsed("\xef\xbb\xbf[1e400, -" + std::string(400, '7') + R"(,1e-400,"\"1e400"])").write(),
            R"([1.7976931348623157e308,-1.7976931348623157e308,1e-400,"\"1e400"])");
  // An escaped backslash followed by ud83d is plain text. A half without its partner, first or
  // second, becomes the replacement sign.
  EXPECT_EQ(parsed(R"(["\\ud83d\ud83d","\ud83d\ude00\udc00"])").write(), R"(["\\ud83d�","😀�"])");
  // Numbers made in code have no spelling to keep: 3.0 is written as 3, and what is not a number
  // as null.
  EXPECT_EQ(Json::array({0.1, 3.0, 1e5, 1e300, std::nan(""), true, "", int64_t{1} << 62}).write(),
            R"([0.1,3,100000,1e+300,null,true,"",4611686018427387904])");
}

TEST(Json, MendsAWholeFrameOfAbsurdNumbersAtOnce) {         // each one in its place took minutes
  constexpr int kMany = 500'000;
  // Every number but the first has to be replaced. The generous limit of 15 seconds still catches
  // a cost that grows with the square of the length.
  std::string text = "[0";
  for (int i = 1; i < kMany; ++i) text += ",1e999";
  const double start = Time::steady();
  EXPECT_EQ(parsed(text + "]").size(), kMany);
  EXPECT_LT(Time::steady() - start, 15);
}

TEST(Json, ReadsNumbersAndNumericTextsAlike) {
  // whole() stays between -(2^60 - 1) and 2^60 - 1, whatever the number or text says.
  constexpr int64_t kMost = (int64_t{1} << 60) - 1;
  struct Case {
    const char* json;
    int64_t whole;
    double real;
  };
  // A text counts as a number if nothing but spaces surrounds it, so "12abc" gives 0, and so do
  // "nan" and "-inf". Fractions are cut towards zero: -12.75 gives -12.
  for (const Case& c : std::initializer_list<Case>{{"12", 12, 12},
                                                   {R"("12")", 12, 12},
                                                   {R"(" -12.75 ")", -12, -12.75},
                                                   {"1e3", 1000, 1000},
                                                   {R"("12abc")", 0, 0},
                                                   {R"("")", 0, 0},
                                                   {R"("nan")", 0, 0},
                                                   {R"("-inf")", 0, 0},
                                                   {"true", 1, 1},
                                                   {"null", 0, 0},
                                                   {"[7]", 0, 0},
                                                   {R"("1234567890123")", 1234567890123, 1234567890123},
                                                   {R"("1e400")", kMost, std::numeric_limits<double>::max()},
                                                   {R"("-1e400")", -kMost, std::numeric_limits<double>::lowest()},
                                                   {R"("1e-400")", 0, 0},
                                                   {"18446744073709551615", kMost, 18446744073709551615.0}}) {
    EXPECT_EQ(parsed(c.json).whole(), c.whole) << c.json;
    EXPECT_EQ(parsed(c.json).real(), c.real) << c.json;
    EXPECT_EQ(parsed(c.json).flag(), c.real != 0) << c.json;
  }
  // Narrower types are bounded instead of wrapped: 5,000,000,000 gives 2,000,000,000 as an int,
  // and -1 gives 0 without a sign.
  EXPECT_EQ(Json(5'000'000'000).as<int>(), 2'000'000'000);
  EXPECT_EQ(Json(-1).as<uint8_t>(), 0);
}

TEST(Json, ReadsListsAndNumberedMapsAlike) {
  for (const char* text : {R"(["a",{"b":5},"c"])", R"({"1":"a","2":{"b":5},"3":"c"})"}) {
    Json json = parsed(text);
    EXPECT_EQ(json.el(2)["b"].whole(), 5);
    EXPECT_EQ(json["3"].text(), "c");
    // A path that leads nowhere gives empty values at each step, so callers may go deep without
    // asking first.
    EXPECT_FALSE(json.el(4)["deep"].el(0)["er"]);
    EXPECT_EQ(json.fields(), (std::vector<std::string>{"1", "2", "3"}));
    std::string seen;
    for (const Json& value : json) seen += value.text() + ";";
    EXPECT_EQ(seen, "a;;c;");

    const Json before = json;
    // The numbers move up after a removal: "c" becomes the second, 9 goes in before it and "end"
    // behind it. The numbered map turns into a list on the way.
    json.remove(1);
    json.insert(2, 9);
    json.add("end");
    EXPECT_EQ(json.write(), R"([{"b":5},9,"c","end"])");
    json.remove("2");                                      // a name goes, the others keep theirs
    EXPECT_EQ(json.write(), R"({"1":{"b":5},"3":"c","4":"end"})");
    // With a gap in the names, 3 means the name "3" and not the third field, which would be "4".
    json.remove(3);
    EXPECT_EQ(json.write(), R"({"1":{"b":5},"4":"end"})");
    // The copy taken before the changes must still be what was read.
    EXPECT_EQ(before, parsed(text));
  }
}

TEST(Json, ChangesOnlyItself) {
  Json a = parsed(R"({"list":[1,2],"x":1,"x":2})");
  EXPECT_EQ(a["x"].whole(), 2);
  Json b = a;
  Json list = b["list"];
  // A list added to itself adds what it was before, so no ring comes about.
  list.add(list);
  b.set("list", list);
  b.remove("x");
  EXPECT_EQ(b.write(), R"({"list":[1,2,[1,2]]})");
  EXPECT_EQ(a["list"].size(), 2);
  // Neither the order of the fields nor the spelling of a number matters when maps are compared.
  EXPECT_EQ(Json::map({{"a", 1}, {"b", "x"}}), parsed(R"({"b":"x","a":1.0})"));
  EXPECT_NE(Json("1"), Json(1));
}

TEST(Json, FindsFieldsOfWideMaps) {
  Json map;
  for (int i = 0; i < 3000; ++i) map.set("a field " + std::to_string(i), i);
  for (int i = 0; i < 3000; i += 3) map.remove("a field " + std::to_string(i));
  // 4 is not among the removed multiples of 3, so this replaces a value and the size stays 3000 -
  // 1000 = 2000.
  map.set("a field 4", "new");
  EXPECT_EQ(map.size(), 2000);
  const Json again = parsed(map.write());
  for (int i = 0; i < 3000; ++i) EXPECT_EQ(again["a field " + std::to_string(i)].text(), i == 4 ? "new" : i % 3 ? std::to_string(i) : "");
}

TEST(Json, RefusesWhatIsNone) {
  struct Case {
    std::string text;
    int line, column;
  };
  // Lines and columns count from 1 and name the place where reading fails: in the second text
  // column 8 holds the 0, and the 1 that may not follow it is at 9.
  for (const Case& c : std::initializer_list<Case>{{"", 1, 1},
                                                   {"{\n  \"a\": 01}", 2, 9},
                                                   {"[1,]", 1, 4},
                                                   {"{a:1}", 1, 2},
                                                   {"[1] x", 1, 5},
                                                   {"nan", 1, 2},
                                                   {std::string("[1]\0[2]", 7), 1, 4},
                                                   {"[\"open", 1, 7},
                                                   {std::string(1001, '['), 1, 1002}}) {
    Json::Error error;
    EXPECT_FALSE(Json::parse(c.text, &error)) << c.text;
    EXPECT_TRUE(error) << c.text;
    EXPECT_EQ(error.line, c.line) << c.text;
    EXPECT_EQ(error.column, c.column) << c.text << error.message;
  }
  // A depth of 1000 is still read; the last case above, with 1001, is refused.
  EXPECT_EQ(parsed(std::string(1000, '[') + std::string(1000, ']')).size(), 1);
  EXPECT_EQ(parsed("// a remark\n[1, /* and */ 2]").size(), 2);
}
