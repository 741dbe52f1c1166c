/*
 * Opens the editor's dialogs, and one for attribute definitions, sets fields by control number,
 * leaves by OK or Cancel, and compares the text or the whole database afterwards. Random texts
 * check that OK without a change leaves the database as it was, even in units too coarse to show
 * the values. Other tests set single fields and look for the exact codes or properties that
 * follow. Where OK refuses a value, the steps click it twice: once to bring up the message and
 * once to close that.
 */
#include "access/resource_scope.h"
#include "access/variables.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "tests/support/contents.h"
#include "tests/support/random_numbers.h"
#include "text/commands/dialogs/attribute_definition_dialog.h"
#include "text/editor/command_numbers.h"
#include "text/editor/options.h"

namespace {

class DialogsInPlace : public InplaceTest {
 protected:
  // Gives 0 to limit - 1; limit must not be 0.
  int below(int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); }
  // Finer than any units show it.
  double number(double least, double most) { return least + (most - least) * below(1000003) / 1000003.0; }

  std::wstring randomParagraph() {
    std::wstring codes;
    // Each code has an even chance, and a comma goes only between two of them.
    const auto add = [&](const wchar_t* format, double least, double most) {
      if (below(2)) codes += (codes.empty() ? L"" : L",") + text::format(format, number(least, most));
    };
    add(L"i%.5f", 0, 9);
    add(L"l%.5f", 0, 9);
    add(L"r%.5f", 0, 9);
    add(L"b%.5f", 0, 3);
    add(L"a%.5f", 0, 3);
    add(below(2) ? L"se%.5f" : L"sm%.5f", 0.3, 3);
    if (below(2)) codes += (codes.empty() ? L"q" : L",q") + std::wstring(1, L"lrcjd"[below(5)]);
    // The two ranges don't meet, so the stops are in ascending order.
    if (below(2))
      codes += (codes.empty() ? L"t" : L",t") + text::format(L"%.5f,c%.5f", number(1, 20), number(21, 40));
    return (codes.empty() ? L"" : L"\\px" + codes + L";") + L"some text";
  }

  KxDbObjectId randomMText() {
    std::wstring contents = text::format(L"{\\H%.4fx;\\S1 \\;\\/#a\\\\;}", number(0.25, 1.25));
    for (int i = below(4); i >= 0; --i) contents += L"\\P" + randomParagraph();
    const KxDbObjectId id = addMText(contents);
    const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
    text->setWidth(number(100, 200));
    text->setHeight(number(50, 200));
    if (below(2)) {
      text->setBackgroundFill(true);
      text->setBackgroundScaleFactor(number(1, 5));
      text->setUseBackgroundColor(below(2));
      text->setBackgroundFillColor(
          KxCmColor(KxCmColor::kByColor, static_cast<std::uint32_t>(below(1 << 24))));
    }
    // One of the first three column types; without columns the settings below are left out.
    text->setColumnType(static_cast<KxDbMText::ColumnType>(below(3)));
    if (text->getColumnType() == KxDbMText::kNoColumns) return id;
    text->setColumnCount(2 + below(3));
    text->setColumnWidth(number(20, 50));
    text->setColumnGutterWidth(number(0, 20));
    text->setColumnAutoHeight(below(2));
    for (int i = 0; i < 3; ++i) text->setColumnHeight(i, number(20, 50));
    return id;
  }

  // Shared by the helpers above, so a draw added to one changes what later draws give.
  RandomNumbers random;
};

// Opened, walked through and left with OK, each leaves the text as it was to the last digit.
TEST_F(DialogsInPlace, KeepWhatTheUserDidNotChange) {
  for (int round = 0; round < 40 && !HasFailure(); ++round) {
    const short units = static_cast<short>(1 + below(5)), precision = static_cast<short>(below(9));
    host.variables.set(L"LUNITS", units);
    host.variables.set(L"LUPREC", precision);
    const KxDbObjectId id = randomMText();
    // A session without steps comes first, so that whatever opening and closing alone change is
    // already in the state compared with.
    edit(id, {});
    // The :: is needed because the fixture's own contentsOf, which takes an id, hides the one for
    // a database.
    const std::string before = ::contentsOf(*drawing.database);
    const bool hasColumns = KxDbObjectPointer<KxDbMText>(id)->getColumnType() != KxDbMText::kNoColumns;
    for (const unsigned dialog :
         {TextCommand::EditParagraphs, TextCommand::EditBackground, TextCommand::EditStack,
          TextCommand::EditColumns, TextCommand::EditWidth, TextCommand::EditHeight}) {
      if (dialog == TextCommand::EditWidth && hasColumns) continue;
      std::vector<EditStep> steps{dialog == TextCommand::EditStack ? L"!key shift+right" : L"!key ctrl+a",
                                  command(dialog)};
      // From 0 to 11 tabs, so that OK comes with the focus on different fields.
      steps.insert(steps.end(), static_cast<std::size_t>(below(12)), L"!tab");
      steps.push_back(L"!click ok");
      editor.setUserData(1);  // what the commands say of a text that isn't new
      edit(id, steps);
      EXPECT_EQ(::contentsOf(*drawing.database), before)
          << dialog << " in units " << units << " with precision " << precision;
    }
  }
}

