/*
 * Keeps the clipboard as memory blocks by format and exchanges it with other programs through a
 * shared one. Opening first takes in what others have copied; emptying makes this program the
 * source, setting adds blocks, and closing passes the contents on if they have changed. The blocks
 * belong to the clipboard, which removes them when they are replaced or emptied. Plain text is
 * kept in the form it came in and converted only on request.
 */
#include "platform/machine/clipboard.h"

#include <algorithm>
#include <cstring>

#include "afx/ole_data.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "platform/machine/windows.h"
#include "platform/strings/utf16_bytes.h"
#include "platform/user/user.h"
#include "strings/characters.h"
#include "win/clipboard_formats.h"

namespace {

constexpr const wchar_t* kOpenClipboard = L"open clipboard";

Clipboard& clipboard() { return Machine::current().clipboard; }

GlobalMemory::Block asAnsi(const GlobalMemory::Block& wide) {
  const std::string bytes =
      text::toAnsi(text::fromUtf16Bytes({reinterpret_cast<const char*>(wide.data()), wide.size()}));
  // One more than the size, to take the closing null along.
  return {bytes.c_str(), bytes.c_str() + bytes.size() + 1};
}

GlobalMemory::Block asWide(const GlobalMemory::Block& ansi) {
  // The text ends at the first zero byte, as the block may be longer than its text.
  const std::string bytes = text::toUtf16Bytes(
      text::fromAnsi({reinterpret_cast<const char*>(ansi.data()),
                      static_cast<std::size_t>(std::find(ansi.begin(), ansi.end(), 0) - ansi.begin())}));
  return {bytes.begin(), bytes.end()};
}

// One kind of plain text is made from the other when somebody asks for it.
void makeOtherText(UINT wanted) {
  const UINT present = wanted == CF_TEXT ? CF_UNICODETEXT : CF_TEXT;
  auto& contents = clipboard().contents;
  if ((wanted != CF_TEXT && wanted != CF_UNICODETEXT) || contents.contains(wanted) ||
      !contents.contains(present))
    return;
  GlobalMemory& memory = Machine::current().memory;
  const GlobalMemory::Block& text = *memory.find(contents[present]);
  // The new form joins the contents, so the next request finds it ready and empty() removes it
  // with the rest.
  contents[wanted] = memory.add(wanted == CF_TEXT ? asAnsi(text) : asWide(text));
}

void empty() {
  COleDataSource::FlushClipboard();
  for (const auto& [format, memory] : clipboard().contents) Machine::current().memory.remove(memory);
  clipboard().contents.clear();
}

// What another program has copied takes the place of the contents so far.
void follow() {
  // Nothing is taken in while the clipboard is open, since that would remove blocks whose handles
  // a reader may still hold, and contents just being set.
  const auto copied = clipboard().isOpen ? std::nullopt : clipboard().shared.takeNew();
  if (!copied) return;
  empty();
  clipboard().owner = nullptr;
  clipboard().isOwn = false;
  for (const auto& [format, memory] : *copied)
    clipboard().contents[format] = Machine::current().memory.add(memory);
}

// Lines that nobody reads while they are done paste what they have copied, or nothing.
bool isForOthers() {
  Clipboard& held = clipboard();
  // Holds back contents that came from another program after this one had copied something, while
  // the typist is away. The refusal is remembered until the next EmptyClipboard.
  const bool is =
      held.hasCopied && !held.isOwn && !held.contents.empty() && isAway(Machine::current().user.typist);
  held.hasRefused = held.hasRefused || is;
  return is;
}

bool share() {
  SharedClipboard::Contents contents;
  // Copies the bytes themselves, since the handles mean nothing to another program.
  for (const auto& [format, memory] : clipboard().contents)
    contents[format] = *Machine::current().memory.find(memory);
  return clipboard().shared.put(contents);
}

}  // namespace

BOOL OpenClipboard(HWND window) {
  // The shared clipboard is tried last, so a refusal for reasons of our own doesn't leave it open.
  if (clipboard().isOpen || clipboard().isTaken || !clipboard().shared.open()) return FALSE;
  // Must come before isOpen is set, as follow() does nothing while the clipboard is open.
  follow();
  clipboard().hasChanged = false;
  clipboard().isOpen = true;
  clipboard().opener = window;
  Machine::current().ledger.take(kOpenClipboard);
  return TRUE;
}

BOOL CloseClipboard() {
  if (!clipboard().isOpen) return FALSE;
  // Shared before the shared clipboard is closed, so that no other program gets in between. If
  // sharing fails, the clipboard is closed all the same, but the answer is FALSE.
  const bool isKept = !clipboard().hasChanged || share();
  clipboard().shared.close();
  clipboard().isOpen = false;
  Machine::current().ledger.give(kOpenClipboard);
  return isKept;
}

BOOL EmptyClipboard() {
  if (!clipboard().isOpen) return FALSE;
  empty();
  clipboard().hasChanged = clipboard().isOwn = clipboard().hasCopied = true;
  clipboard().hasRefused = false;
  clipboard().owner = clipboard().opener;
  return TRUE;
}

HGLOBAL SetClipboardData(UINT format, HGLOBAL memory) {
  Machine& machine = Machine::current();
  if (!clipboard().isOpen || !machine.memory.find(memory)) return nullptr;
  HGLOBAL& place = clipboard().contents[format];
  machine.memory.remove(place);
  place = memory;
  clipboard().hasChanged = true;
  // The block now belongs to the clipboard, so the caller's entry in the ledger ends here and the
  // caller must not free it. After a failure it is still the caller's.
  machine.ledger.give(kOwnedMemory);
  return memory;
}

BOOL IsClipboardFormatAvailable(UINT format) {
  follow();
  if (isForOthers()) return FALSE;
  const auto& contents = clipboard().contents;
  const bool isText = format == CF_TEXT || format == CF_OEMTEXT || format == CF_UNICODETEXT;
  // Either form of text will do, because the other is made when it is fetched.
  return contents.contains(format) ||
         (isText && (contents.contains(CF_TEXT) || contents.contains(CF_UNICODETEXT)));
}

HGLOBAL GetClipboardData(UINT format) {
  if (isForOthers()) return nullptr;
  if (clipboard().isOpen) makeOtherText(format);
  const auto found = clipboard().contents.find(format);
  // The handle remains the clipboard's: it is valid until the contents are replaced, and the
  // caller must not free it.
  return clipboard().isOpen && found != clipboard().contents.end() ? found->second : nullptr;
}

HWND GetClipboardOwner() {
  follow();
  // The owner may have been destroyed since it copied, so its handle is looked up before it is
  // given out.
  return Machine::current().windows.find(clipboard().owner) ? clipboard().owner : nullptr;
}

// The clipboard must be open, or the bytes are dropped and their memory is freed again.
void putOnClipboard(UINT format, std::string_view bytes) {
  const HGLOBAL memory = GlobalAlloc(GMEM_MOVEABLE, bytes.size());
  std::memcpy(GlobalLock(memory), bytes.data(), bytes.size());
  GlobalUnlock(memory);
  if (!SetClipboardData(format, memory)) GlobalFree(memory);
}
