/*
 * Checks how the rich edit control reads RTF, copies and pastes, undoes steps and asks its owner
 * about protected text. read() streams a string into the control, and looks() turns the content
 * back into one string, with each change of format in angle brackets, so that a whole document can
 * be compared at once. Two tests feed the control with random damage and random editing steps and
 * check rules instead of fixed results.
 */
#include "afx/rich_edit.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"
#include "win/clipboard_formats.h"
#include "win/keys.h"

namespace {

class RichEditControl : public HostTest {
 protected:
  RichEditControl() {
    control.Create(0, {}, nullptr, 1);
    control.LimitText(1'000'000);
  }
  ~RichEditControl() override { control.DestroyWindow(); }

  int read(std::string_view source, int format = SF_RTF) {
    // The cookie is the address of the local view source, which the callback shortens by what it
    // has handed over. The stream ends when it delivers 0 bytes. StreamIn is done before read()
    // returns, so the address stays valid long enough.
    EDITSTREAM stream{reinterpret_cast<std::uintptr_t>(&source), 0,
                      [](std::uintptr_t cookie, BYTE* bytes, LONG most, LONG* count) -> DWORD {
                        auto& rest = *reinterpret_cast<std::string_view*>(cookie);
                        *count = static_cast<LONG>(
                            rest.copy(reinterpret_cast<char*>(bytes), static_cast<std::size_t>(most)));
                        rest.remove_prefix(static_cast<std::size_t>(*count));
                        return 0;
                      }};
    return control.StreamIn(format, stream);
  }

  std::wstring text() const {
    CString text;
    control.GetWindowText(text);
    return std::wstring(text);
  }

  // Each character with its format behind it where that changes.
  std::wstring looks() {
    std::wstring result, last;
    const int size = static_cast<int>(text().size());
    for (int i = 0; i < size; ++i) {
      control.SetSel(i, i + 1);
      CHARRANGE selected;
      control.GetSel(selected);
      // size comes from the text with "\r\n", but the control counts a line break as one position.
      // The loop therefore ends early, once nothing more can be selected. The selection is left
      // changed.
      if (selected.cpMin == selected.cpMax) break;
      CHARFORMAT2W format;
      control.GetSelectionCharFormat(format);
      const std::wstring look = text::format(L"<%s %d %X %X>", format.szFaceName, format.yHeight,
                                             format.crTextColor, format.dwEffects);
      if (look != last) result += look;
      last = look;
      result += withoutFeeds()[static_cast<std::size_t>(i)];
    }
    return result;
  }
  std::wstring withoutFeeds() const {
    std::wstring text = this->text();
    // Without the feeds, an index into the string is the same as a position in the control.
    std::erase(text, L'\n');
    return text;
  }

