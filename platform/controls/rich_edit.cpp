#include "platform/controls/rich_edit.h"

#include <cstring>

#include "strings/characters.h"
#include "strings/utf16.h"
#include "win/clipboard_formats.h"

namespace {

std::string bytesOf(UINT format) {
  const HGLOBAL memory = GetClipboardData(format);
  if (!memory) return {};
  std::string bytes(static_cast<const char*>(GlobalLock(memory)), GlobalSize(memory));
  GlobalUnlock(memory);
  return bytes;
}

void put(UINT format, std::string_view bytes) {
  const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
  std::memcpy(GlobalLock(memory), bytes.data(), bytes.size());
  GlobalUnlock(memory);
  if (!SetClipboardData(format, memory)) GlobalFree(memory);
}

std::string upToNull(std::string bytes) {
  bytes.resize(std::min(bytes.find('\0'), bytes.size()));
  return bytes;
}

}  // namespace

RichEdit::RichEdit(Window& window) : Control(window) {
  CHARFORMAT2W initial{.dwMask = CFM_SIZE | CFM_FACE | CFM_COLOR | CFM_CHARSET, .yHeight = 200};
  std::wstring_view(L"System").copy(initial.szFaceName, LF_FACESIZE);
  applyFormat(default_, initial);
}

LRESULT RichEdit::handle(UINT message, WPARAM wParam, LPARAM lParam) {
  switch (message) {
    case WM_SETTEXT:
      text_ = plain(lParam ? reinterpret_cast<LPCWSTR>(lParam) : L"", default_);
      start_ = end_ = 0;
      return TRUE;
    case WM_GETTEXTLENGTH:
      return static_cast<LRESULT>(publicText(text_.text()).size());
    case WM_GETTEXT: {
      if (wParam == 0) return 0;
      const auto buffer = reinterpret_cast<LPWSTR>(lParam);
      const std::size_t copied = publicText(text_.text()).copy(buffer, wParam - 1);
      buffer[copied] = L'\0';
      return static_cast<LRESULT>(copied);
    }
    case EM_REPLACESEL:
      replaceSelection(reinterpret_cast<LPCWSTR>(lParam));
      return 0;
    case EM_EXGETSEL:
      *reinterpret_cast<CHARRANGE*>(lParam) = {static_cast<LONG>(start_), static_cast<LONG>(end_)};
      return 0;
    case EM_EXSETSEL:
      select(*reinterpret_cast<const CHARRANGE*>(lParam));
      return static_cast<LRESULT>(end_);
    case EM_EXLIMITTEXT:
      limit_ = static_cast<std::size_t>(lParam);
      return 0;
    case EM_GETCHARFORMAT:
      return getFormat(static_cast<int>(wParam), *reinterpret_cast<CHARFORMAT2W*>(lParam));
    case EM_SETCHARFORMAT:
      setFormat(static_cast<int>(wParam), *reinterpret_cast<const CHARFORMAT2W*>(lParam));
      return TRUE;
    case EM_STREAMIN:
      return streamIn(static_cast<int>(wParam), *reinterpret_cast<EDITSTREAM*>(lParam));
    case EM_GETLANGOPTIONS:
      return languageOptions_;
    case EM_SETLANGOPTIONS:
      languageOptions_ = static_cast<DWORD>(lParam);
      return 1;
    case WM_COPY:
      copy();
      return 0;
    case WM_PASTE:
      paste();
      return 0;
    default:
      return Control::handle(message, wParam, lParam);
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
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == L'\n' && i > 0 && text[i - 1] == L'\r') continue;
    own += text[i] == L'\n' ? L'\r' : text[i];
  }
  RichText result;
  result.append(own, format);
  return result;
}

void RichEdit::select(const CHARRANGE& range) {
  const auto bounded = [&](LONG at) {
    return at < 0 ? text_.size() : std::min(static_cast<std::size_t>(at), text_.size());
  };
  std::tie(start_, end_) = std::minmax({bounded(range.cpMin), bounded(range.cpMax)});
}

const CHARFORMAT2W& RichEdit::typingFormat() const {
  const CHARFORMAT2W* before = text_.formatBefore(start_);
  return before ? *before : default_;
}

void RichEdit::replaceSelection(std::wstring_view with) { replaceSelection(plain(with, typingFormat())); }

void RichEdit::replaceSelection(const RichText& with) {
  const std::size_t room = limit_ - std::min(limit_, text_.size() - (end_ - start_));
  const RichText taken = with.size() > room ? with.part(0, room) : with;
  if (end_ == text_.size()) {
    text_.replace(start_, end_, L"", default_);
    text_.append(taken);
  } else {
    RichText result = text_.part(0, start_);
    result.append(taken);
    result.append(text_.part(end_, text_.size()));
    text_ = std::move(result);
  }
  start_ = end_ = start_ + taken.size();
}

DWORD RichEdit::getFormat(int scope, CHARFORMAT2W& format) const {
  const bool isOfText = scope == SCF_SELECTION && start_ < end_;
  format = isOfText ? text_.commonFormat(start_, end_) : scope == SCF_SELECTION ? typingFormat() : default_;
  return format.dwMask;
}

void RichEdit::setFormat(int scope, const CHARFORMAT2W& format) {
  if (scope == SCF_SELECTION)
    text_.change(start_, end_, format);
  else
    applyFormat(default_, format);
}

LRESULT RichEdit::streamIn(int format, EDITSTREAM& stream) {
  std::string source;
  BYTE buffer[4096];
  for (LONG count = sizeof buffer; count > 0;) {
    stream.dwError = stream.pfnCallback(stream.dwCookie, buffer, sizeof buffer, &count);
    if (stream.dwError) break;
    source.append(reinterpret_cast<const char*>(buffer), static_cast<std::size_t>(count));
  }
  const auto read = format == SF_RTF ? readRichText(source, default_)
                                     : std::optional(plain(text::fromAnsi(source), default_));
  text_ = read.value_or(RichText());
  start_ = end_ = 0;
  return static_cast<LRESULT>(text_.size());
}

void RichEdit::copy() const {
  if (start_ == end_ || !OpenClipboard(window_.handle)) return;
  EmptyClipboard();
  const RichText selected = text_.part(start_, end_);
  const std::string rich = writeRichText(selected);
  put(RegisterClipboardFormatW(CF_RTF), {rich.c_str(), rich.size() + 1});
  const std::u16string plain = text::toUtf16(publicText(selected.text()));
  put(CF_UNICODETEXT, {reinterpret_cast<const char*>(plain.c_str()), (plain.size() + 1) * sizeof(char16_t)});
  CloseClipboard();
}

void RichEdit::paste() {
  if (!OpenClipboard(window_.handle)) return;
  const std::string rich = upToNull(bytesOf(RegisterClipboardFormatW(CF_RTF)));
  const std::string bytes = bytesOf(CF_UNICODETEXT);
  CloseClipboard();
  if (const auto read = readRichText(rich, default_)) return replaceSelection(*read);
  std::u16string units(bytes.size() / sizeof(char16_t), u'\0');
  std::memcpy(units.data(), bytes.data(), units.size() * sizeof(char16_t));
  replaceSelection(text::fromUtf16(units.substr(0, units.find(u'\0'))));
}
