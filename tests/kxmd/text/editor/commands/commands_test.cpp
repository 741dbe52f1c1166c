#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/journal.h"
#include "kxdb/field.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"
#include "text/editor/input/mouse_targets.h"
#include "text/view/icon_mark.h"
#include "text/view/inplace_transient.h"

namespace {

using namespace TextCommand;

// The commands of an edit as the user has them: each from its key, or from the menu at its place.
class CommandsInPlace : public InplaceTest {
 protected:
  // With the whole text selected.
  std::wstring afterItem(const std::wstring& contents, unsigned id) {
    const std::wstring click = L"!click " + std::to_wstring(id);
    const KxDbObjectId text = addMText(contents);
    KxDbObjectPointer<KxDbMText>(text, KxDb::kForWrite)->setWidth(300);
    edit(text, {L"!key ctrl+a", L"!rpress 5 5", click.c_str()});
    return contentsOf(text);
  }

  // Uses the mouse on something that the edit shows.
  EditStep pressOn(const wchar_t* verb, std::function<bool(InplaceSession&, const KxGePoint3d&)> isIt) {
    return [this, verb, isIt](InplaceSession& session) {
      RECT view;
      GetClientRect(session.drawingView, &view);
      constexpr int kStep = 3;
      for (int y = 0; y < view.bottom; y += kStep)
        for (int x = 0; x < view.right; x += kStep) {
          if (!isIt(session, session.display.screenToText(x, y))) continue;
          host.machine.input.take(Step::parse(text::format(L"%s %d %d", verb, x, y)));
          return host.machine.pump.run();
        }
      ADD_FAILURE() << "it isn't there";
    };
  }
  template <typename Mark>
  EditStep pressMark(InplaceSlot slot) {
    return pressOn(L"!press", [slot](InplaceSession& session, const KxGePoint3d& at) {
      return session.transient->find<Mark>(slot)->hitTest(at.x, at.y);
    });
  }
};

TEST_F(CommandsInPlace, InsertSigns) {
  const wchar_t* signs[] = {L"%%D", L"%%P", L"%%C"};
  for (unsigned i = 0; i < 3; ++i) EXPECT_EQ(afterItem(L"ab", InsertDegree + i), signs[i]);
  const std::wstring symbols =
      L"\u2248\u2220\uE100\u2104\u0394\u0278\uE101\u2261\uE200\uE102\u2260\u2126\u03A9\u214A\u2082\u00B2"
      L"\u00B3";
  for (unsigned i = 0; i < symbols.size(); ++i)
    EXPECT_EQ(afterItem(L"ab", InsertAlmostEqual + i),
              L"{\\fISOCPEUR|b0|i0|c0|p34;" + symbols.substr(i, 1) + L"}");
  EXPECT_EQ(afterItem(L"ab", InsertHardSpace), L"\\~");
}

TEST_F(CommandsInPlace, FormatWhatIsSelected) {
  const struct {
    unsigned id;
    const wchar_t* before;
    const wchar_t* after;
  } rows[] = {
      {UpperCase, L"aB\\Pc", L"AB\\PC"},
      {LowerCase, L"aB\\PC", L"ab\\Pc"},
      {RemoveCharacterFormat, L"\\pxqc;{\\La}", L"\\pxqc;a"},
      {RemoveParagraphFormat, L"\\pxqc;{\\La}", L"{\\La}"},
      {RemoveAllFormat, L"\\pxqc;{\\La}", L"a"},
      {AlignLeft, L"a\\Pb", L"\\pxql;a\\Pb"},
      {AlignCentre, L"a\\Pb", L"\\pxqc;a\\Pb"},
      {AlignRight, L"a\\Pb", L"\\pxqr;a\\Pb"},
      {AlignJustified, L"a\\Pb", L"\\pxqj;a\\Pb"},
      {AlignDistributed, L"a\\Pb", L"\\pxqd;a\\Pb"},
      {CombineParagraphs, L"a\\Pb", L"a b"},
      {NoList, L"\\pxi-3,l3,t3;1.\ta", L"a"},
      {ListLowerLetters, L"a\\Pb", L"\\pxi-3,l3,t3;a.\ta\\Pb.\tb"},
      {ListUpperLetters, L"a\\Pb", L"\\pxi-3,l3,t3;A.\ta\\PB.\tb"},
      {ListNumbers, L"a\\Pb", L"\\pxi-3,l3,t3;1.\ta\\P2.\tb"},
      {ListBullets, L"a", L"\\pxi-3,l3,t3;{\\fSymbol|b0|i0|c2|p18;\u00B7\t}a"},
      {RestartList, L"\\pxi-3,l3,t3;3.\ta\\P4.\tb", L"\\pxi-3,l3,t3;1.\ta\\P2.\tb"},
      {ToggleStack, L"1/2", L"\\A1;{\\H0.7x;\\S1/2;}"},
      {ToggleStack, L"{\\H0.7x;\\S1/2;}", L"1/2"},
  };
  for (const auto& row : rows) EXPECT_EQ(afterItem(row.before, row.id), row.after) << row.id;
  constexpr int kCharsets[] = {238, 204, 177, 178, 186, 161, 162, 163, 128, 129, 134, 136, 0, 222};
  for (unsigned i = 0; i < std::size(kCharsets); ++i)
    EXPECT_EQ(afterItem(L"a", CharsetCentralEuropean + i),
              kCharsets[i] ? text::format(L"{\\Ftxt|c%d;a}", kCharsets[i]) : std::wstring(L"a"));
}

TEST_F(CommandsInPlace, HaveTheirKeys) {
  const struct {
    std::vector<const wchar_t*> keys;
    const wchar_t* after;
  } rows[] = {
      {{L"!key ctrl+b"}, L"{\\fArial|b1|i0|c0|p0;aB}"},
      {{L"!key ctrl+i"}, L"{\\fArial|b0|i1|c0|p0;aB}"},
      {{L"!key ctrl+o"}, L"{\\O\\fArial|b0|i0|c0|p0;aB}"},
      {{L"!key ctrl+u"}, L"{\\L\\fArial|b0|i0|c0|p0;aB}"},
      {{L"!key ctrl+shift+u"}, L"{\\fArial|b0|i0|c0|p0;AB}"},
      {{L"!key ctrl+shift+l"}, L"{\\fArial|b0|i0|c0|p0;ab}"},
      {{L"!key ctrl+delete"}, L"aB"},
      {{L"!key ctrl+shift+enter"}, L"{\\fArial|b0|i0|c0|p0;\\~}"},
      {{L"!key ctrl+c", L"!key end", L"!key ctrl+v"}, L"{\\fArial|b0|i0|c0|p0;aBaB}"},
      {{L"!key shift+left", L"!key ctrl+x", L"!key shift+insert", L"!key shift+insert"},
       L"{\\fArial|b0|i0|c0|p0;aaB}"},
      {{L"!key ctrl+u", L"!key ctrl+z"}, L"{\\fArial|b0|i0|c0|p0;aB}"},
      {{L"!key ctrl+u", L"!key ctrl+z", L"!key ctrl+y"}, L"{\\L\\fArial|b0|i0|c0|p0;aB}"},
      {{L"!key alt+enter"}, L"{\\fArial|b0|i0|c0|p0;aB}"},  // has no columns
      {{L"!key ctrl+r", L"!esc"}, L"{\\fArial|b0|i0|c0|p0;aB}"},
      {{L"!key ctrl+f", L"!esc"}, L"{\\fArial|b0|i0|c0|p0;aB}"},
      {{L"!type x", L"!key ctrl+enter"}, L"{\\fArial|b0|i0|c0|p0;x}"},
  };
  for (const auto& row : rows) {
    std::vector<EditStep> steps{L"!key ctrl+a"};
    steps.insert(steps.end(), row.keys.begin(), row.keys.end());
    EXPECT_EQ(after(L"{\\fArial|b0|i0|c0|p0;aB}", steps), row.after) << row.keys[0];
  }
}

TEST_F(CommandsInPlace, DivideTheTextIntoColumns) {
  for (const unsigned id : {DynamicColumns, DynamicColumnsOfOwnHeights, TwoColumns, ThreeColumns, FourColumns,
                            FiveColumns, SixColumns, NoColumns}) {
    afterItem(L"ab", id);
    const auto text = newest<KxDbMText>();
    const bool isStatic = id >= TwoColumns,
               isDynamic = id == DynamicColumns || id == DynamicColumnsOfOwnHeights;
    EXPECT_EQ(text->getColumnType(), isStatic    ? KxDbMText::kStaticColumns
                                     : isDynamic ? KxDbMText::kDynamicColumns
                                                 : KxDbMText::kNoColumns);
    EXPECT_TRUE(!isStatic || text->getColumnCount() == static_cast<int>(id - TwoColumns) + 2) << id;
    EXPECT_TRUE(!isDynamic || text->getColumnAutoHeight() == (id == DynamicColumns)) << id;
  }
}

TEST_F(CommandsInPlace, SwitchOptions) {
  const struct {
    unsigned id;
    bool InplaceOptions::*option;
  } rows[] = {{ToggleRuler, &InplaceOptions::hideRuler},
              {ToggleSpelling, &InplaceOptions::spellingDisabled},
              {ToggleAutolist, &InplaceOptions::autolistDisabled},
              {ToggleLists, &InplaceOptions::numberingDisabled},
              {TogglePromptSave, &InplaceOptions::promptSave},
              {TogglePromptTextStyle, &InplaceOptions::promptTextStyle}};
  InplaceOptions questions;
  questions.promptCopy = questions.promptNumbering = false;
  for (const auto& row : rows) {
    questions.savePromptOptions();
    const bool before = editor.options.*row.option;
    afterItem(L"ab", row.id);
    EXPECT_NE(editor.options.*row.option, before) << row.id;
  }
}

TEST_F(CommandsInPlace, OfTheFrameSetTheTextsSize) {
  const KxDbObjectId id = addMText(L"ab");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100);
  const EditStep press = pressOn(L"!rpress", [](InplaceSession& session, const KxGePoint3d& at) {
    return rulerPartAt(session, at) || edgeAt(session, at);
  });
  edit(id, {press, L"!click 64543", L"!set 40371 120", L"!click ok", press, L"!click 64544", L"!set 40371 70",
            L"!click ok"});
  const KxDbObjectPointer<KxDbMText> text(id);
  EXPECT_EQ(text->width(), 120);
  EXPECT_EQ(text->height(), 70);
}

