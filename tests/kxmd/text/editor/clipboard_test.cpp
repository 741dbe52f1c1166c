#include "platform/machine/clipboard.h"

#include <regex>

#include "access/clipboard_access.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/text.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/strings/utf16_bytes.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/contents.h"
#include "tests/support/module.h"
#include "tests/support/random_numbers.h"
#include "text/editor/command_numbers.h"
#include "win/clipboard_formats.h"
#include "win/rich_edit.h"

namespace {

// What comes from other programs, as files or on the clipboard, and what goes there.
class TextFromOutside : public InplaceTest {
 protected:
  static std::vector<BYTE> bytesOf(std::string_view text) { return {text.begin(), text.end()}; }

  void put(UINT format, std::string_view bytes, HWND owner = nullptr) {
    const ClipboardAccess clipboard(owner ? owner : foreignWindow);
    EmptyClipboard();
    clipboard.write(format, bytesOf(bytes));
  }
  void putPlain(std::wstring_view text) { put(CF_UNICODETEXT, text::toUtf16Bytes(text)); }
  // Other programs put plain text beside it.
  void putRich(const std::string& source, HWND owner = nullptr) {
    put(RegisterClipboardFormatW(CF_RTF), source + std::string("\0garbage", 8), owner);
    ClipboardAccess(owner ? owner : foreignWindow).write(CF_TEXT, bytesOf(std::string("plain\0", 6)));
  }

  std::wstring after(const wchar_t* before, const std::vector<EditStep>& steps) {
    const KxDbObjectId id = addMText(before);
    edit(id, steps);
    return contentsOf(id);
  }

  static std::wstring withoutIndents(const std::wstring& contents) {
    return std::regex_replace(contents, std::wregex(L"\\\\p[^;]*;"), L"");
  }

  std::wstring imported(const wchar_t* choice, std::string_view contents,
                        const wchar_t* before = L"!key end") {
    host.machine.files.replace(std::wstring(L"C:\\") + (choice + std::wstring_view(L"!set 1152 ").size()),
                               contents);
    return after(L"x", {before, command(TextCommand::ImportText), choice, L"!click ok"});
  }

