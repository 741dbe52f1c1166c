/*
 * Checks, table by table, the functions that take apart format codes such as "%lu2%ct8[100]". Text
 * in brackets belongs to the token before it and can hold escaped characters, and what looks like
 * a token in there is not one. That rule runs through extracting, removing and reading tokens
 * alike.
 */
#include "fields/pages/format_tokens.h"

#include <gtest/gtest.h>

#include "tests/support/print.h"

namespace {

TEST(FormatTokens, AreTakenOutOfAFormatInTheirOwnOrder) {
  const struct {
    const wchar_t* format;
    const wchar_t* additional;
  } cases[] = {
      {L"", L""},
      {L"%lu2%pr3", L""},
      {L"%lu4%pr3%th44%zs3", L"%zs3%th44"},
      {L"%lu2%pr2%ct4%qf1 SQ. FT.", L"%ct4%qf1 SQ. FT."},
      {L"%ct4%qf1 SQ. FT.", L"%ct4%qf1 SQ. FT."},
      {L"%lu2%ct8[100]%ps[,%]%pr1", L"%ps[,%]%ct8[100]"},
      {L"%lu2%ps[%ct8\\],%th44]%th46", L"%ps[%ct8\\],%th44]%th46"},
      {L"%ps[open%zs3", L"%ps[open%zs3"},
  };
  // %lu and %pr are left out, and the rest comes in a fixed order whatever the input had:
  // "%th44%zs3" becomes "%zs3%th44". An argument that is never closed takes everything up to the
  // end with it.
  for (const auto& c : cases) EXPECT_EQ(extractAdditionalFormat(c.format), c.additional) << c.format;
}

TEST(FormatTokens, GoWithTheirArgument) {
  const struct {
    const wchar_t* token;
    const wchar_t* format;
    const wchar_t* rest;
  } cases[] = {
      {L"%ps", L"%lu2%ps[a\\],%]%pr3", L"%lu2%pr3"},
      {L"%ps", L"%lu2%ps[,m]", L"%lu2"},
      {L"%ct8", L"%ps[%ct8,]%ct8[2]%zs1", L"%ps[%ct8,]%zs1"},
      {L"%ct8", L"%ct4", nullptr},
  };
  for (const auto& c : cases) {
    KxString format = c.format;
    // A null rest stands for a token that isn't there: the result is false and the format stays as
    // it was.
    EXPECT_EQ(removeFormatToken(c.token, format), c.rest != nullptr) << c.format;
    EXPECT_EQ(format, c.rest ? c.rest : c.format);
  }
}

TEST(FormatTokens, LeaveAValueThatIsAnother) {
  for (const auto& [before, after] : std::initializer_list<std::pair<const wchar_t*, const wchar_t*>>{
           {L"%ct4%qf1 SQ. FT.", L""}, {L"%ps[,%]%ds44%ct8[100]%th46", L"%ds44%th46"}, {L"%zs8", L"%zs8"}}) {
    KxString additional = before;
    // Takes the affixes along with the factor, as they belong to the converted value, but leaves
    // separators, %th and %zs alone.
    removeConversion(additional);
    EXPECT_EQ(additional, after);
  }
}

TEST(FormatTokens, NameAFactor) {
  const struct {
    const wchar_t* format;
    double factor;
  } cases[] = {{L"%lu2", 1},
               {L"%ct2", 12},
               {L"%ct3", 1.0 / 12},
               {L"%ct4", 1.0 / 144},
               {L"%ct7", 1},
               {L"%ct8", 1},
               {L"%ct8[0.5]", 0.5},
               {L"%ct9[-2e-3]%zs8", -0.002},
               {L"%ct8[0.5", 1},
               {L"%ct81[2]", 1},
               {L"%ct8[x]", 1},
               {L"%ps[%ct2,]%ct3", 1.0 / 12},
               {L"%ct99999999999999999999", 1}};
  // Whatever can't be read as a factor counts as 1, so the value stays unchanged: an open bracket,
  // a text that is no number, or a code number too large.
  for (const auto& c : cases) EXPECT_DOUBLE_EQ(conversionFactorOf(c.format), c.factor) << c.format;
}

TEST(FormatTokens, KeepAnyTextAroundTheValue) {
  for (const wchar_t* text : {L"", L"m", L",\"", L"\\", L"\\\\,", L"[a]'%lu2", L"\\]"}) {
    // The suffix gets a dot more than the prefix, so that mixing them up would show.
    const KxString token = affixesToken({text, KxString(text) + L"."});
    const ValueAffixes read = affixesOf(KxString(L"%lu2") + token.view() + L"%pr1");
    EXPECT_EQ(read.prefix, text);
    EXPECT_EQ(read.suffix, KxString(text) + L".");
  }
  // The comma at 2 is escaped. The backslashes at 4 and 5 are a pair, so the comma at 6 is free.
  EXPECT_EQ(findUnescaped(L"a\\,b\\\\,c", L','), 6);
  EXPECT_EQ(findUnescaped(L"\\,", L','), -1);
}

}  // namespace
