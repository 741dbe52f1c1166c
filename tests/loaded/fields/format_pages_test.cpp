/*
 * Checks how the FIELD dialog formats system variables: the tokens it writes into the code, the
 * text they produce and what the controls show when a field is reopened. variable() places a field
 * for a named variable, and edit() then changes that same field, so the cases of a table may build
 * on each other. Several tests cancel a dialog in between, to tell what a field holds from what
 * the dialog remembers.
 */
#include "host/kxbase/rx.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/variables.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/fields/field_dialog_test.h"

namespace {

class FormatPages : public FieldDialogTest {
 protected:
  // Unlike place(), this chooses the variable before the steps run, because the formats on offer
  // depend on its type.
  std::wstring variable(const wchar_t* name, std::initializer_list<const wchar_t*> steps = {}) {
    const std::wstring chosen = std::wstring(L"!set 40133 ") + name;
    user({L"field", L"!set 40071 其他", L"!set 40072 系统变量", chosen.c_str()});
    user(steps);
    type({kOk, L"0,0"});
    return newestText();
  }
};

TEST_F(FormatPages, WriteAVariableAsItIsWanted) {
  host.variables.set(L"TEXTSIZE", 1234.5);
  // In feet and inches 1234.5 is 102 * 12 + 10.5, thus 102'-10 1/2". In the code of a point, %ls
  // carries the character number of the separator, 59 for a semicolon.
  const struct {
    const wchar_t* name;
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* code;
    const wchar_t* text;
  } cases[] = {
      {L"textsize", {L"!set 40156 小数", L"!set 40157 0.00"}, L"textsize \\f \"%lu2%pr2\"", L"1234.50"},
      {L"textsize", {L"!set 40156 当前单位"}, L"textsize \\f \"%lu6\"", L"1234.5000"},
      {L"textsize",
       {L"!set 40156 建筑", L"!set 40157 0'-0 1/2\""},
       L"textsize \\f \"%lu4%pr1\"",
       L"102'-10 1/2\""},
      {L"angbase",
       {L"!set 40156 度/分/秒", L"!set 40157 0d00'00\""},
       L"angbase \\f \"%au1%pr3\"",
       L"0d00'00\""},
      {L"angbase", {L"!set 40156 (无)"}, L"angbase", L"0.0000"},
      {L"lastpoint",
       {L"!set 40156 小数", L"!set 40157 0.0", L"!set 40158 “;”(分号)", L"!click 40161"},
       L"lastpoint \\f \"%lu2%pt3%ls59%pr1\"",
       L"0.0;0.0"},
      {L"luprec", {}, L"luprec", L"4"},
      {L"fontalt", {L"!set 40156 大写"}, L"fontalt \\f \"%tc1\"", L"SIMPLEX.SHX"},
      {L"dimaso", {L"!set 40156 大写"}, L"dimaso \\f \"%tc1%bl3\"", L"ON"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(variable(c.name, c.steps), c.text) << text::toUtf8(c.code);
    EXPECT_EQ(code(), std::wstring(L"%<\\AcVar ") + c.code + L">%");
  }
}

TEST_F(FormatPages, KeepAPointsLastComponent) {
  // The three clicks would switch off every component, but the last one stays and the text is a
  // single number.
  EXPECT_EQ(variable(L"lastpoint", {L"!set 40156 小数", L"!set 40157 0", L"!click 40159", L"!click 40160",
                                    L"!click 40161"}),
            L"0");
}

TEST_F(FormatPages, TakeMoreFromAWindowOfTheirOwn) {
  host.variables.set(L"TEXTSIZE", 1234.5);
  // All cases edit one field, so each starts with the tokens of the one before. The comma in the
  // second case moves from the thousands to the decimals, and the thousands change to a point.
  // Brackets and commas in a prefix or suffix are escaped in the code. The factor -0.3048006 makes
  // 1234.5 into -376.276, shown as -376.3.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* tokens;
    const wchar_t* text;
  } cases[] = {
      {{L"!set 40173 2", L"!set 40177 “,” (逗点)"}, L"%ct8[2]%th44", L"2,469.0"},
      {{L"!set 40173 1", L"!set 40176 “,” (逗点)"}, L"%ds44%th46", L"1.234,5"},  // never both the same
      {{L"!set 40177 (无)", L"!set 40174 [a]", L"!set 40175 , %"},
       L"%ps[\\[a\\],\\, %]%ds44",
       L"[a]1234,5, %"},
      {{L"!set 40174 A = ", L"!set 40175  ha"}, L"%ps[A = , ha]%ds44", L"A = 1234,5 ha"},
      {{L"!set 40174", L"!set 40175", L"!set 40176 “.” (句点)", L"!click 40181"}, L"%zs8", L"1234.5"},
      {{L"!click 40181", L"!set 40173 -0.3048006096012192"}, L"%ct8[-3.0480060960121919e-01]", L"-376.3"},
      {{}, L"%ct8[-3.0480060960121919e-01]", L"-376.3"},
      {{L"!set 40173 0", L"!click 40182", L"", L"!set 40173 1"}, L"", L"1234.5"},
  };
  variable(L"textsize", {L"!set 40156 小数", L"!set 40157 0.0"});
  for (const auto& c : cases) {
    std::vector<const wchar_t*> steps(c.steps);
    // Each case runs in the window for additional formats, which 40162 opens and 40182 confirms.
    // For the case without steps this shows that opening and confirming alone change nothing.
    steps.insert(steps.begin(), L"!click 40162");
    steps.push_back(L"!click 40182");
    EXPECT_EQ(edit(steps), c.text);
    // The tokens from this window need the evaluator with a version. Once they are gone, the plain
    // one returns.
    const std::wstring evaluator = *c.tokens ? L"%<\\AcVar.16.2 " : L"%<\\AcVar ";
    EXPECT_EQ(code(), evaluator + L"textsize \\f \"%lu2%pr1" + c.tokens + L"\">%");
  }
  // The message belongs to the factor 0 of the last case, which is refused before 1 is entered.
  EXPECT_NE(shown().find(L"Transform coefficient is invalid."), std::wstring::npos);
}

TEST_F(FormatPages, LeaveAFactorWithTheVariableThatItWasChosenFor) {
  host.variables.set(L"TEXTSIZE", 7.0);
  variable(L"textsize", {L"!set 40156 小数", L"!set 40157 0", L"!click 40162", L"!set 40173 100",
                         L"!set 40175 %", L"!click 40181", L"!click 40182"});
  EXPECT_EQ(newestText(), L"700%");
  // The factor 100 and the suffix go with the old variable, otherwise this would read 100%. The
  // precision and the suppressed zeros stay.
  EXPECT_EQ(edit({L"!set 40133 tspacefac"}), L"1");
  EXPECT_EQ(code(), L"%<\\AcVar.16.2 tspacefac \\f \"%lu2%pr0%zs8\">%");
}

TEST_F(FormatPages, OpenWithWhatTheFieldHas) {
  const struct {
    const wchar_t* name;
    std::initializer_list<const wchar_t*> made;
    std::initializer_list<const wchar_t*> other;  // chosen for the next time
    int control;
    const wchar_t* shown;
  } cases[] = {
      {L"textsize", {L"!set 40156 科学", L"!set 40157 0.0E+01"}, {L"!set 40156 小数"}, 40157, L"0.0E+01"},
      {L"angbase",
       {L"!set 40156 勘测单位", L"!set 40157 N 0d00'00.0\" E"},
       {L"!set 40156 弧度"},
       40157,
       L"N 0d00'00.0\" E"},
      {L"lastpoint", {L"!set 40158 “/”(斜线)"}, {L"!set 40158 “,”(逗点)"}, 40158, L"“/”(斜线)"},
  };
  for (const auto& c : cases) {
    variable(c.name, c.made);
    const std::wstring made = code();
    const std::wstring text = newestText();
    const std::wstring chosen = std::wstring(L"!set 40133 ") + c.name;
    user({L"field", chosen.c_str()});
    // The cancelled dialog makes another format the latest choice, which must not leak into the
    // field when it is reopened.
    user(c.other);
    type({kCancel});
    EXPECT_EQ(edit({}), text);
    EXPECT_EQ(code(), made);
    // seen() strips quotes only when they enclose the whole line. Here more follows the closing
    // one, so the opening quote is still there and just the start is compared.
    EXPECT_EQ(seen(c.control).substr(0, std::wcslen(c.shown) + 1), std::wstring(L"\"") + c.shown);
  }
}

TEST_F(FormatPages, ShowADateByItsWholePicture) {
  // The list is searched by the date of today in each format, so the entries have to be worked out
  // when the test runs.
  const std::wstring chosen = L"!set 40094 " + sample(L"M/d/yy"),
                     other = L"!set 40094 " + sample(L"yyyy-MM-dd");
  EXPECT_EQ(variable(L"date", {chosen.c_str()}), sample(L"M/d/yy"));
  EXPECT_EQ(seen(40092), L"M/d/yy");
  user({L"field", L"!set 40133 date", other.c_str()});
  type({kCancel});
  edit({});
  EXPECT_EQ(code(), L"%<\\AcVar date \\f \"M/d/yy\">%");
  EXPECT_EQ(seen(40092), L"M/d/yy");
}

TEST_F(FormatPages, ListNothingWhereTheNamesAreMissing) {
  // The dictionary is once missing and once an object of another class. Both must give an empty
  // list and a refused OK, not a crash.
  for (KxRxObject* other : {static_cast<KxRxObject*>(nullptr), static_cast<KxRxObject*>(&host.editor)}) {
    host.rx.registry.atPut(L"KXDB_SYSVARDICT", other);
    host.machine.transcript.clear();
    type({L"field", L"!set 40071 其他", L"!set 40072 系统变量", kOk, L"", kCancel});
    EXPECT_EQ(seen(40133), L"0 entries");
    EXPECT_NE(shown().find(L"字段代码无效"), std::wstring::npos);
  }
}

TEST_F(FormatPages, BelongToTheWholeDialogForEscAndEnter) {
  const std::initializer_list<const wchar_t*> chosen = {L"field", L"!set 40071 其他", L"!set 40072 系统变量",
                                                        L"!set 40133 textsize", L"!focus 40156"};
  // The focus is on a control inside the page, yet Esc must close the whole dialog without placing
  // anything, and Enter must work as OK.
  user(chosen);
  type({L"!esc"});
  EXPECT_EQ(entityCount(), 0);
  user(chosen);
  type({L"!key enter", L"0,0"});
  EXPECT_EQ(newestText(), L"2.5000");
}

}  // namespace