  const HWND foreignWindow = host.machine.windows.create({.process = kThisProcess + 1});
};

TEST_F(TextFromOutside, PlainTextReadsAsItDid) {
  const struct {
    const wchar_t* text;
    const wchar_t* contents;
  } cases[] = {
      {L"C:\\Plan {a}", L"xC:\\\\Plan \\{a\\}y"},
      {L"one\r\ntwo\nthree\rfour", L"xone\\Ptwo\\Pthree\\Pfoury"},
      {L"50% of %%d", L"x50% of %%dy"},
      {L"a\tb\u0001", L"xa\tby"},
      {L"%<\\Nothing 1>%", L"x%<\\\\Nothing 1>%y"},
  };
  for (const auto& c : cases) {
    putPlain(c.text);
    EXPECT_EQ(after(L"xy", {L"!key right", L"!key ctrl+v"}), c.contents);
  }
}

TEST_F(TextFromOutside, RichTextComesBackAsItLeft) {
  const wchar_t* contents = L"{\\fArial|b0|i0|c0|p0;a\\fArial|b1|i1|c0|p0;b\\LC}\\P{\\K\\H2x;\\C1;D}e\\~%%d";
  after(contents, {L"!key ctrl+a", L"!key ctrl+c"});
  EXPECT_EQ(after(L"", {L"!key ctrl+v"}), contents);
  {
    const ClipboardAccess clipboard(nullptr);
    host.machine.clipboard.contents.erase(RegisterClipboardFormatW(L"Kestrix TextEditor 2027"));
  }
  EXPECT_EQ(after(L"", {L"!key ctrl+v"}),
            L"{\\fArial|b0|i0|c0|p0;a\\fArial|b1|i1|c0|p0;b\\LC}\\P{\\K\\H2x;\\C1;\\c255;D}e\u3000\u00B0");
}

TEST_F(TextFromOutside, RichTextFromOtherProgramsEndsItsParagraphs) {
  putRich("{\\rtf1{\\fonttbl{\\f0 Arial;}}{\\f0\\b a}\\par b\\par }");
  EXPECT_EQ(after(L"xy", {L"!key right", L"!key ctrl+v"}), L"x{\\fArial|b1|i0|c0|p0;a}\\Pb\\Py");
}

TEST_F(TextFromOutside, RaisedAndLoweredCharactersStayApart) {
  const struct {
    const char* text;
    const wchar_t *contents, *line;
  } cases[] = {
      {"10\\super 3\\nosupersub  m", L"10{\\H0.7x;\\S3^;} m", L"10^3 m"},
      {"H{\\sub 2}O, 101{\\sub 2}", L"H{\\H0.7x;\\S^2;}O, 101{\\H0.7x;\\S^2;}", L"H2O, 101_2"},
      {"1{\\super st}\\super\\line 1/2;%}", L"1{\\H0.7x;\\Sst^;}\\P{\\H0.7x;\\S1\\/2\\;%^;}", L"1st 1/2;%"},
      {"5{\\super\\line}6{\\super  7}", L"5\\P6 {\\H0.7x;\\S7^;}", L"5 6 7"},
      {"x{\\super a b }c{\\super  }d", L"x{\\H0.7x;\\Sa^;} {\\H0.7x;\\Sb^;} c d", L"xa b c d"},
  };
  for (const auto& c : cases) {
    putRich(std::string("{\\rtf1 ") + c.text + "}");
    EXPECT_EQ(after(L"", {L"!key ctrl+v"}), c.contents);
    EXPECT_EQ(after(L"", {L"!key ctrl+v", L"!key ctrl+z", L"!key ctrl+y"}), c.contents);
    const KxDbObjectPointer<KxDbText> line(new KxDbText);
    line->setTextStyle(drawing.database->textstyle());
    line->setHeight(10);
    during({L"!key ctrl+v", L"!key end"}, [&] { return editor.editText(line.get(), nullptr, false, 0); });
    EXPECT_EQ(line->textString(), c.line);
  }
  EXPECT_EQ(imported(L"!set 1152 a.rtf", "{\\rtf1 10\\super 3\\nosupersub}"), L"x10{\\H0.7x;\\S3^;}");
}

TEST_F(TextFromOutside, FieldsOfOthersNameNoObjects) {
  host.fieldEvaluators.byName[L"Say"] = [](std::wstring_view request, const KxDbField& field) {
    return std::wstring(request) + (field.getData(L"ObjectPropertyId") ? L" of an object" : L"");
  };
  const KxDbObjectId object = addMText(L"named");
  const std::wstring code = text::format(L"%%<\\Say %%<\\_ObjId %llu>%%>%%", object.number());
  putPlain(code);
  EXPECT_EQ(after(L"", {L"!key ctrl+v"}), L"%<\\\\_ObjId >%");
}

TEST_F(TextFromOutside, NothingIsLostWhereTheClipboardIsShut) {
  const EditStep shut = [](InplaceSession&) { EXPECT_TRUE(OpenClipboard(nullptr)); };
  const EditStep open = [](InplaceSession&) { CloseClipboard(); };
  EXPECT_EQ(after(L"text", {L"!key ctrl+a", shut, L"!key ctrl+x", L"!key ctrl+v", open}), L"text");
  put(CF_TEXT + 100, "x");
  EXPECT_EQ(after(L"text", {L"!key ctrl+a", L"!key ctrl+v",
                            [](InplaceSession& s) { EXPECT_FALSE(s.undoStack->canUndo()); }}),
            L"text");
}

TEST_F(TextFromOutside, LinesBecomeItemsOnlyWhereTheyAreClausesOfAList) {
  const struct {
    const wchar_t *before, *text, *contents;
  } cases[] = {
      {L"", L"Steel as agreed,\ne.g. S355", L"Steel as agreed,\\Pe.g. S355\\Pq"},
      {L"", L"24.12. Delivery", L"24.12. Delivery\\Pq"},
      {L"", L"\u2265 5 mm", L"\u2265 5 mm\\Pq"},
      {L"Steel:", L"\n1.2. Grade\n1.3. Bolts", L"Steel:\\P1.2. Grade\\P1.3. Bolts\\Pq"},
      {L"1.\ta\\P2.\t", L"4. Welds\n5. Tests", L"1.\ta\\P2.\tWelds\\P3.\tTests\\P4.\tq"},
      {L"1.\ta\\P2.\t", L"2026. Later", L"1.\ta\\P2.\t2026. Later\\P3.\tq"},
  };
  for (const auto& c : cases) {
    putPlain(c.text);
    const std::vector<EditStep> steps{L"!key ctrl+end", L"!key ctrl+v", L"!key enter", L"!type q"};
    EXPECT_EQ(withoutIndents(after(c.before, steps)), c.contents);
  }
}

TEST_F(TextFromOutside, PastingReplacesTheSelectionAndGoesOnWithItsList) {
  putPlain(L"c\nd");
  EXPECT_EQ(after(L"abe", {L"!key right", L"!key shift+right", L"!key ctrl+v", L"!type !"}), L"ac\\Pd!e");
  EXPECT_EQ(after(L"\\pi-3,l3,t3;1.\tab\\P\\pi0,l0,tz;z", {L"!key right", L"!key ctrl+v"}),
            L"\\pxi-3,l3,t3;1.\tac\\P2.\tdb\\P\\pi0,l0,tz;z");
  putPlain(L"1. one\n2. two");
  EXPECT_EQ(after(L"", {L"!key ctrl+v"}), L"1.\tone\\P2.\ttwo");
  editor.options.numberingDisabled = true;
  EXPECT_EQ(after(L"", {L"!key ctrl+v"}), L"1. one\\P2. two");
}

TEST_F(TextFromOutside, OnlyTheListOfTheCaretGoesOnInAPlainText) {
  putPlain(L"Work\n1. Mix\n2. Pour\nTools\nA bucket");
  EXPECT_EQ(after(L"", {L"!key ctrl+v"}), L"Work\\P1.\tMix\\P2.\tPour\\PTools\\PA bucket");
  EXPECT_EQ(imported(L"!set 1152 a.txt", "\n- a\nb\n- c\nd\n"), L"x\\P-\ta\\Pb\\P-\tc\\Pd");
  const wchar_t* list = L"\\pxi-3,l3,t3;1.\ta";
  putPlain(L"b\nc\n1. d\ne");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"!key ctrl+v"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P\\pi0,l0,tz;c\\P\\pi-3,l3,t3;3.\td\\P\\pi0,l0,tz;e");
  putPlain(L"2. b\n3. c\nd");
  EXPECT_EQ(after(list, {L"!key ctrl+end", L"!key enter", L"!key ctrl+v"}),
            L"\\pxi-3,l3,t3;1.\ta\\P2.\tb\\P3.\tc\\P\\pi0,l0,tz;d");
}

TEST_F(TextFromOutside, ClausesTakeTheNumbersOfTheListThatTheyComeInto) {
  const std::wstring item = L"\\pxi-3,l3,t3;", list = item + L"1.\ta\\P2.\tb", plain = L"\\P\\pi0,l0,tz;Note";
  putPlain(L"1. Mix\n2. Pour\nNote");
  EXPECT_EQ(after(list.c_str(), {L"!key ctrl+end", L"!key enter", L"!key ctrl+v"}),
            list + L"\\P3.\tMix\\P4.\tPour" + plain);
  EXPECT_EQ(after(list.c_str(),
                  {L"!key ctrl+end", L"!key shift+home", L"!key ctrl+x", L"!key ctrl+home", L"!key ctrl+v"}),
            item + L"1.\tb\\P2.\ta\\P3.\t");
  EXPECT_EQ(after(list.c_str(), {L"!key ctrl+end", L"!key shift+home", L"!key ctrl+c", L"!key ctrl+home",
                                 L"!key end", L"!key ctrl+v", L"x"}),
            item + L"1.\tab\\P2.\tx\\P3.\tb");
}

// From right to left, as from left to right.
TEST_F(TextFromOutside, TheSelectionGoesWhereverItBegan) {
  putPlain(L"iron");
  EXPECT_EQ(after(L"steel wood", {L"!key end", L"!key ctrl+shift+left", L"!key ctrl+v"}), L"steel iron");
}

// Also where the first word doesn't fit beside the number.
TEST_F(TextFromOutside, ANarrowListStaysAsItWas) {
  for (const double width : {1.0, 24.0}) {
    const KxDbObjectId id = addMText(L"\\pxi-3,l3,t3;1.\tReinforcement");
    KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(width);
    const std::wstring before = contentsOf(id);
    for (int i = 0; i < 2; ++i) edit(id, {L"!key ctrl+end", L"x", L"!key backspace"});
    EXPECT_EQ(contentsOf(id), before);
  }
}

TEST_F(TextFromOutside, NotesOfOtherProgramsKeepTheirWordsAndLooks) {
  const struct {
    const char* name;
    const wchar_t *bold, *italic;
  } cases[] = {{"exchange/notes-libreoffice.rtf", L"\\fTimes New Roman|b1|i0|c0|p2;check on site\\",
                L"\\fTimes New Roman|b0|i1|c0|p2;welding\\"},
               {"exchange/notes-pandoc.rtf", L"\\fHelvetica|b1|i0|c0|p0;check on site\\",
                L"\\fHelvetica|b0|i1|c0|p0;welding\\"}};
  for (const auto& [name, bold, italic] : cases) {
    putRich(keptFile(name));
    const KxDbObjectId id = addMText(L"");
    edit(id, {L"!key ctrl+v"});
    KxString plain;
    KxDbObjectPointer<KxDbMText>(id)->text(plain);
    std::wstring read(plain.view());
    std::erase(read, L'\r');
    EXPECT_EQ(
        read,
        L"Notes for the workshop\nAll sizes in mm, check on site before welding.\n"
        L"Gr\u00F6\u00DFe \u00D8 20, \u0434\u0435\u0442\u0430\u043B\u044C 7, \u90E8\u54C1 3 \u2013 price "
        L"\u20AC5\nBraces {a} and a backslash \\b stay.")
        << name;
    const std::wstring contents = contentsOf(id);
    EXPECT_NE(contents.find(bold), contents.npos) << contents;
    EXPECT_NE(contents.find(italic), contents.npos) << contents;
  }
}

TEST_F(TextFromOutside, CopiedListsKeepTheirNumbers) {
  const std::wstring copied = L"T\\P1.\ta\\P2.\tb\\Px\\P1)\tc\\P2)\td\\P3)\te\\Py\\P3.\tf\\P1.\tg\\Pz";
  EXPECT_EQ(after(copied.c_str(), {L"!key ctrl+a", L"!key ctrl+c", L"!key ctrl+v"}), copied);
  EXPECT_EQ(after(L"", {L"!key ctrl+v", L"!key ctrl+z", L"!key ctrl+y"}), copied);
  EXPECT_EQ(after(L"1.\tq\\Pr", {L"!key ctrl+end", L"!key ctrl+v"}), L"1.\tq\\Pr" + copied);
}

TEST_F(TextFromOutside, ASectionBeginsAnewBehindOthers) {
  const std::wstring sections = L"Steel\\P1.\ta\\P2.\tb\\PWood\\P1.\tc\\P2.\td";
  const auto copied = [&](std::vector<EditStep> steps) {
    for (const wchar_t* step :
         {L"!key shift+end", L"!key ctrl+c", L"!key ctrl+end", L"!key enter", L"!key enter", L"!key ctrl+v"})
      steps.emplace_back(step);
    return after(sections.c_str(), steps);
  };
  EXPECT_EQ(copied({L"!key shift+down", L"!key shift+down"}), sections + L"\\P\\PSteel\\P1.\ta\\P2.\tb");
  EXPECT_EQ(copied({L"!key down", L"!key shift+down"}), sections + L"\\P\\P3.\ta\\P4.\tb")
      << "without its heading it goes on";
}

// Cut from where it stood, and put in before the last one.
TEST_F(TextFromOutside, ClausesThatMoveWithASubClauseTakeNewNumbers) {
  const struct {
    const wchar_t *before, *after;
  } cases[] = {
      {L"1.\tA\\P-\tx\\P2.\tB\\P3.\tC\\P4.\tD", L"1.\tA\\P2.\tC\\P-\tx\\P3.\tB\\P4.\tD"},
      {L"(1)\tA\\P-\tx\\P(2)\tB\\P(3)\tC\\P(4)\tD", L"(1)\tA\\P(2)\tC\\P-\tx\\P(3)\tB\\P(4)\tD"},
      {L"1.\tA\\P-\tx\\P2.\tB\\P3.\tC\\PNote\\P4.\tD", L"1.\tA\\P2.\tC\\PNote\\P-\tx\\P3.\tB\\P4.\tD"},
      {L"a)\tA\\P-\tx\\Pb)\tB\\Pc)\tC\\Pd)\tD", L"a)\tA\\Pb)\tC\\P-\tx\\Pc)\tB\\Pd)\tD"},
      {L"1.\tA\\P-\tx\\P1)\tB\\P2.\tC\\P3.\tD", L"1.\tA\\P2.\tC\\P-\tx\\P1)\tB\\P3.\tD"},
  };
  for (const auto& [before, moved] : cases) {
    const std::vector<EditStep> move{L"!key down",       L"!key home",       L"!key shift+down",
                                     L"!key shift+down", L"!key shift+home", L"!key ctrl+x",
                                     L"!key ctrl+end",   L"!key home",       L"!key ctrl+v"};
    EXPECT_EQ(after(before, move), moved);
    std::vector<EditStep> undone = move;
    undone.insert(undone.end(), {L"!key ctrl+z", L"!key ctrl+z"});
    EXPECT_EQ(after(before, undone), before);
  }
}

TEST_F(TextFromOutside, ClausesThatArePutBackAtOnceHaveTheirNumbers) {
  const std::wstring clauses = L"1.\tA\\P1.1 x\\P-\ty\\P\\P2.\tB\\P3.\tC";
  for (int lines = 1; lines < 6; ++lines) {
    std::vector<EditStep> steps(static_cast<std::size_t>(lines), L"!key shift+down");
    for (const wchar_t* step : {L"!key shift+home", L"!key ctrl+x", L"!key ctrl+z", L"!key ctrl+y",
                                L"!key ctrl+v", L"!key ctrl+z", L"!key ctrl+y", L"!key ctrl+end", L"q"})
      steps.emplace_back(step);
    EXPECT_EQ(withoutIndents(after(clauses.c_str(), steps)), clauses + L"q") << lines;
  }
}

// "Enter" is pressed behind the text, and in the new item the first two sub-clauses are put in.
TEST_F(TextFromOutside, SubClausesBeginAnewBelowAnotherClause) {
  const std::vector<EditStep> copy{L"!key down",   L"!key home",     L"!key shift+down", L"!key shift+end",
                                   L"!key ctrl+c", L"!key ctrl+end", L"!key enter",      L"!key ctrl+v"};
  const std::wstring clause = L"1.\tA\\Pa)\tx\\Pb)\ty\\P2.\tB";
  EXPECT_EQ(after(clause.c_str(), copy), clause + L"\\Pa)\tx\\Pb)\ty");
  const std::wstring open = L"1.\tA\\Pa)\tx\\Pb)\ty\\P-\tz";
  EXPECT_EQ(after(open.c_str(), copy), open + L"\\Pc)\tx\\Pd)\ty") << "they go on within the same one";
}

TEST_F(TextFromOutside, PastedLinesKeepTheirMarksAndLeaveThoseOfOthers) {
  const std::vector<EditStep> beforeLast{L"!key ctrl+end", L"!key home"},
      behindEnter{L"!key ctrl+end", L"!key enter"};
  const struct {
    const wchar_t* before;
    const std::vector<EditStep>& place;
    const wchar_t *text, *after;
  } cases[] = {
      {L"\u25CF\tA", behindEnter, L"\u25A0 x\n\u25A0 y", L"\u25CF\tA\\P\u25A0\tx\\P\u25A0\tyq"},
      {L"1.\tA", behindEnter, L"1) x\n2) y\n2. B", L"1.\tA\\P1)\tx\\P2)\ty\\P2.\tBq"},
      {L"1.\tA\\P1)\tx\\P2.\tB", beforeLast, L"2) y\n", L"1.\tA\\P1)\tx\\P2)\ty\\P2.\tqB"},
      {L"1.\tA\\P2.\tB", beforeLast, L"2. x\n", L"1.\tA\\P2.\tx\\P3.\tqB"},
      {L"1.\tA\\P2.\tB", beforeLast, L"2. x\n3. y\n", L"1.\tA\\P2.\tx\\P3.\ty\\P4.\tqB"},
      {L"1.\tA\\P2.\tB", beforeLast, L"1.1 ", L"1.\tA\\P2.\t1.1 qB"},
      {L"1.\tA\\P2.\tB", beforeLast, L"- x\nNote: ", L"1.\tA\\P-\tx\\P2.\tNote: qB"},
  };
  for (const auto& c : cases) {
    putPlain(c.text);
    std::vector<EditStep> steps = c.place;
    steps.insert(steps.end(), {L"!key ctrl+v", L"!key ctrl+z", L"!key ctrl+y", L"q"});
    EXPECT_EQ(withoutIndents(after(c.before, steps)), c.after);
  }
  putRich("{\\rtf1 x\\par y\\par }");
  EXPECT_EQ(withoutIndents(after(L"1.\tA\\P2.\tB", {L"!key ctrl+end", L"!key home", L"!key ctrl+v"})),
            L"1.\tA\\P2.\tx\\Py\\P3.\tB");
}

TEST_F(TextFromOutside, LinesStandAsTheyAreWrittenWhereAllAreTypedWhole) {
  host.machine.user.typist = Typist::Person;
  const wchar_t* list = L"1.\tA\\P2.\tB";
  putPlain(L"1.1 x\n- y\nz\n");
  EXPECT_EQ(withoutIndents(after(list, {L"!key ctrl+end", L"!key home", L"!key ctrl+v", L"!type q"})),
            L"1.\tA\\P1.1 x\\P-\ty\\Pz\\P2.\tqB");
  putPlain(L"1.1. x\n");
  const std::wstring pasted = after(list, {L"!key ctrl+end", L"!key home", L"!key ctrl+v"});
  EXPECT_NE(pasted.find(L"l3,t3;1.1.\tx\\P"), pasted.npos) << "further in" << pasted;
  putPlain(L"\nx\ny");
  EXPECT_EQ(withoutIndents(after(list, {L"!key end", L"!key ctrl+v", L"!type q"})),
            L"1.\tA\\Px\\Pyq\\P2.\tB");
}

TEST_F(TextFromOutside, CopiedListsAreTextWhereListsAreOff) {
  after(L"\\pi-3,l3,t3;1.\ta\\P2.\tb", {L"!key ctrl+a", L"!key ctrl+c"});
  editor.options.numberingDisabled = true;
  const std::wstring pasted =
      after(L"", {L"!key ctrl+v", L"!key ctrl+home", L"!key end", L"!key enter", L"c"});
  EXPECT_NE(pasted.find(L"1.\ta\\Pc\\P2.\tb"), pasted.npos) << pasted;
}

TEST_F(TextFromOutside, WarnsOnceOfColorsThatOthersDontShow) {
  InplaceOptions asking;
  asking.savePromptOptions();
  after(L"a", {L"!key ctrl+a", L"!key ctrl+c", L"!click 1000", L"!click close", L"!key ctrl+c"});
}

TEST_F(TextFromOutside, FilesComeInAsTheyRead) {
  const wchar_t *plain = L"!set 1152 a.txt", *rich = L"!set 1152 a.rtf";
  EXPECT_EQ(imported(plain, "C:\\Plan {1}\r\n100%\r\n"), L"xC:\\\\Plan \\{1\\}\\P100%");
  EXPECT_EQ(imported(plain, "\xFF\xFE\x57\x5B"), L"x{\\fKestrel Song|b0|i0|c0|p0;\u5B57}");
  EXPECT_EQ(imported(plain, "\xC4"), L"x\u00C4");
  EXPECT_EQ(imported(rich, "{\\rtf1 a%%d{\\ul b}\\par c}"), L"xa%%d{\\Lb}\\Pc");
  EXPECT_EQ(imported(rich, "no rich text"), L"xno rich text");
  EXPECT_EQ(imported(plain, "", L"!key ctrl+a"), L"x");
}

TEST_F(TextFromOutside, FilesOfAnyCharactersReadAsTheyDid) {
  constexpr std::string_view kPieces[] = {"\\", "{", "}", "%", "a", "P", " ", "\n", "\r\n", "\r", "U+0041"};
  editor.options.numberingDisabled = true;
  RandomNumbers numbers;
  for (int round = 0; round < 60; ++round) {
    std::string file = "x";
    std::wstring shown = L"x";
    for (int i = 0; i < 12; ++i) {
      const std::string_view piece = kPieces[(numbers() >> 8) % std::size(kPieces)];
      const bool makesCode = piece == "%" && file.ends_with('%');
      const bool joinsBreak = piece == "\n" && file.ends_with('\r');
      if (makesCode || joinsBreak) continue;
      file += piece;
      shown += piece == "\r\n" || piece == "\r" ? L"\n" : text::fromUtf8(piece);
    }
    // The code of an A.
    constexpr std::wstring_view kCode = L"\\U+0041";
    for (std::size_t at = shown.find(kCode); at != shown.npos; at = shown.find(kCode, at))
      shown.replace(at, kCode.size(), L"A");
    host.machine.files.replace(L"C:\\a.txt", file + "y");
    const KxDbObjectId id = addMText(L"");
    edit(id, {command(TextCommand::ImportText), L"!set 1152 a.txt", L"!click ok"});
    KxString plain;
    KxDbObjectPointer<KxDbMText>(id)->text(plain);
    std::wstring read(plain.view());
    std::erase(read, L'\r');
    EXPECT_EQ(read, shown + L"y") << testing::PrintToString(file);
  }
}

// Cut anywhere, or with changed bytes: it is refused or read, as a text that can be edited further.
TEST_F(TextFromOutside, DamagedDataDoesNoHarm) {
  after(L"{\\C1;\\fArial|b1|i0|c0|p0;a}\\P{\\H0.7x;\\S1/2;}\u5B57b", {L"!key ctrl+a", L"!key ctrl+c"});
  struct Sound {
    UINT format;
    std::vector<BYTE> bytes;
  };
  std::vector<Sound> all;
  for (const UINT format : {RegisterClipboardFormatW(CF_RTF), UINT{CF_UNICODETEXT}, UINT{CF_TEXT},
                            RegisterClipboardFormatW(L"Kestrix TextEditor 2027")})
    if (const auto bytes = ClipboardAccess(nullptr).read(format)) all.push_back({format, *bytes});
  ASSERT_GE(all.size(), 3u);
  RandomNumbers numbers;
  const auto random = [&](std::size_t end) { return (numbers() >> 8) % end; };
  constexpr const wchar_t* kImports[] = {L"!set 1152 a.txt", L"!set 1152 a.rtf"};
  for (int round = 0; round < 400; ++round) {
    const Sound& sound = all[random(all.size())];
    std::string damaged(sound.bytes.begin(), sound.bytes.end());
    if (random(2)) damaged.resize(random(damaged.size() + 1));
    for (std::size_t changes = random(4); changes > 0 && !damaged.empty(); --changes)
      damaged[random(damaged.size())] = "\0\xFF\xFE\x7F{}\\;9u"[random(10)];
    std::vector<EditStep> steps{L"!key ctrl+v"};
    if (round % 2) {
      host.machine.files.replace(round % 4 == 1 ? L"C:\\a.txt" : L"C:\\a.rtf", damaged);
      steps = {command(TextCommand::ImportText), kImports[round % 4 == 3], L"!click ok"};
    } else {
      put(sound.format, damaged);
    }
    steps.push_back([&](InplaceSession& session) {
      EXPECT_LE(session.model->mtext()->contents().length(), 100 + 40 * static_cast<int>(damaged.size()));
    });
    steps.push_back(L"!key ctrl+end");
    steps.push_back(L"!type end");
    const std::wstring read = after(L"x", steps);
    EXPECT_NE(read.find(L"end"), read.npos) << testing::PrintToString(damaged);
  }
}

}  // namespace
