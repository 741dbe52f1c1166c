/*
 * Checks wildcard matching against whole names. A table pairs names and patterns with the expected
 * answer, and one loop runs them through kxutWcMatchEx with true as its third argument, which lets
 * upper and lower case match.
 */
#include "kxbase/wildcards.h"

#include <gtest/gtest.h>

#include "kxbase/status.h"
#include "strings/characters.h"

namespace {

TEST(Wildcards, MatchWholeNames) {
  const struct {
    const wchar_t *name, *pattern;
    bool matches;
  } cases[] = {
      {L"Standard", L"s*", true},
      {L"Standard", L"s", false},
      {L"A1", L"@#", true},
      {L"A1", L"@@", false},
      {L"A-1", L"@.#", true},
      {L"A-1", L"b*,a?1", true},
      {L"A-1", L"~*1", false},
      {L"A-1", L"~b*", true},
      {L"b2", L"[a-c]2", true},
      {L"d2", L"[a-c]2", false},
      {L"d2", L"[~a-c]2", true},
      {L"-2", L"[a-]2", true},
      {L"a*b", L"a`*b", true},
      {L"axb", L"a`*b", false},
      {L"a(b", L"a(b", true},
      {L"a[b", L"a[b", true},
      {L"a", L"", false},
      {L"", L"*", true},
      {L"a,b", L"a`,b", true},
      {L"a^b", L"a[~^]b", false},
      {L"A 1", L"b , ~a 1", false},
      {L"Wa\u0308nde", L"w\u00C4*", true},
      {L"W\u00E4nde", L"Wa\u0308nde", true},
      {L"Wa\u0308nde", L"W?nde", true},
      {L"Ma\u00DFe", L"masse", false},
      {L"Masse", L"MA\u00DF*", false},
      {L"Ma\u00DFe", L"MA\u1E9E*", true},
      {L"\u00C4B", L"[\u00E4\u00F6]b", true},
      {L"A 1", L"b , a 1 ", true},
      {L"b", L"b , a 1", true},
  };
  // Comparing with RTNORM turns the status into a yes or no, so an error counts as false just like
  // a failed match.
  for (const auto& one : cases)
    EXPECT_EQ(kxutWcMatchEx(one.name, one.pattern, true) == RTNORM, one.matches)
        << text::toUtf8(one.name) << " " << text::toUtf8(one.pattern);
  // The first row of the table has the same pair and matches; here the capital S is no match for
  // s.
  EXPECT_NE(kxutWcMatch(L"Standard", L"s*"), RTNORM);
}

}  // namespace