  CRichEditCtrl control;
};

TEST_F(RichEditControl, ReadsWhatOtherProgramsWrite) {
  read(
      "{\\rtf1\\ansi{\\fonttbl{\\f0\\fswiss\\fcharset0 Arial;}{\\f1\\fcharset204 Other{\\*\\falt Third};}}"
      "{\\colortbl;\\red255\\green0\\blue128;}{\\stylesheet{\\s1 no text;}}{\\*\\unknown no text}"
      "\\f0\\fs24 a{\\b b\\i c\\b0 d}\\cf1 e\\cf0\\ul f\\ulnone g\\par\r\n\\f1\\'c0\\u8364 ?\\{\\tab\\endash "
      "h\\par }");
  EXPECT_EQ(looks(),
            L"<Arial 240 0 0>a<Arial 240 0 1>b<Arial 240 0 3>c<Arial 240 0 2>d<Arial 240 8000FF 0>e"
            L"<Arial 240 0 4>f<Arial 240 0 0>g\r<Other 240 0 0>\u0410\u20AC{\t\u2013h");
  EXPECT_EQ(text(), L"abcdefg\r\n\u0410\u20AC{\t\u2013h");
  EXPECT_EQ(read("{\\rtf1{\\uc2\\u-10179 ab\\u-8704 ab}}"), 1);
  EXPECT_EQ(text(), L"\U0001F600");
  EXPECT_EQ(read("no rich text"), 0);
  // The line break counts as one, so 3 + 1 + 3 makes 7.
  EXPECT_EQ(read("one\r\ntwo", SF_TEXT), 7);
  EXPECT_EQ(text(), L"one\r\ntwo");
}

TEST_F(RichEditControl, FollowsWhatTheDocumentSaysOfItsText) {
  constexpr const char* kFonts = "{\\fonttbl{\\f0 First;}{\\f3\\fcharset204 Third;}}";
  // The rows cover the default font, which \plain returns to; the code page, with a fallback for
  // the unknown 99; raised and lowered text, shown as 20000 and 10000; deleted and hidden text,
  // which is dropped along with the notes and shapes inside it; and the text of footnotes and
  // shapes, which is put in brackets behind the place where it belongs.
  const struct {
    std::string start, text;
    const wchar_t* looks;
  } cases[] = {
      {"\\ansi\\deff0", "a{\\b b}\\plain c", L"<First 200 0 0>a<First 200 0 1>b<First 200 0 0>c"},
      {"\\ansi\\deff3", "\\'c0{\\f0 \\'c0}", L"<Third 200 0 0>\u0410<First 200 0 0>\u00C0"},
      {"\\ansi\\ansicpg936\\deff0", "\\'b0\\'a1{\\f3 \\'c0}", L"<First 200 0 0>\u554A<Third 200 0 0>\u0410"},
      {"\\ansi\\ansicpg99\\deff0", "\\'c0", L"<First 200 0 0>\u00C0"},
      {"\\ansi\\deff0", "a\\super b\\sub c\\nosupersub d{\\up6 e\\up0 f}\\dn6 g\\plain h",
       L"<First 200 0 0>a<First 200 0 20000>b<First 200 0 10000>c<First 200 0 0>d<First 200 0 20000>e"
       L"<First 200 0 0>f<First 200 0 10000>g<First 200 0 0>h"},
      {"\\ansi\\deff0", "a{\\deleted\\revauthdel1 3\\b 4}{\\revised 5}\\column b", L"<First 200 0 0>a5\rb"},
      {"\\ansi\\deff0",
       "a{\\super\\chftn{\\footnote\\pard\\plain{\\super\\chftn} b{\\i c}\\par}}.{\\footnote{\\super\\chftn} "
       "}"
       "{\\shp{\\*\\shpinst{\\sp{\\sn x}{\\sv 0}}{\\shptxt d\\par}}{\\shprslt "
       "e}}{\\header{\\shp{\\*\\shpinst{\\shptxt f}}}}",
       L"<First 200 0 0>a (b<First 200 0 2>c<First 200 0 0>). (d)"},
      {"\\ansi\\deff0", "a{\\deleted b{\\footnote\\plain c}}{\\v{\\shp{\\*\\shpinst{\\shptxt\\plain d}}}}e",
       L"<First 200 0 0>ae"},
      {"\\ansi\\deff0",
       "a{\\shpgrp{\\*\\shpinst{\\sp x}{\\shp{\\*\\shpinst{\\sp x}{\\shptxt b}}{\\shprslt c}}}}",
       L"<First 200 0 0>a (b)"},
      {"\\ansi\\deff0", "a{\\v b\\par}\\v c\\v0 d\\v e\\plain f", L"<First 200 0 0>adf"},
  };
  for (const auto& c : cases) {
    // The start goes in front of the font table, so \deff3 names a font that is only defined after
    // it.
    read("{\\rtf1" + c.start + kFonts + c.text + "}");
    EXPECT_EQ(looks(), c.looks) << c.start;
  }
}

TEST_F(RichEditControl, GivesTheClipboardWhatItTakesBack) {
  read(
      "{\\rtf1{\\fonttbl{\\f0\\fcharset134 \\u23435?\\u20307?;}}{\\colortbl;\\red1\\green2\\blue3;}"
      "\\f0\\fs30\\b\\strike \\u23383?\\{x\\}\\\\\\par\\cf1\\fs18 y\\super 2\\sub "
      "i\\nosupersub\\line\\u-10179?\\u-8704?\\par\\par}");
  const std::wstring before = looks();
  control.SetSel(0, -1);
  control.Copy();
  // The control is emptied first, so what looks() finds afterwards can only come from the
  // clipboard.
  control.SetWindowText(L"");
  control.Paste();
  EXPECT_EQ(looks(), before);
  // Equal looks alone would also hold if the font name had been lost on the first reading.
  EXPECT_NE(before.find(L"\u5B8B\u4F53"), std::wstring::npos);

  ASSERT_TRUE(OpenClipboard(nullptr));
  ASSERT_TRUE(IsClipboardFormatAvailable(CF_TEXT));
  const HGLOBAL plain = GetClipboardData(CF_TEXT);
  // The plain text has "?" for characters it can't hold, and the \line comes out as \v. The handle
  // belongs to the clipboard, so it is unlocked but not freed.
  EXPECT_STREQ(static_cast<const char*>(GlobalLock(plain)), "?{x}\\\r\ny2i\v?\r\n");
  GlobalUnlock(plain);
  CloseClipboard();
}

// One loop could take the whole machine, so what comes out is counted.
TEST_F(RichEditControl, ReadsDamagedTextInBounds) {
  // \bin3 announces three raw bytes, so the three braces behind it must not close any groups.
  const std::string sound =
      "{\\rtf1\\ansi{\\fonttbl{\\f0\\fcharset134 A;}}{\\colortbl;\\red9;}\\f0\\b a\\u8364 ?\\bin3 "
      "}}}\\'b0\\'a1{\\i b}\\par c}";
  RandomNumbers numbers;
  // The text is cut off at each possible length, from nothing to the whole; here it is enough that
  // reading comes to an end.
  for (std::size_t length = 0; length <= sound.size(); ++length) read(sound.substr(0, length));
  for (int i = 0; i < 3000; ++i) {
    std::string damaged = sound;
    // Each change puts one of 16 bytes at a random place, among them the zero byte and \xFF. No
    // result may have more characters than the source has bytes.
    for (int changes = 0; changes < 3; ++changes)
      damaged[numbers() % damaged.size()] = "{}\\;'*09-bfup\0\xFF "[numbers() % 16];
    EXPECT_LE(read(damaged), static_cast<int>(sound.size()));
  }
  // Groups nested this deeply give 0, although an "a" comes before them. In the next line the
  // announced length goes far beyond the source, so the reading must stop at its end.
  EXPECT_EQ(read("{\\rtf1 a" + std::string(100'000, '{')), 0);
  EXPECT_EQ(read("{\\rtf1\\bin2147483647 a"), 0);
}

// Whatever the user and the owner do in between, each step can be undone and done again, marks and all.
TEST_F(RichEditControl, UndoesEachStepWithItsMarks) {
  RandomNumbers numbers;
  const auto random = [&](int count) { return static_cast<int>(numbers() % static_cast<unsigned>(count)); };
  const auto look = [&] {
    CHARRANGE selected;
    control.GetSel(selected);
    std::wstring marks = text() + L"|";
    for (int i = 0, size = static_cast<int>(text().size()); i < size; ++i) {
      CHARFORMAT2W format;
      control.SetSel(i, i + 1);
      control.GetSelectionCharFormat(format);
      marks += std::to_wstring(format.dwCookie);
    }
    // Reading the marks moves the selection, and the next step would act on the wrong place if it
    // weren't put back.
    control.SetSel(selected.cpMin, selected.cpMax);
    return marks;
  };
  for (int round = 0; round < 20; ++round) {
    control.SetWindowText(L"first");
    // Setting the whole text starts a new history, so undoing ends at "first".
    EXPECT_FALSE(control.CanUndo());
    std::vector<std::wstring> looks{look()};
    for (int step = 0; step < 30; ++step) {
      const int size = static_cast<int>(text().size());
      // The two ends may be equal or in reverse order, so empty and backward selections occur too.
      control.SetSel(random(size + 1), random(size + 1));
      CHARFORMAT2W mark{.dwMask = CFM_COOKIE, .dwCookie = static_cast<DWORD>(random(9))};
      switch (random(6)) {
        case 0:
          control.SendMessage(WM_CHAR, static_cast<WPARAM>(L'a' + random(26)));
          break;
        case 1:
          control.SendMessage(WM_CHAR, L'\b');
          break;
        case 2:
          control.SendMessage(WM_KEYDOWN, VK_DELETE);
          break;
        case 3:
          control.ReplaceSel(L"xyz", TRUE);
          break;
        case 4:
          control.SetSelectionCharFormat(mark);
          break;
        default:
          control.Clear();
          break;
      }
      // Steps without a visible effect aren't noted, so neighbours in looks always differ.
      if (look() != looks.back()) looks.push_back(look());
    }
    // A mark where it was already is a step that nobody sees.
    std::wstring seen = looks.back();
    const auto follow = [&](BOOL (CRichEditCtrl::*move)(), auto wanted, auto end) {
      // The first increment skips the state that is already on show. Then the moves go on until
      // the control refuses; those that change nothing are passed over, and each of the others
      // must lead to the next noted state. At the end none may be left. Undo walks the list
      // backwards, redo forwards.
      for (++wanted; (control.*move)();) {
        if (look() == seen) continue;
        seen = look();
        // This has to come before *wanted is read, since one step too many would read past the
        // end.
        ASSERT_NE(wanted, end);
        ASSERT_EQ(seen, *wanted++);
      }
      EXPECT_EQ(wanted, end);
    };
    follow(&CRichEditCtrl::Undo, looks.rbegin(), looks.rend());
    follow(&CRichEditCtrl::Redo, looks.begin(), looks.end());
  }
}

// Takes typed digits only, and puts an end to marks.
class Owner : public CWnd {
 public:
  CRichEditCtrl control;
  int changes = 0;

 protected:
  BOOL OnProtected(ENPROTECTED* notice, LRESULT* refuses) {
    // The mask names the cookie alone, so its 0 is set while the protection and the other formats
    // stay.
    CHARFORMAT2W plain{.dwMask = CFM_COOKIE};
    control.SetSelectionCharFormat(plain);
    *refuses = notice->msg == WM_CHAR && notice->wParam > L'9';
    return TRUE;
  }
  void OnChanged() { ++changes; }

  DECLARE_MESSAGE_MAP()
};
BEGIN_MESSAGE_MAP(Owner, CWnd)
ON_NOTIFY(EN_PROTECTED, 1, &Owner::OnProtected)
ON_EN_CHANGE(1, &Owner::OnChanged)
END_MESSAGE_MAP()

TEST_F(RichEditControl, AsksAboutProtectedText) {
  Owner owner;
  owner.Create(L"owner", L"", WS_POPUP, {}, nullptr, 0);
  // The id 1 has to match the one in the owner's map.
  owner.control.Create(0, {}, &owner, 1);
  CHARFORMAT2W format{.dwMask = CFM_PROTECTED | CFM_COOKIE | CFM_BACKCOLOR,
                      .dwEffects = CFE_PROTECTED,
                      .crBackColor = 0xBEBEBE,
                      .dwCookie = 5};
  // The format is the default before the text is set, so all three digits get the protection and
  // the mark 5.
  owner.control.SetDefaultCharFormat(format);
  owner.control.SetWindowText(L"123");
  const auto typeAt = [&](int from, int end, wchar_t character) {
    owner.control.SetSel(from, end);
    owner.control.SendMessage(WM_CHAR, static_cast<WPARAM>(character));
    CString text;
    owner.control.GetWindowText(text);
    return std::wstring(text);
  };
  EXPECT_EQ(typeAt(1, 2, L'7'), L"123");  // nobody to ask
  // From here on the owner is asked. Until now protected text simply refused the key.
  owner.control.SetEventMask(ENM_PROTECTED | ENM_CHANGE);
  // Typing directly behind the protected text asks as well, and the owner refuses the letter.
  EXPECT_EQ(typeAt(3, 3, L'a'), L"123");
  EXPECT_EQ(owner.changes, 0);
  EXPECT_EQ(typeAt(1, 2, L'7'), L"173");
  // The owner's change to the mark during the question doesn't count as a change of its own.
  EXPECT_EQ(owner.changes, 1);
  owner.control.SetSel(1, 2);
  owner.control.GetSelectionCharFormat(format);
  EXPECT_EQ(format.dwCookie, 0u);
  // What the owner did belongs to the step.
  EXPECT_EQ(owner.control.GetUndoName(), UID_TYPING);
  // One undo takes back the 7 and the owner's change to the mark, and nothing is left to undo.
  owner.control.Undo();
  EXPECT_FALSE(owner.control.CanUndo());
  owner.control.SetSel(0, -1);
  owner.control.GetSelectionCharFormat(format);
  EXPECT_EQ(format.dwCookie, 5u);
  // The bit is set only if the whole selection has the same mark, so all three digits have 5
  // again.
  EXPECT_TRUE(format.dwMask & CFM_COOKIE);
}

}  // namespace
