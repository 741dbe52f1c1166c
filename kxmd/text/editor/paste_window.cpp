/*
 * Translates between the editor's fragments and the clipboard or a file, with two rich edit
 * controls as interpreters. For copying, fragments become runs of formatted text in one control,
 * which then copies them. For pasting, the other control takes in the foreign text, and
 * richEditToFragments cuts it into runs of one format each. prepare has to come first on either
 * way, since it empties the control and sets the default look that the runs are compared with.
 */
#include "text/editor/paste_window.h"

#include <limits>
#include <memory>

#include "access/clipboard_access.h"
#include "access/display_scale.h"
#include "dialogs/rich_edit_runs.h"
#include "text/editor/rich_text_format.h"
#include "text/model/codes.h"
#include "text/model/contents_text.h"
#include "text/model/copied_range.h"
#include "text/model/text_editor.h"
#include "win/controls.h"
#include "win/file_stream.h"

namespace {

void create(CRichEditCtrl& control, CWnd* parent, int left, UINT id) {
  constexpr int kWidth = 40, kHeight = 30;
  control.Create(WS_VISIBLE | WS_BORDER | ES_MULTILINE | ES_WANTRETURN,
                 {scaleForDpi(left), 0, scaleForDpi(left + kWidth), scaleForDpi(kHeight)}, parent, id);
  // Rich edit controls have a limit on their text by default, which a long text could exceed.
  control.LimitText(std::numeric_limits<int>::max());
  // Characters keep the fonts that they are given.
  const auto options = static_cast<DWORD>(control.SendMessage(EM_GETLANGOPTIONS));
  control.SendMessage(EM_SETLANGOPTIONS, 0, options & ~IMF_AUTOFONT);
}

void append(CRichEditCtrl& control, const std::wstring& text, CHARFORMAT2W& format) {
  // A change of look before any text has been gathered arrives here with an empty run and adds
  // nothing.
  if (text.empty()) return;
  control.SetSel(-1, -1);
  CHARRANGE before, behind;
  control.GetSel(before);
  control.ReplaceSel(text.c_str());
  control.GetSel(behind);
  // The caret's places before and after the insertion bound the new text in the control's own
  // count, which may differ from the length of the string where breaks are converted.
  control.SetSel(before.cpMin, behind.cpMax);
  control.SetSelectionCharFormat(format);
}

// Gives the text that other programs get for one fragment. Field continuations give nothing,
// stacks their unescaped text, and the measurement mark the given value unless that is empty.
// Among characters, ends of paragraphs and mask breaks become a carriage return and hard spaces an
// ideographic space. The rest read as drawn, or as their source when nothing is drawn for them.
std::wstring asForeignText(const TextEditorFragment& fragment, const KxString& measurement) {
  if (fragment.kind() == TextEditorFragment::kFieldContinuation) return {};
  if (fragment.stack()) return unescapedStackText(fragment.text().view());
  if (fragment.kind() == TextEditorFragment::kKeptCode)
    return std::wstring(fragment.text() == kMeasurementMark && !measurement.isEmpty()
                            ? measurement.view()
                            : fragment.text().view());
  if (fragment.kind() != TextEditorFragment::kCharacter) return std::wstring(fragment.text().view());
  if (fragment.endsParagraph() || fragment.isCharacter(kMaskBreak)) return L"\r";
  if (fragment.isCharacter(kHardSpace)) return L"\u3000";
  const auto drawn = drawnCharacter(fragment.text());
  return drawn ? std::wstring(1, *drawn) : std::wstring(fragment.text().view());
}

// Other programs end each paragraph so, but the control takes the last of them for the end of the text.
bool endsWithBreak(std::string_view richSource) {
  const auto has = [&](std::string_view part) { return richSource.find(part) != richSource.npos; };
  constexpr std::string_view kOfControls[] = {"\\ansicpg", "\\deflang", "\\nouicompat", "\\viewkind"};
  // Two of the four control words are enough to tell the control's own kind of source: with
  // \ansicpg and \viewkind the answer is false, with \ansicpg alone it can be true. An empty
  // source has no \par and answers false.
  return has("\\par ") && !has("\\generator Riched20") &&
         std::count_if(std::begin(kOfControls), std::end(kOfControls), has) < 2;
}

ForeignText::Script scriptOf(const CHARFORMAT2W& format) {
  if (format.dwEffects & CFE_SUPERSCRIPT) return ForeignText::Script::Upper;
  return format.dwEffects & CFE_SUBSCRIPT ? ForeignText::Script::Lower : ForeignText::Script::None;
}

// Called by the control for each block of a stream. A failed read gives a short count and still
// returns 0, so importFile has to look at the file's error flag itself.
DWORD readFile(std::uintptr_t file, BYTE* bytes, LONG most, LONG* count) {
  *count = static_cast<LONG>(
      std::fread(bytes, 1, static_cast<std::size_t>(most), reinterpret_cast<std::FILE*>(file)));
  return 0;
}

}  // namespace

