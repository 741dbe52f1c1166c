/*
 * Turns keys, the mouse and selection messages into places of the anchor and the caret. Lines end
 * at \r alone and don't wrap, and characters sit in a grid of fixed cells, from which placeAt
 * reckons. Moves go through select or moveCaret, which keep both places within the text and drop
 * the format chosen for typing. Keys that change the text go on to replaceSelection, the clipboard
 * messages or the undo steps.
 */
#include <algorithm>
#include <sstream>

#include "platform/controls/rich_edit.h"
#include "win/context_menu.h"
#include "win/dialog.h"

namespace {

constexpr LONG kCharacterWidth = 8, kLineHeight = 16;

}  // namespace

std::optional<LRESULT> RichEdit::handleSelecting(UINT message, WPARAM wParam, LPARAM lParam) {
  const POINT at{GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
  switch (message) {
    // Given in order, so it doesn't tell at which end the caret is.
    case EM_EXGETSEL:
      *reinterpret_cast<CHARRANGE*>(lParam) = {static_cast<LONG>(start()), static_cast<LONG>(end())};
      return 0;
    case EM_SETSEL:
      select({static_cast<LONG>(wParam), static_cast<LONG>(lParam)});
      return 0;
    case EM_EXSETSEL:
      select(*reinterpret_cast<const CHARRANGE*>(lParam));
      return static_cast<LRESULT>(end());
    case WM_GETDLGCODE:
      return DLGC_HASSETSEL | DLGC_WANTCHARS |
             (window_.style & ES_WANTRETURN && wParam == VK_RETURN ? DLGC_WANTALLKEYS : 0);
    case WM_KEYDOWN:
      // A key without a meaning here gives no answer, so handle offers it to the next handlers.
      return pressKey(static_cast<int>(wParam)) ? std::optional<LRESULT>(0) : std::nullopt;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
      SetFocus(window_.handle);
      moveCaret(placeAt(at), GetKeyState(VK_SHIFT) < 0);
      return 0;
    case WM_MOUSEMOVE:
      if (wParam & MK_LBUTTON) moveCaret(placeAt(at), true);
      return 0;
    case WM_RBUTTONUP: {
      // WM_CONTEXTMENU takes its place on the screen, not in the window.
      POINT onScreen = at;
      ClientToScreen(window_.handle, &onScreen);
      SendMessageW(window_.handle, WM_CONTEXTMENU, reinterpret_cast<WPARAM>(window_.handle),
                   MAKELPARAM(onScreen.x, onScreen.y));
      return 0;
    }
    default:
      return std::nullopt;
  }
}

void RichEdit::select(const CHARRANGE& range) {
  const auto bounded = [&](LONG at) {
    // A negative place means the end of the text: {0, -1} selects all, {-1, -1} puts the caret at
    // the end.
    return at < 0 ? text_.size() : std::min(static_cast<std::size_t>(at), text_.size());
  };
  anchor_ = bounded(range.cpMin);
  caret_ = bounded(range.cpMax);
  chosen_.reset();
}

void RichEdit::moveCaret(std::size_t to, bool selects) {
  // A place past the end is cut back, so callers may pass caret_ + 1. Going back they must stop at
  // 0 themselves, as the place is unsigned.
  caret_ = std::min(to, text_.size());
  if (!selects) anchor_ = caret_;
  chosen_.reset();
}

std::size_t RichEdit::lineStart(std::size_t place) const {
  // The search starts before the place, so a caret at a break belongs to the line which that break
  // ends: in "ab\rcd" place 2 gives 0 and place 3 gives 3. At 0 the subtraction would wrap around
  // and search the whole text.
  const std::size_t before = place == 0 ? std::wstring::npos : text_.text().rfind(L'\r', place - 1);
  return before == std::wstring::npos ? 0 : before + 1;
}

std::size_t RichEdit::lineEnd(std::size_t place) const {
  return std::min(text_.text().find(L'\r', place), text_.size());
}

// The same column in the line above or below; the caret's own place in the first and the last line.
std::size_t RichEdit::placeBesideLine(int step) const {
  const std::size_t first = lineStart(caret_), last = lineEnd(caret_);
  if (step < 0 ? first == 0 : last == text_.size()) return caret_;
  // first - 1 is the break that ends the line above.
  const std::size_t line = step < 0 ? lineStart(first - 1) : last + 1;
  // A shorter line stops the caret at its end: in "abcd\rx" going down from place 3 leads to 6,
  // not 8.
  return std::min(line + caret_ - first, lineEnd(line));
}

std::size_t RichEdit::placeAt(const POINT& point) const {
  std::size_t line = 0;
  // Points below the text fall in the last line, those above it in the first. The point 20, 40
  // means row 2, column 2.
  for (LONG row = point.y / kLineHeight; row > 0 && lineEnd(line) < text_.size(); --row)
    line = lineEnd(line) + 1;
  const LONG column = std::max(point.x, LONG{0}) / kCharacterWidth;
  return std::min(line + static_cast<std::size_t>(column), lineEnd(line));
}

bool RichEdit::pressKey(int key) {
  const bool selects = GetKeyState(VK_SHIFT) < 0, isCommand = GetKeyState(VK_CONTROL) < 0;
  const auto goesTo = [&](std::size_t place) {
    moveCaret(place, selects);
    return true;
  };
  switch (key) {
    case VK_LEFT:
      // Without Shift an arrow first collapses a selection to its edge on that side.
      return goesTo(hasSelection() && !selects ? start() : caret_ - (caret_ > 0));
    case VK_RIGHT:
      return goesTo(hasSelection() && !selects ? end() : caret_ + 1);
    case VK_UP:
      return goesTo(placeBesideLine(-1));
    case VK_DOWN:
      return goesTo(placeBesideLine(1));
    case VK_HOME:
      return goesTo(isCommand ? 0 : lineStart(caret_));
    case VK_END:
      return goesTo(isCommand ? text_.size() : lineEnd(caret_));
    case VK_PRIOR:
      return goesTo(0);
    case VK_NEXT:
      return goesTo(text_.size());
    case VK_DELETE:
      // The reach of 1 takes the character behind the caret when nothing is selected.
      replaceSelection({UID_DELETE, WM_KEYDOWN, VK_DELETE, 0, 1});
      return true;
    default:
      break;
  }
  // From here on letters count only with Ctrl; without it they are left to come as WM_CHAR.
  if (!isCommand) return false;
  switch (key) {
    case 'A':
      select({0, -1});
      return true;
    case 'C':
      copy();
      return true;
    case 'X':
      handle(WM_CUT, 0, 0);
      return true;
    case 'V':
      handle(WM_PASTE, 0, 0);
      return true;
    case 'Z':
      goBack();
      return true;
    case 'Y':
      goForward();
      return true;
    default:
      return false;
  }
}

std::function<void()> RichEdit::action(std::wstring_view verb, const std::wstring& argument) {
  const HWND handle = window_.handle;
  if (verb == L"rclick") return [handle] { SendMessageW(handle, WM_RBUTTONUP, 0, 0); };
  if (verb == L"dblclick") {
    std::wistringstream numbers(argument);
    int x = 0, y = 0;
    if (!(numbers >> x >> y)) return nullptr;
    // The same four messages that Windows sends for a real double click.
    return [handle, at = MAKELPARAM(x, y)] {
      for (const UINT message : {WM_LBUTTONDOWN, WM_LBUTTONUP, WM_LBUTTONDBLCLK, WM_LBUTTONUP})
        SendMessageW(handle, message, 0, at);
    };
  }
  if (verb != L"set" && verb != L"type") return nullptr;
  return [this, argument] {
    // Replacing a full selection, unlike WM_SETTEXT, keeps the limit, asks about protected text
    // and can be undone.
    select({0, -1});
    replaceSelection({UID_TYPING, WM_CHAR}, [&] { return plain(argument, typingFormat()); });
  };
}
