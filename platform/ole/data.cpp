/*
 * Offers a source's cached formats on the clipboard as memory blocks and reads formats back, from
 * the dragged source if there is one. SetClipboard enters the offer in the ledger, and
 * FlushClipboard has to take it off again.
 */
#include "afx/ole_data.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "win/clipboard_formats.h"

void COleDataSource::SetClipboard() const {
  if (!OpenClipboard(nullptr)) throw COleException();
  EmptyClipboard();
  Machine& machine = Machine::current();
  for (const auto& [format, bytes] : contents_)
    machine.clipboard.contents[format] = machine.memory.add(bytes);
  machine.clipboard.isOffered = true;
  machine.ledger.take(kOfferedData);
  // When closing fails, the offer is withdrawn before the throw, so the ledger stays even.
  if (CloseClipboard()) return;
  FlushClipboard();
  throw COleException();
}

void COleDataSource::FlushClipboard() {
  Clipboard& clipboard = Machine::current().clipboard;
  if (std::exchange(clipboard.isOffered, false)) Machine::current().ledger.give(kOfferedData);
}

bool COleDataObject::IsDataAvailable(UINT format) const {
  return dragged_ ? dragged_->contents().contains(format) : IsClipboardFormatAvailable(format) != FALSE;
}

std::optional<std::vector<BYTE>> COleDataObject::GetData(UINT format) const {
  if (dragged_) {
    const auto found = dragged_->contents().find(format);
    return found == dragged_->contents().end() ? std::nullopt : std::optional(found->second);
  }
  if (!OpenClipboard(nullptr)) return std::nullopt;
  const GlobalMemory::Block* bytes = Machine::current().memory.find(GetClipboardData(format));
  // Copies while the clipboard is still open, as bytes only points into the memory block.
  const auto copy = bytes ? std::optional(*bytes) : std::nullopt;
  CloseClipboard();
  return copy;
}