TEST_F(DialogsInPlace, KeepADefinitionThatTheUserDidNotChange) {
  for (const wchar_t* value : {L"", L"plain", L" %%d 100% \\ {x} ", L"\\U+2205"})
    for (const bool hasLines : {false, true}) {
      const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
      KxDbObjectPointer<KxDbAttributeDefinition> made(new KxDbAttributeDefinition);
      made->setTag(L"TAG");
      made->setPrompt(L" What? ");
      made->setTextString(value);
      KxDbMText lines;
      lines.setContents(L"{\\C1;one}\\Ptwo");
      if (hasLines) made->setMTextAttributeDefinition(lines);
      space->appendKxDbEntity(made.get());
      // The id has to be read while made still holds the definition, which is closed before the
      // dialog works on it by id.
      const KxDbObjectId id = made->objectId();
      made.close();
      const std::string before = ::contentsOf(*drawing.database);
      for (const wchar_t* way : {L"!click ok", L"!click cancel"}) {
        const ResourceModuleScope resources;
        CAttdefEditDlg dialog(id);
        dialog.load();
        // Queued first because DoModal returns only when the dialog is closed.
        user({L"!tab", L"!tab", L"!tab", way});
        dialog.DoModal();
        EXPECT_EQ(::contentsOf(*drawing.database), before) << value << way;
      }
    }
}

TEST_F(DialogsInPlace, ChangeParagraphs) {
  const auto changed = [&](const wchar_t* contents, std::vector<EditStep> steps) {
    steps.insert(steps.begin(), {L"!key ctrl+a", command(TextCommand::EditParagraphs)});
    steps.push_back(L"!click ok");
    return after(contents, steps);
  };
  // A length in the dialog is ten times that in the codes: 30 gives l3 and, for the hanging first
  // line, i-3.
  EXPECT_EQ(changed(L"a\\Pb", {L"!set 40312 30", L"!click 40314", L"!click 40317"}), L"\\pxi-3,l3,qr;a\\Pb");
  // The stop at 20 is added first, yet the codes list the stops by place, 1 before 2.
  EXPECT_EQ(changed(L"a", {L"!click 40303", L"!set 40306 20", L"!click 40307", L"!click 40305",
                           L"!set 40306 10", L"!click 40307"}),
            L"\\pxtD.1,r2;a");
  EXPECT_EQ(changed(L"\\pxt1,2;a", {L"!click 40309"}), L"\\pxt2;a");
  EXPECT_EQ(changed(L"a", {L"!click 40323", L"!set 40324 多个", L"!set 40325 2x"}), L"\\pxsm2;a");
  // The first OK brings the message, the second closes it, and the one that changed adds leaves
  // the dialog. The refused value is not kept.
  EXPECT_EQ(changed(L"a", {L"!set 40312 -1", L"!click ok", L"!click ok"}), L"a");
  EXPECT_NE(shown().find(L"within the range of"), std::wstring::npos);
}

// Each paragraph keeps what the user hasn't set, and takes what he has, though it may be what was shown.
TEST_F(DialogsInPlace, ChangeOnlyWhatWasSet) {
  // The paragraphs differ in indents, alignment and stops, so a value carried over from one to the
  // other shows in the codes.
  const wchar_t* contents = L"\\pxi1,l2,qc,t3;a\\P\\pi0,l5,ql,t4,6;b";
  const auto changed = [&](std::vector<EditStep> steps) {
    steps.insert(steps.begin(), {L"!key ctrl+a", command(TextCommand::EditParagraphs)});
    steps.push_back(L"!click ok");
    return after(contents, steps);
  };
  // The second paragraph gets the new spacing too, but sm2 isn't repeated because it carries over
  // from the first.
  EXPECT_EQ(changed({L"!click 40323", L"!set 40324 多个", L"!set 40325 2x"}),
            L"\\pxi1,l2,sm2,qc,t3;a\\P\\pi0,l5,ql,t4,6;b");
  // The first paragraph already has 20, and yet the second takes it: l5 becomes l2, and i0 becomes
  // i3, so that its first line still starts at 2 + 3 = 5.
  EXPECT_EQ(changed({L"!set 40312 20"}), L"\\pxi1,l2,qc,t3;a\\P\\pi3,l2,ql,t4,6;b");
  EXPECT_EQ(changed({L"!click 40316"}), L"\\pxi1,l2,qc,t3;a\\P\\pi0,l5,t4,6;b");
  EXPECT_EQ(changed({L"!set 40306 40", L"!click 40307"}), L"\\pxi1,l2,qc,t3,4;a\\P\\pi0,l5,ql,t4,6;b");
  // Removes the stop at 3, which the second paragraph doesn't have.
  EXPECT_EQ(changed({L"!click 40309"}), L"\\pxi1,l2,qc;a\\P\\pi0,l5,ql,t4,6;b");
  EXPECT_EQ(changed({}), contents);
}