CPasteWnd::CPasteWnd(CWnd* owner) {
  constexpr int kWidth = 90, kHeight = 30;
  if (!Create(L"KSTX::PasteWindows", L"", WS_POPUP, {0, 0, scaleForDpi(kWidth), scaleForDpi(kHeight)}, owner,
              0))
    return;
  create(copyControl_, this, 0, 1025);
  create(pasteControl_, this, 50, 1026);
  // Taken before prepare first changes a default, because its size is the unit for all later
  // conversions, in both controls.
  pasteControl_.GetDefaultCharFormat(defaultFormat_);
}

CPasteWnd::~CPasteWnd() = default;

void CPasteWnd::prepare(CRichEditCtrl& control, const TextEditorCharAttributes& look) {
  CHARFORMAT2W format = defaultFormat_;
  // The look's own height serves as reference, so the ratio is 1 and the look gets the control's
  // usual size, whatever its height in the drawing.
  attributesToCharFormat(look, look.height(), defaultFormat_.yHeight, format);
  control.SetWindowText(L"");
  control.SetDefaultCharFormat(format);
}

bool CPasteWnd::copySelection(const TextEditor& model, const KxString& measurement) {
  prepare(copyControl_, *model.firstInternedAttributes());
  const double height = model.mtext()->textHeight();
  const TextEditorCharAttributes* look = nullptr;
  CHARFORMAT2W format;
  std::wstring run;
  for (const TextEditorLocation& at : CopiedRange(model).places) {
    const TextEditorFragment& fragment = *at.getFragment();
    // Looks are compared by address. Fragments without attributes join the run at hand.
    if (fragment.attributes() && fragment.attributes() != look) {
      append(copyControl_, std::exchange(run, {}), format);
      look = fragment.attributes();
      format = defaultFormat_;
      attributesToCharFormat(*look, height, defaultFormat_.yHeight, format);
    }
    run += asForeignText(fragment, measurement);
  }
  // The loop writes a run when the next look begins, so the last one is still waiting here.
  append(copyControl_, run, format);
  copyControl_.SetSel(0, -1);
  copyControl_.Copy();
  // Copy reports no result, so the owner of the clipboard has to show whether it worked.
  return GetClipboardOwner() == copyControl_.m_hWnd;
}

ForeignText CPasteWnd::richEditToFragments(const TextEditor& model, const TextEditorCharAttributes& look,
                                           std::string_view richSource) {
  ForeignText result;
  const auto add = [&](const TextEditorCharAttributes& attributes) {
    return result.attributes.append(std::make_unique<TextEditorCharAttributes>(attributes));
  };
  CHARFORMAT2W usual;
  pasteControl_.GetDefaultCharFormat(usual);
  CString text;
  const int size = pasteControl_.GetTextRange(0, -1, text);
  for (int from = 0; from < size;) {
    CHARFORMAT2W format;
    const int end = endOfRun(pasteControl_, from, size, format);
    const ForeignText::Script script = scriptOf(format);
    // This mask covers both the raised and the lowered effect. The script is kept apart, so a
    // raised run that is otherwise plain still equals the usual format below.
    format.dwEffects &= ~CFM_SUPERSCRIPT;
    TextEditorCharAttributes attributes = look;
    // A run in the default format takes the given look as it is, which keeps what a character
    // format can't express. Other runs start from the text's first attributes and take over what
    // their format says.
    if (!(format == usual)) {
      attributes = *model.firstInternedAttributes();
      charFormatToAttributes(format, defaultFormat_.yHeight, attributes);
    }
    result.append(
        std::wstring_view(text).substr(static_cast<std::size_t>(from), static_cast<std::size_t>(end - from)),
        add(attributes), script);
    from = end;
  }
  // The added break takes the look of the last run, so an empty result gets none.
  if (endsWithBreak(richSource) && !result.runs.empty()) result.append(L"\r", result.runs.back().look);
  return result;
}

ForeignText CPasteWnd::readClipboard(const TextEditor& model, const TextEditorCharAttributes& look,
                                     std::string_view richSource) {
  prepare(pasteControl_, look);
  pasteControl_.Paste();
  return richEditToFragments(model, look, richSource);
}

std::optional<ForeignText> CPasteWnd::importFile(const KxString& path, const TextEditor& model,
                                                 const TextEditorCharAttributes& look) {
  const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(_wfopen(path, L"rb"), std::fclose);
  if (!file) return {};
  prepare(pasteControl_, look);
  EDITSTREAM stream{reinterpret_cast<std::uintptr_t>(file.get()), 0, readFile};
  // Tried as rich text first. When that yields no characters, the file is read again from its
  // start as plain text.
  if (pasteControl_.StreamIn(SF_RTF, stream) == 0) {
    std::rewind(file.get());
    pasteControl_.StreamIn(SF_TEXT, stream);
  }
  if (std::ferror(file.get())) return {};
  // No source is passed, so no closing break is added to a file's text.
  return richEditToFragments(model, look, {});
}
