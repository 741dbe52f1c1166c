/*
 * Builds field codes at random from fragments and brings them into drawings in three ways: as
 * stored fields, typed into the dialog's boxes and pasted from the clipboard. The commands that
 * update, list, edit, save and open then have to get through them. Since nobody can foretell which
 * windows a random code leaves open, finish() answers whatever asks until no command is active.
 * The last test isn't random: it nests fields that double their text and checks that the length
 * stays bounded.
 */
#include <cstring>

#include "host/kxcore/command_line.h"
#include "kxcore/main_frame.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/strings/utf16_bytes.h"
#include "platform/user/steps.h"
#include "tests/loaded/fields/field_dialog_test.h"
#include "tests/support/random_numbers.h"
#include "win/clipboard.h"
#include "win/clipboard_formats.h"

namespace {

// The pieces are joined without regard to each other, so brackets, quotes and field marks open and
// close in any order. Whole marks such as index 0 stand among the halves so that some codes get
// past the first parsing.
constexpr const wchar_t* kPieces[] = {
    L"%<", L">%", L"%", L"\\", L"\"", L"(", L")", L"[", L"]", L",", L"+", L"-", L"*", L"/", L"^", L" ", L".",
    // placeholders
    L"%<\\_ObjId ", L"%<\\_FldPtr ", L"%<\\_FldIdx ", L"%<\\_FldIdx 0>%", L"%<\\_FldIdx 1>%",
    L"%<\\_FldIdx 99999999999>%", L"%<\\AcVar Title>%", L"%<\\AcExpr (",
    // what evaluators are asked for
    L"Object(", L").", L"TextString", L"Area", L"Name", L"Parameter(", L"?BlockRefId,1", L"Table(",
    L"Evaluate(", L"Sum(A1:B2)", L"Average(", L"A1", L"ZZZZZ99999999", L"1e999", L"0", L"$(", L"Title",
    L"CustomDP.", L"Lisp.pi", L"Date", L"SaveDate", L"Filename", L"PlotScale", L"textsize", L"lastpoint",
    L"angbase", L"Sheet.", L"?Sheet.Title", L"Database(\"", L"\").SheetSet(\"", L"\").Component(\"",
    L"\\href \"", L"##", L"#0\"",
    // formats
    L" \\f \"", L"%lu4", L"%lu5", L"%pr999999999", L"%au1", L"%zs15", L"%ct8[", L"%ct4%qf1 SQ. FT.", L"%ps[",
    L"%th0", L"%ds0", L"%ds55555", L"%ls9999999", L"%pt0", L"%.99999999f", L"%*d", L"%s%s%n", L"%-999999s",
    L"%tc4", L"%fn7", L"%by3", L"%lw2", L"%bl9", L"%en9", L"%sn", L"%#x", L"yyyy-MM-dd",
    // contents of a text
    L"\\P", L"{\\H9x;", L"\n", L"\x1", L"\xFFFF", L"标题"};

// Beginnings that send a code to a particular evaluator. The last one already opens a parenthesis,
// which only a chance piece closes.
constexpr const wchar_t* kEvaluators[] = {L"\\AcVar ", L"\\AcExpr ", L"\\AcDiesel ", L"\\AcSm ",
                                          L"\\AcObjProp Object("};

// Codes that nobody sane would write, in drawings from elsewhere and typed by the user. More of them:
// --gtest_shuffle --gtest_repeat=N.
class HostileFields : public FieldDialogTest {
 protected:
  // Rounds for each of the random tests, every one with new codes.
  static constexpr int kTrials = 10;

  // Gives 0 to limit - 1, as the distribution includes both ends. The limit must be at least 1.
  int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(random_); }
  // The list must not be empty; number() checks texts_ for that reason. Returns a reference into
  // the list, not a copy.
  template <typename List>
  const auto& any(const List& list) {
    return std::data(list)[below(static_cast<int>(std::size(list)))];
  }