TEST_F(DialogsInPlace, CanBeCancelledWhateverStandsInThem) {
  const struct {
    unsigned dialog;
    std::initializer_list<const wchar_t*> steps;
  } cases[] = {{TextCommand::EditParagraphs, {L"!set 40312 -1"}},
               {TextCommand::EditBackground, {L"!click 40342", L"!set 40341 9"}},
               {TextCommand::EditColumns, {L"!click 40412", L"!set 40416 1"}},
               {TextCommand::EditColumns, {L"!click 40412", L"!set 40419 x"}},
               {TextCommand::EditHeight, {L"!set 40371 -1"}}};
  const KxDbObjectId id = addMText(L"text");
  const std::string before = ::contentsOf(*drawing.database);
  for (const auto& c : cases) {
    std::vector<EditStep> steps{command(c.dialog)};
    steps.insert(steps.end(), c.steps.begin(), c.steps.end());
    // No step answers a message, so Cancel has to leave without complaining about the fields.
    steps.push_back(L"!click cancel");
    edit(id, steps);
  }
  EXPECT_EQ(::contentsOf(*drawing.database), before);
}

TEST_F(DialogsInPlace, KeepTheFindWindowFromTheText) {
  const auto expectUsable = [](bool isUsable) {
    return [=](InplaceSession& session) { EXPECT_EQ(IsWindowEnabled(session.findWindow) != 0, isUsable); };
  };
  // The find window is disabled while the field dialog is open, and usable again once Esc has
  // closed that.
  edit(addMText(L"a"),
       {command(TextCommand::KeyFindAndReplace), expectUsable(true), command(TextCommand::KeyField),
        expectUsable(false), L"!esc", expectUsable(true), L"!close"});
}

TEST_F(DialogsInPlace, LeaveTheKeysToTheNextTabStop) {
  const EditStep expectPosition = [](InplaceSession&) { EXPECT_EQ(GetDlgCtrlID(GetFocus()), 40306); };
  // The stop at 1 is the last one, and with it gone the focus must pass from 40309 to 40306, where
  // the next can be typed.
  EXPECT_EQ(after(L"\\pxt1;a", {command(TextCommand::EditParagraphs), L"!focus 40309", L"!click 40309",
                                expectPosition, L"!click ok"}),
            L"a");
}

TEST_F(DialogsInPlace, AddATabStopWithEnter) {
  // The first Enter adds the stop, the second is the dialog's OK.
  EXPECT_EQ(after(L"a", {command(TextCommand::EditParagraphs), L"!set 40306 20", L"!enter", L"!enter"}),
            L"\\pxt2;a");
}

TEST_F(DialogsInPlace, FitColumnsTogether) {
  const KxDbObjectId id = addMText(L"text");
  const auto columns = [&](double width, double total, const std::vector<EditStep>& more) {
    {
      const KxDbObjectPointer<KxDbMText> text(id, KxDb::kForWrite);
      text->setColumnType(KxDbMText::kNoColumns);
      text->setColumnCount(1);
      text->setColumnWidth(width);
      text->setWidth(total);
    }
    std::vector<EditStep> steps{command(TextCommand::EditColumns), L"!click 40412"};
    steps.insert(steps.end(), more.begin(), more.end());
    steps.push_back(L"!click ok");
    edit(id, steps);
    const KxDbObjectPointer<KxDbMText> text(id);
    return text::format(L"%d x %g + %g = %g", text->getColumnCount(), text->getColumnWidth(),
                        text->getColumnGutterWidth(), text->width());
  };
  // The gap is what two columns of 40 leave of the width: 100 - 80 = 20.
  EXPECT_EQ(columns(40, 100, {}), L"2 x 40 + 20 = 100");
  // Three columns have two gaps: 3 * 10 + 2 * 2 = 34.
  EXPECT_EQ(columns(40, 100, {L"!set 40416 3", L"!set 40418 10", L"!set 40419 2"}), L"3 x 10 + 2 = 34");
  EXPECT_EQ(columns(40, 100, {L"!set 40416 1", L"!click ok", L"!click ok"}), L"2 x 40 + 20 = 100");
  edit(id, {command(TextCommand::DynamicColumnsOfOwnHeights), command(TextCommand::EditColumns),
            L"!set 40418 30", L"!set 40419 7", L"!click 40412", L"!click ok"});
  EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->getColumnWidth(), 30) << "after dynamic ones";
  EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->getColumnGutterWidth(), 7);
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100);
  // The width is set within the session, after the columns are gone, and going back to columns
  // must keep it.
  edit(id, {command(TextCommand::NoColumns), [](InplaceSession& s) { s.model->mtext()->setWidth(100); },
            command(TextCommand::EditColumns), L"!click 40412", L"!click ok"});
  EXPECT_NEAR(KxDbObjectPointer<KxDbMText>(id)->width(), 100, 1e-9) << "columns once more";
}

