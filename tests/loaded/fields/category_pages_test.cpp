/*
 * Makes fields on the pages of the FIELD dialog and checks the placed text, the field code and
 * what the controls show. place() makes a field, edit() reopens the one in the newest text, and
 * code() and seen() read the value a control showed last. The checks therefore depend on order:
 * each edit() starts from the field that the step before it left behind.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/edit_services.h"
#include "kxdb/summary_info.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/fields/field_dialog_test.h"

namespace {

class CategoryPages : public FieldDialogTest {
 protected:
  CategoryPages() {
    // With this title, upper, first-letter and title case each give a different text. Lower case
    // looks the same as no format, and only the code tells those two apart.
    KxDbSummaryInfo properties;
    properties.title = L"the long plan";
    kxdbPutSummaryInfo(drawing.database.get(), properties);
  }
};

TEST_F(CategoryPages, WriteTextsInTheWantedCase) {
  const struct {
    const wchar_t* name;
    const wchar_t* text;
  } cases[] = {{L"(无)", L"the long plan"},
               {L"大写", L"THE LONG PLAN"},
               {L"小写", L"the long plan"},
               {L"首字母大写", L"The long plan"},
               {L"标题大小写", L"The Long Plan"}};
  for (const auto& c : cases) {
    const std::wstring step = std::wstring(L"!set 40094 ") + c.name;
    EXPECT_EQ(place(L"文档", L"标题", {step.c_str()}), c.text);
    EXPECT_EQ(seen(40092), c.text);
  }
  // This reopens the field of the last case, so the format changes from title case to lower case.
  EXPECT_EQ(edit({L"!set 40094 小写"}), L"the long plan");
  EXPECT_EQ(code(), L"%<\\AcVar Title \\f \"%tc2\">%");
}

TEST_F(CategoryPages, ShowTheWantedPartsOfAFileName) {
  type({L"qsave", L"house", L"!click ok"});
  // The cases build on each other, because the dialog keeps the parts and the case chosen last.
  // The second case switches the extension off with 40120, and the last one switches it on again
  // while upper case and the bare name stay. The backslashes are double because the contents of an
  // MTEXT escape them.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* format;
    const wchar_t* text;
  } cases[] = {
      {{}, L"%fn7", L"C:\\\\house.dwg"},
      {{L"!click 40120"}, L"%fn3", L"C:\\\\house"},
      {{L"!click 40118"}, L"%fn1", L"C:\\\\"},
      {{L"!click 40117", L"!set 40113 大写"}, L"%tc1%fn2", L"HOUSE"},
      {{L"!click 40120"}, L"%tc1%fn6", L"HOUSE.DWG"},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(place(L"文档", L"文件名", c.steps), c.text);
    EXPECT_EQ(code(), std::wstring(L"%<\\AcVar Filename \\f \"") + c.format + L"\">%");
  }
  place(L"文档", L"文件名", {L"!click 40118"});
  EXPECT_EQ(edit({L"!set 40113 小写"}), L"c:\\\\") << "the existing parts stay";
}

TEST_F(CategoryPages, AreOnlyChosenByATypedCategory) {
  host.machine.user.typist = Typist::File;
  // The category comes as a plain answer and not through "!set 40071".
  type({L"field", L"文档", L"!set 40072 文件名", L"!click 40117", L"", L"0,0"});
  EXPECT_EQ(newestText(), L"Drawing1.dwg");
}

TEST_F(CategoryPages, ShowDatesByAPictureThatTheUserTypes) {
  // The pictures hold a date without a time of day, so a sample taken a moment later still agrees
  // with the text.
  const std::wstring short_ = L"!set 40113 " + sample(L"M/d/yy");
  EXPECT_EQ(place(L"日期和时间", L"日期", {short_.c_str()}), sample(L"M/d/yy"));
  EXPECT_EQ(seen(40114), L"M/d/yy");
  EXPECT_EQ(edit({L"!set 40114 yyyy \"#\""}), sample(L"yyyy \"#\""));
  // The quotes inside the picture get a backslash in the code, and the control shows them without
  // it when the field is opened again.
  EXPECT_EQ(code(), L"%<\\AcVar Date \\f \"yyyy \\\"#\\\"\">%");
  edit({});
  EXPECT_EQ(seen(40114), L"yyyy \"#\"");
  // An empty picture removes the whole \f part.
  edit({L"!set 40114 "});
  EXPECT_EQ(code(), L"%<\\AcVar Date>%");
}

// The row for the plot date stands in two lists.
TEST_F(CategoryPages, KeepThePictureOfAPlotDate) {
  const std::wstring own = L"!set 40113 " + sample(L"d MMMM yyyy"),
                     other = L"!set 40113 " + sample(L"yyyy-MM-dd");
  place(L"打印", L"打印日期", {own.c_str()});
  // The cancelled dialog leaves another picture as the latest choice. The reopened field must
  // still show its own.
  user({L"field", other.c_str()});
  type({kCancel});
  edit({});
  EXPECT_EQ(seen(40114), L"d MMMM yyyy");
}

TEST_F(CategoryPages, WriteScalesAndFileSizes) {
  place(L"打印", L"打印比例", {L"!set 40094 1\" = #'"});
  // The factor is 1/12, from inches to feet. The scale #:1 needs no factor, and the evaluator
  // loses its version with it.
  EXPECT_EQ(code(), L"%<\\AcVar.16.2 PlotScale \\f \"1\\\" = %lu2%zs12%ct9[0.0833333333333333]'\">%");
  edit({L"!set 40094 #:1"});
  EXPECT_EQ(code(), L"%<\\AcVar PlotScale \\f \"%lu2%qf2816:1\">%");
  place(L"文档", L"文件大小", {L"!set 40094 MB"});
  EXPECT_EQ(code(), L"%<\\AcVar Filesize \\f \"%.2f%by3\">%");
}

TEST_F(CategoryPages, TakeANameThatNoSheetSetHas) {
  place(L"图纸集", L"CurrentSheetCustom", {L"!set 40096 Rev. No", L"!set 40094 大写"});
  EXPECT_EQ(code(), L"%<\\AcSm Sheet.Rev. No \\f \"%tc1\">%");
  edit({L"!set 40094 小写"});
  EXPECT_EQ(code(), L"%<\\AcSm Sheet.Rev. No \\f \"%tc2\">%");
  edit({L"!set 40072 CurrentSheetTitle"});
  EXPECT_EQ(code(), L"%<\\AcSm Sheet.Title \\f \"%tc2\">%") << "without the name";
  // OK is refused for an empty name and the dialog stays open, so the message has to be answered
  // before Cancel.
  type({L"field", L"!set 40072 CurrentSheetCustom", L"!set 40096 ", kOk, L"", kCancel});
  EXPECT_NE(shown().find(L"字段代码无效"), std::wstring::npos);
}

TEST_F(CategoryPages, ShowVariablesOfPrograms) {
  EXPECT_EQ(place(L"其他", L"LispVariable", {L"!set 40133 pi", L"!set 40156 小数", L"!set 40157 0.00"}),
            L"3.14");
  EXPECT_EQ(code(), L"%<\\AcVar.17.0 Lisp.pi \\f \"%lu2%pr2\">%");
  // The factor applies to the full value, 2 * 3.14159265, and the result is then cut to two
  // decimals.
  EXPECT_EQ(edit({L"!click 40162", L"!set 40173 2", L"!click 40182"}), L"6.28");
  EXPECT_EQ(seen(40171), L"3.14159265");
  EXPECT_EQ(edit({L"!set 40133 kxrx_cmd_transparent"}), L"1");
}

TEST_F(CategoryPages, WorkOutAnExpression) {
  const wchar_t* const refused[] = {L"!set 40201 ", L"!set 40201   ", L"!set 40201 plain text"};
  for (const wchar_t* step : refused) {
    // Without this, the message from the step before would satisfy the check.
    host.machine.transcript.clear();
    type({L"field", L"!set 40071 其他", L"!set 40072 Diesel 表达式", step, kOk, L"", kCancel});
    EXPECT_NE(shown().find(L"字段代码无效"), std::wstring::npos) << text::toUtf8(step);
  }
  // LUPREC is 4, so the sum is 5. The code keeps the blank before the expression and drops the one
  // after it.
  EXPECT_EQ(place(L"其他", L"Diesel 表达式", {L"!set 40201  $(luprec+1) "}), L"5");
  EXPECT_EQ(code(), L"%<\\AcDiesel  $(luprec+1)>%");
  EXPECT_EQ(edit({L"!set 40201 $(lunits)"}), L"2");
}

TEST_F(CategoryPages, LeadTextsToAnAddress) {
  type({L"field", L"!set 40071 已链接", L"!set 40211 no address", kOk, L"", kCancel});
  EXPECT_NE(shown().find(L"字段代码无效"), std::wstring::npos);
  EXPECT_EQ(place(L"已链接", L"超链接", {L"!click 40212", L"C:\\a b\\2\" pipe.pdf", L"Sheet #4"}),
            L"Sheet #4");
  // The address and the text share one string with # between its parts, and a quote in the address
  // is escaped. Both must come back whole, although the text has a # of its own.
  EXPECT_EQ(code(), L"%<\\AcVar \\href \"C:\\a b\\2\\\" pipe.pdf##Sheet #4#0\">%");
  edit({});
  EXPECT_EQ(seen(40211), L"Sheet #4");
  EXPECT_EQ(seen(40213), L"C:\\a b\\2\" pipe.pdf");
  EXPECT_EQ(edit({L"!set 40211 Sheet #5"}), L"Sheet #5");
  EXPECT_EQ(edit({L"!click 40212", L"!esc"}), L"Sheet #5");
  // This address contains the separator itself. The empty answer for the text keeps the one that
  // the field had.
  EXPECT_EQ(edit({L"!click 40212", L"C:\\a##b.pdf", L""}), L"Sheet #5");
  edit({});
  EXPECT_EQ(seen(40213), L"C:\\a##b.pdf");
}

}  // namespace
