/*
 * Works the formatting panel of the in-place editor as a user would and compares the contents
 * written, what the controls show and where the focus ends up. Steps are strings for clicks,
 * entries and keys, mixed with lambdas that get the live session. Variables for units and
 * precision are set before an edit opens, because they decide how a height is shown, and an entry
 * equal to the shown text stands for the exact value behind it. Much of the checking is about that
 * difference, about refused entries and about which window gets a key.
 */
#include <deque>

#include "host/frame/host_window.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/dimension.h"
#include "kxdb/text_style.h"
#include "platform/dialogs/template.h"
#include "platform/user/steps.h"
#include "tests/kxmd/text/editor/inplace_test.h"
#include "text/editor/command_numbers.h"
#include "text/view/panel.h"
#include "text/view/panel_buttons.h"
#include "win/window.h"

namespace {

class FormattingPanel : public InplaceTest {
 protected:
  // Set before an edit opens, so that its session starts with the panel in view.
  FormattingPanel() { showPanel(true); }

  void showPanel(bool on) { host.variables.set(L"MTEXTTOOLBAR", static_cast<short>(on)); }

  // What one control of the panel shows, or one button of a toolbar.
  static std::wstring look(const InplaceSession& session, int id) {
    // The separator in front lets the first entry be found by the same patterns as later ones.
    const std::wstring all = L" | " + dialogLook(session.panel->m_hWnd), number = std::to_wstring(id);
    // The blanks before the number keep 4002 from being found inside 14002. A form that isn't
    // there is passed over for the next.
    for (const std::wstring& before :
         {L"  " + number + L": ", L" | " + number + L" ", L"  " + number + L" "}) {
      const std::size_t at = all.find(before);
      if (at == all.npos) continue;
      const std::size_t from = at + before.size();
      // The nearest end mark wins. A mark that isn't found gives npos, the largest value, so it
      // can't win over one that is, and with none at all the rest of the string is taken.
      const std::size_t end =
          std::min({all.find(L" | ", from), all.find(L" of [", from), all.find(L'\n', from)});
      return all.substr(from, end - from);
    }
    // Also the answer for a control in a hidden row, which the test of showing and hiding relies
    // on.
    return L"none";
  }
  static EditStep shows(int id, const wchar_t* expected) {
    // Runs later, during the edit, and copies just the pointer, so the expected text has to live
    // that long, as a literal does.
    return [=](InplaceSession& session) { EXPECT_EQ(look(session, id), expected) << id; };
  }
  static EditStep hasFocusInText() {
    return [](InplaceSession& session) { EXPECT_EQ(GetFocus(), session.drawingView); };
  }
};

// Values with odd digits. A field that wrote its rounded text back, such as 12 for a slant of
// 12.3456, would show up in the contents.
constexpr const wchar_t* kOdd =
    L"{\\Q12.3456;\\T1.0849;\\W0.8371;\\H0.25431x;one \\Q-7.77;\\T1.5;\\W1.04;\\H0.117966x;two}";

// In whatever units, with one look and with several.
TEST_F(FormattingPanel, FieldsThatAreOnlyVisitedChangeNothing) {
  for (const short units : {1, 2, 3, 4, 5})
    for (const short precision : {0, 1, 4})
      for (const wchar_t* select : {L"!key shift+right", L"!key ctrl+a", L"!key end"}) {
        host.variables.set(L"LUNITS", units);
        host.variables.set(L"LUPREC", precision);
        // Goes from the height five fields forward and four back, then leaves with escape. The
        // empty undo stack is checked too, since a value written and put back would leave the
        // contents alike but still add an entry.
        const std::wstring contents = after(
            kOdd, {select, L"!focus 4002", L"!key tab", L"!key tab", L"!key tab", L"!key tab", L"!key tab",
                   L"!key shift+tab", L"!key shift+tab", L"!key shift+tab", L"!key shift+tab", L"!key esc",
                   hasFocusInText(),
                   [&](InplaceSession& session) { EXPECT_FALSE(session.undoStack->hasEntries()) << units; }});
        ASSERT_EQ(contents, kOdd);
      }
  // The messages for refused entries begin with these characters, so none may have come up.
  EXPECT_EQ(shown().find(L"请提供"), std::wstring::npos);
}

TEST_F(FormattingPanel, ControlsChangeTheSelectedText) {
  // With no decimals 2.5431 is shown as 3. Choosing 3 for letters of 2.5431 and 7 therefore gives
  // both 0.25431 times the base height of 10, and not 3.
  host.variables.set(L"LUPREC", short{0});
  // The font is spelled out so that one click on bold can be seen as b0 turning into b1.
  const wchar_t* plain = L"{\\fKestrel Sans|b0|i0|c0|p34;ab}";
  const struct {
    const wchar_t* before;
    // Run after ctrl+a. Cases that need a smaller selection make their own with home and
    // shift+right.
    std::vector<EditStep> steps;
    // Heights come out as factors of the base height 10, so 12.25 is written as 1.225 even where
    // the field shows 12. A spin goes on from the rounded value: 1.04 counts as 1.0 and one step
    // down gives 0.9. The colour 10,20,30 becomes 30 * 65536 + 20 * 256 + 10 = 1971210.
    const wchar_t* after;
  } cases[] = {
      {plain, {L"!click 4003"}, L"{\\fKestrel Sans|b1|i0|c0|p34;ab}"},
      {plain, {L"!click 4003", L"!click 4003"}, plain},
      {plain, {L"!click 4005", L"!click 5023", L"!click 4007"}, L"{\\L\\fKestrel Sans|b0|i0|c0|p34;ab}"},
      {plain, {L"!set 4001 ISOCPEUR"}, L"{\\fISOCPEUR|b0|i0|c0|p34;ab}"},
      {L"ab",
       {L"!key home", L"!key shift+right", L"!set 4002 5.2", L"!key tab", L"!key esc"},
       L"{\\H0.52x;a}b"},
      {L"ab",
       {L"!key home", L"!key shift+right", L"!set 4002 12.25", L"!key enter",
        shows(PanelId::Height, L"\"12\"")},
       L"{\\H1.225x;a}b"},
      {L"{\\H2.5431;a}{\\H7;b}c",  // the height that is shown as 3
       {L"!key home", L"!key shift+right", L"!key shift+right", L"!set 4002 3"},
       L"{\\H0.25431x;ab}c"},
      {plain, {L"!click 4001 5 5", L"!key up", L"!key esc"}, plain},
      {L"{\\W2;\\C1;ab}", {L"!click 4000 5 5", L"!key enter"}, L"{\\W2;\\C1;ab}"},
      {L"ab", {L"!set 4010 红"}, L"{\\C1;ab}"},
      {L"ab", {L"!set 4010 选择颜色...", L"!set 100 10,20,30", L"!click ok"}, L"{\\C179;\\c1971210;ab}"},
      {L"ab", {L"!set 4010 选择颜色...", L"!set 100 33", L"!click ok"}, L"{\\C33;ab}"},
      {L"{\\C1;ab}",
       {L"!set 4010 选择颜色...", L"!click cancel", shows(PanelId::Color, L"\"红\"")},
       L"{\\C1;ab}"},
      {L"ab", {L"!click 5022 up", L"!click 5022 up"}, L"{\\W1.2;ab}"},
      {L"{\\W1.04;ab}", {L"!click 5022 down"}, L"{\\W0.9;ab}"},
      {L"ab", {L"!click 5021 up"}, L"{\\T1.05;ab}"},
      {L"ab", {L"!set 5017 -85", L"!key tab", L"!key esc"}, L"{\\Q-85;ab}"},
      {L"a\\Pb", {L"!click 5004"}, L"\\pxqc;a\\Pb"},
      {L"a", {L"!click 5008", L"!click 64538"}, L"\\pxsm1.5;a"},
      {L"a", {L"!click 5013", L"!click 64458"}, L"%%P"},
      {L"1/2", {L"!click 4009"}, L"\\A1;{\\H0.7x;\\S1/2;}"},
      {L"a2", {L"!key right", L"!key shift+left", L"!click 5026"}, L"\\A1;a{\\H0.7x;\\S2^;}"},
      {L"ab", {L"!click 5011"}, L"AB"},
  };
  for (const auto& c : cases) {
    std::vector<EditStep> steps{L"!key ctrl+a"};
    steps.insert(steps.end(), c.steps.begin(), c.steps.end());
    // Whatever a control did, the next key has to reach the text again.
    steps.push_back(hasFocusInText());
    const std::wstring contents = after(c.before, steps);
    // The position is printed as well because several cases start from the same contents.
    EXPECT_EQ(contents, c.after) << c.before << " " << (&c - cases);
  }
}

TEST_F(FormattingPanel, RefusedEntriesKeepTheEditOpenOnce) {
  const KxDbObjectId id = addMText(L"ab");
  // A height of 0, a slant of 90 and a word for a number each bring up a message that needs an ok.
  // Afterwards the field shows its earlier value, 10.0000 or 0.0000. The steps after each refusal
  // need the session, so a refusal that let the edit end would break them.
  edit(id, {L"!key ctrl+a", L"!set 4002 0", L"!key tab", L"!click ok", shows(PanelId::Height, L"\"10.0000\""),
            L"!key ctrl+enter", L"!set 5017 90", L"!click 4012", L"!click ok",
            shows(PanelId::ObliqueEdit, L"\"0.0000\""), L"!set 4002 none", L"!key esc", L"!click ok",
            L"!set 5019 2", L"!click 4012"});
  // The width is the one valid entry, and it comes last, so it also proves that the edit was still
  // open.
  EXPECT_EQ(contentsOf(id), L"{\\W2;ab}");
  EXPECT_NE(shown().find(L"请提供正值。"), std::wstring::npos);
  EXPECT_NE(shown().find(L"请提供位于范围 -85.0000 到 85.0000 中的值。"), std::wstring::npos);
}

TEST_F(FormattingPanel, ARefusedEntryDoesntHinderWhatTheUserGoesOnWith) {
  // Moving to the tracking field is what gets the height refused. Once the message is closed the
  // focus must be in the field the user chose, not back in the height.
  const auto isInField = [](InplaceSession&) { EXPECT_EQ(GetDlgCtrlID(GetFocus()), PanelId::TrackingEdit); };
  EXPECT_EQ(after(L"ab", {L"!type x", L"!key ctrl+a", L"!set 4002 0", L"!focus 5018", L"!click ok", isInField,
                          L"!key esc", L"!key esc", L"!type c"}),
            L"c");
}

TEST_F(FormattingPanel, LetsTheFormatCopyGoWithWhateverEndsIt) {
  const auto isPressed = [](bool expected) {
    return [=](InplaceSession& session) {
      // The mark of a button is the first three characters of its look.
      EXPECT_EQ(look(session, PanelId::FormatCopy).substr(0, 3), expected ? L"[x]" : L"[ ]");
    };
  };
  // The steps below keep a pointer into this string, so it has to outlive the edits.
  const std::wstring press = L"!click " + std::to_wstring(PanelId::FormatCopy);
  // A paragraph alignment, a list, an attachment, escape, undo and plain typing. The button is
  // pressed a second time after each to show that ending it once leaves it usable.
  const EditStep ends[] = {command(TextCommand::AlignLeft + 1),
                           command(TextCommand::NoList + 3),
                           command(TextCommand::AttachTopLeft + 4),
                           L"!key esc",
                           L"!key ctrl+z",
                           L"x"};
  for (const EditStep& end : ends)
    after(L"ab\\Pcd",
          {press.c_str(), isPressed(true), end, isPressed(false), press.c_str(), isPressed(true)});
}

TEST_F(FormattingPanel, WaitsForOpenDialogs) {
  // Both a dialog closed with ok and one that is cancelled have to give the panel back.
  const auto isEnabled = [](bool expected) {
    return [=](InplaceSession& session) { EXPECT_EQ(session.panel->IsWindowEnabled(), expected); };
  };
  after(L"ab", {L"!click 5002", isEnabled(false), L"!click ok", isEnabled(true), L"!set 4010 选择颜色...",
                isEnabled(false), L"!click cancel", isEnabled(true)});
}

// A small height may be listed as 0, which is none for other text.
TEST_F(FormattingPanel, RefusesAListedHeightOfNothing) {
  host.variables.set(L"LUPREC", short{0});
  // The first letter is 0.03 * 10 = 0.3 high and listed as 0, so choosing 0 there means its own
  // height and passes silently. The same 0 for the b, which is 10 high, is a real zero and brings
  // up the message. Neither changes the contents.
  EXPECT_EQ(after(L"{\\H0.03x;a}b",
                  {L"!key shift+right", shows(PanelId::Height, L"\"0\""), L"!set 4002 0", L"!key right",
                   L"!key shift+right", L"!set 4002 0", L"!click ok", shows(PanelId::Height, L"\"10\"")}),
            L"{\\H0.03x;a}b");
}

TEST_F(FormattingPanel, KeepsTheKeysThatAreForIt) {
  // Reads the text while the edit is still open, so that a stray key is noticed at the step where
  // it happened.
  const auto text = [](const wchar_t* expected) {
    return [=](InplaceSession& session) {
      KxString plain;
      session.model->mtext()->text(plain);
      EXPECT_EQ(plain, expected);
    };
  };
  const KxDbObjectId id = addMText(L"{\\fKestrel Sans|b0|i0|c0|p34;ab}");
  // All letters stay marked while the keys go to the height field and the lists. A delete that
  // reached the text would empty it at once. The c at the end replaces everything, which shows
  // that the marking outlived the visits to the panel.
  edit(id, {L"!key ctrl+a",
            L"!focus 4002",
            L"!type 7",
            L"!key delete",
            L"!key left",
            L"!key ctrl+z",
            text(L"ab"),
            L"!key esc",
            L"!click 4001 5 5",
            L"!key up",
            L"!key enter",
            text(L"ab"),  // takes the font that is marked
            shows(PanelId::Font, L"\"ISOCPEUR\""),
            L"!click 4001 5 5",
            L"!key esc",
            hasFocusInText(),
            text(L"ab"),
            L"!click 4001 5 5",
            L"!click 5017 5 5",
            [](InplaceSession&) { EXPECT_EQ(GetDlgCtrlID(GetFocus()), PanelId::ObliqueEdit); },
            L"!click 4000 5 5",
            L"!key esc",
            L"!type c",
            text(L"c")});
}

TEST_F(FormattingPanel, ShowsWhatTheTextHasInCommon) {
  const auto disabled = [](std::initializer_list<int> ids) {
    return [=](InplaceSession& session) {
      for (const int id : ids) EXPECT_NE(look(session, id).find(L"(disabled)"), std::wstring::npos) << id;
    };
  };
  // The a alone is bold and shows its font. With the b added the fonts differ, so the field is
  // empty and bold is off. Nothing has been changed yet, hence neither undo nor redo. The last
  // line has a list number, which lights up the numbering button.
  after(
      L"{\\fKestrel "
      L"Sans|b1|i0|c0|p34;a}{\\fISOCPEUR|b0|i0|c0|p34;b}{\\fKestrel|b0|i0|c0|p34;c}\\P\\pi-3,l3,t3;1.\td",
      {shows(PanelId::Font, L"\"Kestrel Sans\""), L"!key shift+right", shows(PanelId::Bold, L"[x] 粗体"),
       L"!key shift+right", shows(PanelId::Font, L"\"\""), shows(PanelId::Bold, L"[ ] 粗体"),
       disabled({PanelId::Columns, PanelId::Undo, PanelId::Redo}), L"!key right", L"!key shift+right",
       shows(PanelId::Font, L"\"Kestrel\""), L"!key ctrl+end", shows(PanelId::Numbering, L"[x] 编号")});
  // A font file has no bold letters.
  after(L"{\\Ftxt.shx;a}", {L"!key ctrl+a", disabled({PanelId::Bold, PanelId::Italic})});
}

TEST_F(FormattingPanel, LeavesParagraphsOfCellsAlone) {
  KxDbMText cell;
  cell.setContents(L"cell");
  // Settings that belong to paragraphs are off here.
  const std::vector<EditStep> steps{[](InplaceSession& session) {
    for (const int id :
         {PanelId::Ruler, PanelId::Columns, PanelId::Paragraph, PanelId::Left, PanelId::Distributed,
          PanelId::LineSpacing, PanelId::Numbering, PanelId::SpellingList})
      EXPECT_NE(look(session, id).find(L"(disabled)"), std::wstring::npos) << id;
    // Attachment stays usable, unlike the controls above.
    EXPECT_EQ(look(session, PanelId::Attachment).find(L"(disabled)"), std::wstring::npos);
  }};
  // The text was never added to a drawing, so the editor is called with the object itself instead
  // of going through an id.
  during(steps, [&] { return editor.editMText(&cell, false, true, false); });
}

// Its text is larger than the dimension says by the scale of that.
TEST_F(FormattingPanel, KeepsTheTextSizeOfDimensions) {
  type({L"dimaligned", L"10,10", L"110,10", L"60,40"});
  const auto dimension = newest<KxDbDimension>(KxDb::kForWrite);
  // Makes the text in the editor four times as high as the dimension's own text size.
  dimension->setDimscale(4);
  const double height = dimension->dimtxt();
  {
    // The inner scope lets go of the table and the new style before the edit looks the style up by
    // name.
    const KxDbObjectPointer<KxDbTextStyleTable> styles(
        drawing.database->symbolTableId(KxDbTextStyleTable::desc()), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTextStyleTableRecord> style(new KxDbTextStyleTableRecord);
    style->setName(L"Other");
    style->setTypeface(L"Kestrel Sans");
    styles->add(style.get());
  }
  const std::vector<EditStep> steps{
      [](InplaceSession& session) {
        for (const int id : {PanelId::Annotative, PanelId::Columns, PanelId::Paragraph, PanelId::Left,
                             PanelId::LineSpacing, PanelId::Numbering})
          EXPECT_NE(look(session, id).find(L"(disabled)"), std::wstring::npos) << id;
      },
      L"!key ctrl+a", L"!set 4000 Other", shows(PanelId::Style, L"\"Other\"")};
  EXPECT_EQ(during(steps, [&] { return editor.editDimensionText(dimension.get(), false); }), kTextEdited);
  // Choosing a style may not write the scaled height back. Without dividing by the scale it would
  // come out four times too large.
  EXPECT_NEAR(dimension->dimtxt(), height, 1e-9);
}

TEST_F(FormattingPanel, ComesAndGoesAsTheUserWantsIt) {
  showPanel(false);
  const auto isShown = [](bool window, bool lower) {
    // The centre button stands for the lower row. It can't be found while the whole panel is
    // hidden, so it counts as shown only if both are.
    return [=](InplaceSession& session) {
      EXPECT_EQ(session.panel->IsWindowVisible(), window);
      EXPECT_EQ(look(session, PanelId::Centre) != L"none", window && lower);
    };
  };
  const KxDbObjectId id = addMText(L"ab");
  // Underline is set while the panel is hidden and has to be lit once it appears. Closing the
  // panel's window just returns the focus to the text. Without the lower row, a tab from the
  // height leads back into the text too. The last two commands restore the state the edit began
  // with.
  edit(id, {isShown(false, true), L"!key ctrl+a", L"!key ctrl+u", command(TextCommand::ToggleToolbar),
            isShown(true, true), shows(PanelId::Underline, L"[x] 下划线"), L"!close", hasFocusInText(),
            isShown(true, true), command(TextCommand::ToggleOptionsRow), isShown(true, false), L"!focus 4002",
            L"!key tab", hasFocusInText(), command(TextCommand::ToggleOptionsRow),
            command(TextCommand::ToggleToolbar), isShown(false, true)});
}

TEST_F(FormattingPanel, StandsAboveTheTextInsideTheMainWindow) {
  // One place in ordinary range, one far to the left and one far above, where a panel that simply
  // followed its text would leave the window.
  for (const KxGePoint3d at :
       {KxGePoint3d{300, 150, 0}, KxGePoint3d{-5000, 90, 0}, KxGePoint3d{300, 9000, 0}}) {
    const KxDbObjectId id = addMText(L"text");
    KxDbObjectPointer<KxDbMText>(id, KxDb::kForWrite)->setLocation(at);
    edit(id, {[&](InplaceSession& session) {
           // Both rectangles are in screen coordinates, so they can be compared as they are.
           RECT own, frame;
           GetWindowRect(session.panel->m_hWnd, &own);
           GetWindowRect(host.frame.handle(), &frame);
           EXPECT_TRUE(own.left >= frame.left && own.right <= frame.right && own.top >= frame.top &&
                       own.bottom <= frame.bottom)
               << own.left << " " << own.top;
         }});
  }
}

TEST_F(FormattingPanel, KeepsItsHeightsForTheNextEdit) {
  // One decimal keeps 77.5 and 78.5 from being listed as whole numbers.
  host.variables.set(L"LUPREC", short{1});
  const auto heights = [](InplaceSession& session) { return session.panel->heightList(); };
  KxArray<KxString> before;
  after(L"ab", {L"!key ctrl+a", L"!set 4002 77.5", L"!key tab", L"!set 4002 78.5", L"!key tab",
                [&](InplaceSession& session) { before = heights(session); }});
  // The new text already has a listed height, which must not be added a second time.
  after(L"{\\H78.5;ab}", {[&](InplaceSession& session) {
          EXPECT_EQ(heights(session).length(), before.length());
          for (const KxString& height : before) EXPECT_TRUE(heights(session).contains(height));
        }});
  std::vector<EditStep> many{L"!key ctrl+a"};
  static int height = 100;  // none that an earlier edit has left
  // The steps point into these strings. A deque leaves its elements in place as it grows, where a
  // vector would move them.
  std::deque<std::wstring> entries;
  for (int i = 0; i < 9; ++i) {
    many.push_back(entries.emplace_back(L"!set 4002 " + std::to_wstring(++height)).c_str());
    many.push_back(L"!key tab");
  }
  many.push_back([&](InplaceSession& session) {
    // Nine heights from 101 to 109 go in and eight stay. The newest, 109, comes first, and 109 - 8
    // = 101 has dropped out.
    EXPECT_EQ(heights(session).length(), 8);
    EXPECT_EQ(heights(session)[0], shownLength(height));
    EXPECT_FALSE(heights(session).contains(shownLength(height - 8)));
  });
  after(L"ab", many);
}

}  // namespace