  // Any at all, that of an object, or the place of a field in memory.
  std::wstring number() {
    // One in four is any 64-bit number, one in four the address of a field that exists, and half
    // are ids of texts made so far, or 1 as long as there are none.
    switch (below(4)) {
      case 0:
        return text::format(L"%u", std::uniform_int_distribution<std::uint64_t>()(random_));
      case 1:
        return text::format(L"%u", reinterpret_cast<std::uintptr_t>(living_.get()));
      default:
        return texts_.empty() ? L"1" : text::format(L"%u", any(texts_).number());
    }
  }

  // Joins up to the given number of draws, possibly none. One draw in five is a number with a
  // closing mark, to complete an opening one before it. One in fifty is repeated 3000 times: a
  // two-character piece then makes 6000 characters.
  std::wstring pieces(int most) {
    std::wstring all;
    for (int i = below(most + 1); i > 0; --i) {
      const std::wstring one = below(5) == 0 ? number() + L">%" : any(kPieces);
      const int times = below(50) == 0 ? 3000 : 1;
      for (int n = 0; n < times; ++n) all += one;
    }
    return all;
  }

  std::wstring anyCode() {
    // One code in eight has no evaluator in front.
    const std::wstring code = (below(8) == 0 ? L"" : any(kEvaluators)) + pieces(8);
    // A third get a format. Its own pieces may hold a quote too, and so end it early.
    return below(3) == 0 ? code + L" \\f \"" + pieces(4) + L"\"" : code;
  }

  // Children are made first, because the parent takes them over. Each field has up to two, and
  // those at depth 4 none, so a tree has at most 1 + 2 + 4 + 8 + 16 = 31 fields.
  KxDbObjectPointer<KxDbField> anyField(int depth = 0) {
    std::vector<KxDbObjectPointer<KxDbField>> inner;
    for (int i = depth < 4 ? below(3) : 0; i > 0; --i) inner.push_back(anyField(depth + 1));
    return makeField(anyCode(), std::move(inner));
  }

  // Goes on with whatever asks for it: agrees to the field once, then places it or leaves what is open.
  void finish(std::initializer_list<std::wstring> steps, bool isPlacing = false) {
    bool isConfirmed = false, isEscape = false;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      // No further step once the command has ended, or the loop would go on for ever.
      if (!host.commandLine.isCommandActive()) return std::nullopt;
      const HWND window = GetActiveWindow();
      // The dialog may refuse a code and stay open. Only the first answer is OK; from then on it
      // is left with Esc.
      if (controlOf(window, 40073)) return std::exchange(isConfirmed, true) ? L"!esc" : kOk;
      // Without another window in front, the command is taken to wait for the place of the text.
      if (isPlacing) return !IsWindow(window) || window == kdsw_kstxMainWnd() ? L"10,10" : L"!esc";
      // Takes turns, since what one key doesn't close the other may.
      isEscape = !isEscape;
      return isEscape ? L"!esc" : L"!key ctrl+enter";
    };
    for (const std::wstring& step : steps) host.machine.user.does(step);
    host.commandLine.run();
    // The function refers to the flags above, which end with this call.
    host.machine.user.more = nullptr;
  }

  static void putOnClipboard(const std::wstring& text) {
    const std::string bytes = text::toUtf16Bytes(text);
    // The clipboard takes movable memory, which has to be locked to get an address to copy to.
    const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
    std::memcpy(GlobalLock(memory), bytes.data(), bytes.size());
    GlobalUnlock(memory);
    OpenClipboard(nullptr);
    EmptyClipboard();
    SetClipboardData(CF_UNICODETEXT, memory);
    CloseClipboard();
  }

  // Counts the contents with their formatting codes, and gives 0 if the id doesn't open as a text.
  static std::size_t lengthOf(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbMText> text(id);
    return text ? text->contents().view().size() : 0;
  }

  RandomNumbers random_;
  // Ids of the texts in the drawing at hand, from which number() draws.
  std::vector<KxDbObjectId> texts_;
  // Belongs to no drawing. It only has to live as long as the test, so that its address in a code
  // leads to a real field.
  const KxDbObjectPointer<KxDbField> living_{new KxDbField};
};