TEST_F(CommandsInPlace, OfMarksChangeTheListOrStackBesideThem) {
  const EditStep list = pressMark<InplaceAutoNumberControl>(InplaceSlot::AutoNumberControl);
  const auto typed = [&](std::vector<EditStep> steps) {
    steps.insert(steps.begin(), {L"1. ", L"a"});
    return after(L"", steps);
  };
  EXPECT_EQ(typed({}), L"\\pxi-3,l4,t4;1.\ta");
  EXPECT_EQ(typed({list, L"!click 64560"}), L"\\pxi-3,l4,t4;1.\ta");
  EXPECT_EQ(typed({list, L"!click 64561"}), L"\\pxi-3,l4,t4;1.\ta");
  EXPECT_EQ(typed({list, L"!click 64562"}), L"1. a");
  EXPECT_EQ(typed({list, L"!click 64562", list, L"!click 64564"}), L"\\pxi-3,l4,t4;1.\ta");
  EXPECT_EQ(typed({list, L"!click 64563", L"!key enter", L"b"}), L"\\pxi-3,l4,t4;1.\ta\\Pb");
  EXPECT_TRUE(editor.options.autolistDisabled);

  const EditStep stack = pressMark<InplaceStackControl>(InplaceSlot::StackControl);
  const wchar_t* half = L"{\\H0.7x;\\S1/2;}";
  EXPECT_EQ(after(half, {L"!key ctrl+a", stack, L"!click 65051"}), L"{\\H0.7x;\\S1#2;}");
  EXPECT_EQ(after(half, {L"!key ctrl+a", stack, L"!click 65051", stack, L"!click 65052"}), half);
}

