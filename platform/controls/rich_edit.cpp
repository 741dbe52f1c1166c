/*
 * Answers the messages that set, read and format the text of a rich edit. handle offers a message
 * to one group of handlers after another, and an empty optional passes it on, at last to Control.
 * Inside, a paragraph ends with a lone \r; plain brings foreign text into that form and publicText
 * turns it back. Places in messages count the inner form, so a break is one character there.
 */
#include "platform/controls/rich_edit.h"

#include "platform/strings/copy_text.h"
#include "strings/characters.h"

namespace {

constexpr COLORREF kNoShade = 0xFFFFFF;

}  // namespace

RichEdit::RichEdit(Window& window) : Control(window) {
  CHARFORMAT2W initial{.dwMask = CFM_SIZE | CFM_FACE | CFM_COLOR | CFM_CHARSET, .yHeight = 200};
  // The view's copy writes no null; the zeroed rest of the array ends the name.
  std::wstring_view(L"System").copy(initial.szFaceName, LF_FACESIZE);
  applyFormat(default_, initial);
}

std::wstring RichEdit::look() const {
  std::wstring seen = L"\"";
  text_.visitRuns([&](std::wstring_view text, const CHARFORMAT2W& format) {
    const bool isShaded = format.crBackColor != kNoShade;
    seen += (isShaded ? L"«" : L"") + std::wstring(text) + (isShaded ? L"»" : L"");
  });
  return seen + L"\"";
}

LRESULT RichEdit::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  std::optional<LRESULT> answer = handleText(message, wParam, lParam);
  if (!answer) answer = handleFormat(message, wParam, lParam);
  if (!answer) answer = handleSelecting(message, wParam, lParam);
  if (!answer) answer = handleEditing(message, wParam, lParam);
  if (!answer) answer = handleSteps(message);
  return answer ? *answer : Control::handle(message, wParam, lParam);
}

std::optional<LRESULT> RichEdit::handleText(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_SETTEXT:
      setText(plain(lParam ? reinterpret_cast<LPCWSTR>(lParam) : L"", default_));
      return TRUE;
    // Counts the added line feeds too, so that it agrees with WM_GETTEXT: "a\rb" has a length of
    // 4.
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(publicText(text_.text()).size());
    case WM_GETTEXT:
      if (wParam == 0) return 0;
      return static_cast<LRESULT>(
          text::copyTo(reinterpret_cast<LPWSTR>(lParam), wParam, publicText(text_.text())));
    case EM_GETTEXTRANGE:
      return getRange(*reinterpret_cast<const TEXTRANGEW*>(lParam));
    case EM_STREAMIN:
      return streamIn(static_cast<int>(wParam), *reinterpret_cast<EDITSTREAM*>(lParam));
    case EM_EXLIMITTEXT:
      limit_ = static_cast<std::size_t>(lParam);
      return 0;
    default:
      return std::nullopt;
  }
}

std::optional<LRESULT> RichEdit::handleFormat(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case EM_GETCHARFORMAT:
      return getFormat(static_cast<int>(wParam), *reinterpret_cast<CHARFORMAT2W*>(lParam));
    case EM_SETCHARFORMAT:
      setFormat(static_cast<int>(wParam), *reinterpret_cast<const CHARFORMAT2W*>(lParam));
      return TRUE;
    case EM_GETLANGOPTIONS:
      return languageOptions_;
    case EM_SETLANGOPTIONS:
      languageOptions_ = static_cast<DWORD>(lParam);
      return 1;
    case EM_SETEVENTMASK:
      return std::exchange(events_, static_cast<DWORD>(lParam));
    default:
      return std::nullopt;
  }
}

std::wstring RichEdit::publicText(std::wstring_view text) const {
  std::wstring result;
  for (const wchar_t c : text) {
    result += c;
    if (c == L'\r') result += L'\n';
  }
  return result;
}

RichText RichEdit::plain(std::wstring_view text, const CHARFORMAT2W& format) const {
  std::wstring own;
  // Both \r\n and a lone \n become one \r: "a\r\nb\nc" is kept as "a\rb\rc".
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == L'\n' && i > 0 && text[i - 1] == L'\r') continue;
    own += text[i] == L'\n' ? L'\r' : text[i];
  }
  RichText result;
  result.append(own, format);
  return result;
}

// What takes the place of a selection looks like its first character.
const CHARFORMAT2W& RichEdit::typingFormat() const {
  // A format chosen for the next typing wins. Otherwise a selection gives that of its first
  // character and a bare caret that of the character before it; at the start of the text the
  // default is left.
  if (chosen_) return *chosen_;
  const CHARFORMAT2W* near = hasSelection() ? text_.formatAt(start()) : text_.formatBefore(start());
  return near ? *near : default_;
}

DWORD RichEdit::getFormat(int scope, CHARFORMAT2W& format) const {
  const bool isOfText = scope == SCF_SELECTION && hasSelection();
  // The caller's whole structure is overwritten. For a selection the mask names the members on
  // which all its characters agree; the values of the others come from the first character.
  format = isOfText ? text_.commonFormat(start(), end()) : scope == SCF_SELECTION ? typingFormat() : default_;
  return format.dwMask;
}

void RichEdit::setFormat(int scope, const CHARFORMAT2W& format) {
  if (scope != SCF_SELECTION) return applyFormat(default_, format);
  if (hasSelection()) {
    // The change is made on a copy and goes through put, so that it can be undone. The length
    // stays the same, which keeps the selection's places right.
    RichText changed = text_.part(start(), end());
    changed.change(0, changed.size(), format);
    put(start(), end(), changed);
  } else {
    // Starts from the format in force, so that choosing bold and then italic gives both.
    CHARFORMAT2W chosen = typingFormat();
    applyFormat(chosen, format);
    chosen_ = chosen;
  }
}

// Nothing that was before can be undone.
void RichEdit::setText(RichText text) {
  // The text must be in place before select, which bounds the caret by its size.
  text_ = std::move(text);
  select({});
  done_.clear();
  undone_.clear();
  tellOfChange();
}

LRESULT RichEdit::getRange(const TEXTRANGEW& range) const {
  const std::size_t from = std::min(static_cast<std::size_t>(range.chrg.cpMin), text_.size());
  const std::size_t end = range.chrg.cpMax < 0 ? text_.size() : static_cast<std::size_t>(range.chrg.cpMax);
  // A cpMax below cpMin would wrap around when subtracted; with 5 and 3 the count becomes 0
  // instead. The caller's buffer needs room for the null as well.
  const std::size_t copied = text_.text().copy(range.lpstrText, std::max(end, from) - from, from);
  range.lpstrText[copied] = L'\0';
  return static_cast<LRESULT>(copied);
}

LRESULT RichEdit::streamIn(int format, EDITSTREAM& stream) {
  std::string source;
  BYTE buffer[4096];
  // The count starts above zero just to enter the loop; the callback then sets it, and 0 ends the
  // stream. After an error, what has arrived so far is still read, and dwError stays for the
  // caller.
  for (LONG count = sizeof buffer; count > 0;) {
    stream.dwError = stream.pfnCallback(stream.dwCookie, buffer, sizeof buffer, &count);
    if (stream.dwError) break;
    source.append(reinterpret_cast<const char*>(buffer), static_cast<std::size_t>(count));
  }
  const auto read = format == SF_RTF ? readRichText(source, default_)
                                     : std::optional(plain(text::fromAnsi(source), default_));
  // Rich text that can't be read leaves the control empty.
  setText(read.value_or(RichText()));
  return static_cast<LRESULT>(text_.size());
}