TEST_F(HostileFields, StoredInADrawingEndAsText) {
  for (int trial = 0; trial < kTrials; ++trial) {
    type({L"new"});
    // These ids belong to the drawing that the round before has closed.
    texts_.clear();
    // The code is made before its text joins the list, so it can name the texts before it but not
    // itself.
    for (int i = 0; i < 4; ++i) texts_.push_back(addText(L"<%<\\_FldIdx 0>%" + pieces(2), anyField()));
    const std::wstring name = text::format(L"hostile%d", trial);
    type({L"updatefield", L"all", L"", L"regen", L"list", L"all", L"", L"qsave", name.c_str(), L"!click ok"});
    finish({L"ddedit", L"last", L"!key home", L"!key right", L"!key shift+right", L"!key ctrl+f"});
    // Opened from the file once more, as a code may read differently after it was written and read
    // back.
    type({L"qsave", L"close", L"open", name.c_str(), L"!click ok", L"updatefield", L"all", L"", L"qsave",
          L"close"});
    host.machine.transcript.clear();
  }
}

TEST_F(HostileFields, TypedByTheUserEndAsText) {
  // The formula stands here twice and so gets two rounds in six.
  const struct {
    const wchar_t* category;
    const wchar_t* name;
    const wchar_t* box;
  } boxes[] = {{L"其他", L"Diesel 表达式", L"40201"},
               {L"日期和时间", L"日期", L"40114"},
               {L"图纸集", L"CurrentSheetCustom", L"40096"},
               {L"已链接", L"超链接", L"40211"},
               {L"对象", L"公式", L"40147"},
               {L"对象", L"公式", L"40147"}};
  for (int trial = 0; trial < kTrials; ++trial) {
    const auto& box = any(boxes);
    finish({L"field", std::wstring(L"!set 40071 ") + box.category, std::wstring(L"!set 40072 ") + box.name,
            std::wstring(L"!set ") + box.box + L" " + anyCode()},
           true);
    finish({L"-mtext", L"0,0", L"@50,10", L"x", L""});
    // One code stands bare and one between field marks, so that the paste brings plain text as
    // well as a field.
    putOnClipboard(anyCode() + L"%<" + anyCode() + L">%");
    finish({L"ddedit", L"last", L"!key ctrl+v", L"!key ctrl+a", L"!key ctrl+f", L"!key ctrl+enter"});
    host.machine.transcript.clear();
  }
  type({L"updatefield", L"all", L""});
  // The transcript was cleared after the last round, so this message comes from the update just
  // before.
  EXPECT_NE(shown().find(L"个字段"), std::wstring::npos);
}

// Each shows the one before it twice.
TEST_F(HostileFields, DontGrowWithoutEnd) {
  // A number with a hundred decimals has at least 102 characters. Doubled 14 times, it would come
  // to 102 * 16384, over 1.6 million.
  KxDbObjectPointer<KxDbField> nested = makeField(L"\\AcVar textsize \\f \"%.100f\"");
  for (int i = 0; i < 14; ++i) {
    std::vector<KxDbObjectPointer<KxDbField>> inner;
    inner.push_back(std::move(nested));
    nested = makeField(L"\\AcDiesel %<\\_FldIdx 0>%%<\\_FldIdx 0>%", std::move(inner));
  }
  texts_.push_back(addText(L"%<\\_FldIdx 0>%", std::move(nested)));
  for (int i = 0; i < 14; ++i) {
    // Doubles again from text to text, now through the contents of other objects. The doubled
    // percent signs are for text::format only; the codes that don't pass through it have single
    // ones.
    const std::wstring before =
        text::format(L"\\AcObjProp Object(%%<\\_ObjId %u>%%).TextString", texts_.back().number());
    texts_.push_back(addText(L"x%<\\_FldIdx 0>%%<\\_FldIdx 0>%", makeField(before)));
  }
  type({L"updatefield", L"all", L""});
  for (const KxDbObjectId& id : texts_) EXPECT_LT(lengthOf(id), 250'000u);
}

}  // namespace
