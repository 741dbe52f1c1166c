/*
 * Puts a text on the clipboard for the lifetime of an object, then brings back the former
 * contents, owner and ownership flag. The former blocks of memory stay where they are; only their
 * handles are set aside.
 */
#include "platform/machine/lent_clipboard.h"

#include <utility>

#include "platform/machine/machine.h"
#include "platform/machine/memory.h"
#include "platform/strings/utf16_bytes.h"
#include "win/clipboard_formats.h"

LentClipboard::LentClipboard(std::wstring_view text) : whole_(Machine::current().clipboard) {
  // Has to come before the exchange, so that what it takes over is set aside too.
  IsClipboardFormatAvailable(CF_UNICODETEXT);  // takes over what other programs have copied before
  Machine& machine = Machine::current();
  const std::string bytes = text::toUtf16Bytes(text);
  contents_ = std::exchange(machine.clipboard.contents,
                            {{CF_UNICODETEXT, machine.memory.add({bytes.begin(), bytes.end()})}});
  owner_ = std::exchange(machine.clipboard.owner, nullptr);
  isOwn_ = std::exchange(machine.clipboard.isOwn, false);
}

LentClipboard::~LentClipboard() {
  Machine& machine = Machine::current();
  // Removed without the ledger, as add() didn't count the block either.
  for (const auto& [format, memory] : machine.clipboard.contents) machine.memory.remove(memory);
  machine.clipboard.contents = std::move(contents_);
  machine.clipboard.owner = owner_;
  machine.clipboard.isOwn = isOwn_;
}