TEST_F(CommandsInPlace, MoveTheTextToAnotherAttachment) {
  for (int place = 2; place <= 9; ++place) {
    after(L"ab", {command(AttachTopLeft + static_cast<unsigned>(place - 1))});
    EXPECT_EQ(newest<KxDbMText>()->attachment(), place);
  }
}

TEST_F(CommandsInPlace, UndoBreakAndPaste) {
  EXPECT_EQ(after(L"a", {command(DoubleSpacing)}), L"\\pxsm2;a");
  EXPECT_EQ(after(L"ab", {L"!type x", command(Undo)}), L"ab");
  EXPECT_EQ(after(L"ab", {L"!type x", command(Undo), command(Redo)}), L"xab");
  EXPECT_EQ(after(L"ab", {command(DynamicColumns), L"!key right", command(InsertColumnBreak)}), L"a\\Nb");
  EXPECT_EQ(after(L"", {command(ToggleAutoCaps), L"!type ab"}), L"AB");
  after(L"{\\LA}", {command(SelectAll), command(Copy)});
  EXPECT_EQ(after(L"", {command(Paste)}), L"{\\LA}");
  EXPECT_EQ(after(L"", {command(PasteWithoutCharacterFormat)}), L"A");
  EXPECT_EQ(after(L"", {command(PasteWithoutParagraphFormat)}), L"{\\LA}");
  EXPECT_EQ(after(L"", {command(PasteWithoutFormat)}), L"A");
  EXPECT_EQ(after(L"ab", {command(SelectAll), command(Cut), L"!type x"}), L"x");
}

TEST_F(CommandsInPlace, WorkOutFieldsAndMakeThemText) {
  std::wstring value = L"old";
  host.fieldEvaluators.byName[L"Say"] = [&](std::wstring_view, const KxDbField&) { return value; };
  const KxDbObjectId id = addMText(L"");
  {
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    KxArray<KxDbField*> fields;
    fields.append(new KxDbField);
    fields.last()->setFieldCode(L"\\Say it");
    fields.last()->evaluate();
    text->setContents(L"%<\\_FldIdx 0>%", fields);
  }
  value = L"C:\\Plan";
  edit(id, {L"!key shift+right", command(UpdateField)});
  EXPECT_TRUE(KxDbObjectPointer<KxDbMText>(id)->hasFields());
  edit(id, {L"!key shift+right", command(FieldToText)});
  EXPECT_FALSE(KxDbObjectPointer<KxDbMText>(id)->hasFields());
  EXPECT_EQ(contentsOf(id), L"C:\\\\Plan");
}

// A program of that name beside a drawing isn't meant.
TEST_F(CommandsInPlace, StartTheSystemsCharacterMap) {
  after(L"a", {command(ShowCharacterMap)});
  std::wstring all;
  for (const std::wstring& call : host.machine.calls.calls()) all += call;
  EXPECT_NE(all.find(L":\\"), all.npos) << all;
  EXPECT_NE(all.find(L"\\charmap.exe"), all.npos) << all;
}

}  // namespace