TEST_F(DialogsInPlace, ChangeAStack) {
  const KxDbObjectId id = addMText(L"{\\H0.7x;\\S1/2;}");
  // The scale 24 is refused and 50% taken, which gives H0.5x; the semicolon typed into the upper
  // part is escaped in the codes.
  edit(id, {L"!key ctrl+a", command(TextCommand::EditStack), L"!set 40361 a;b", L"!set 40363 公差",
            L"!set 40365 24", L"!click ok", L"!click ok", L"!set 40365 50%", L"!click ok"});
  EXPECT_EQ(contentsOf(id), L"{\\H0.5x;\\Sa\\;b^2;}");
  EXPECT_NE(shown().find(L"25 and 125"), std::wstring::npos);
}

TEST_F(DialogsInPlace, SwitchAutomaticStacksUnlessTheyAreCancelled) {
  host.variables.set(L"MTEXTAUTOSTACK", short{1});
  // Cancel comes first, while the variable is still 1; after OK it is 0. The last click cancels
  // the stack dialog, which doesn't take back what the inner one stored.
  for (const wchar_t* end : {L"!click cancel", L"!click ok"}) {
    edit(addMText(L"{\\H0.7x;\\S1/2;}"), {L"!key ctrl+a", command(TextCommand::EditStack), L"!click 40367",
                                          L"!click 40391", end, L"!click cancel"});
    EXPECT_EQ(integerVariable(L"MTEXTAUTOSTACK"), end == std::wstring_view(L"!click cancel"));
  }
  for (const wchar_t* seen : {L"(64415)", L"(64435)", L"(64436)", L"(64437)", L"(64438)", L"→ (disabled)"})
    EXPECT_NE(shown().find(seen), std::wstring::npos) << seen;
}

// A new text starts with what the last one got.
TEST_F(DialogsInPlace, ChangeTheBackground) {
  const KxDbObjectId first = addMText(L"a"), second = addMText(L"b");
  edit(first, {command(TextCommand::EditBackground), L"!click 40342", L"!set 40341 9", L"!click ok",
               L"!click ok", L"!set 40341 2", L"!set 40343 绿", L"!click ok"});
  // Nothing is set here, so the values checked below for the second text come from the first.
  edit(second, {command(TextCommand::EditBackground), L"!click ok"});
  for (const KxDbObjectId& id : {first, second}) {
    const KxDbObjectPointer<KxDbMText> text(id);
    EXPECT_TRUE(text->backgroundFillOn());
    EXPECT_EQ(text->getBackgroundScaleFactor(), 2);
    EXPECT_EQ(text->getBackgroundFillColor().colorIndex(), 3);
  }
}

TEST_F(DialogsInPlace, ChangeColumnsAndSizes) {
  const KxDbObjectId id = addMText(L"text");
  KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setWidth(100);
  edit(id,
       {command(TextCommand::EditColumns), L"!click 40412", L"!set 40416 4", L"!set 40419 4", L"!click ok"});
  {
    const KxDbObjectPointer<KxDbMText> text(id);
    EXPECT_EQ(text->getColumnCount(), 4);
    EXPECT_EQ(text->getColumnGutterWidth(), 4);
    // Four columns have three gaps of 4, hence 12.
    EXPECT_NEAR(text->width(), 4 * text->getColumnWidth() + 12, 1e-9);
  }
  // The height -5 is refused, and the dialog stays open for 55.
  edit(id, {command(TextCommand::DynamicColumnsOfOwnHeights), command(TextCommand::NoColumns),
            command(TextCommand::EditHeight), L"!set 40371 -5", L"!click ok", L"!click ok", L"!set 40371 55",
            L"!click ok"});
  EXPECT_EQ(KxDbObjectPointer<KxDbMText>(id)->height(), 55);
}

}  // namespace
