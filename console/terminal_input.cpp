/*
 * Turns bytes from standard input and the signals that signals:: notes into one event per call of
 * next(). Bytes come from ahead_ first, which takeEscape() fills while nobody reads, and only then
 * from the descriptor. When read() gives no byte, other_ holds the reason, which becomes the
 * event. News of the screen that arrives within a key waits in later_ for the next call.
 */
#include "console/terminal_input.h"

#include <poll.h>
#include <unistd.h>

#include <utility>

#include "console/signals.h"
#include "console/terminal_keys.h"
#include "strings/characters.h"

namespace {

constexpr int kInput = STDIN_FILENO;
constexpr char kEsc = '\x1b';

constexpr int kPause = 40;  // milliseconds; a key that begins with Esc sends the rest at once

bool comesWithin(int milliseconds) {
  pollfd waits{kInput, POLLIN, 0};
  return poll(&waits, 1, milliseconds) > 0;
}

// Whether the sequence has its last character.
bool isWhole(std::string_view sent) {
  // With Alt held some keys send one more Esc in front, so "Esc Esc [ A" is judged as "Esc [ A".
  if (sent.starts_with("\x1b\x1b")) sent.remove_prefix(1);
  if (sent.size() < 2) return false;
  if (sent[1] != '[' && sent[1] != 'O') return true;
  constexpr std::string_view kFunctionKey = "\x1b[[";  // of a console; one more letter follows
  if (sent == kFunctionKey) return false;
  // A "$" ends the keys of some terminals.
  return sent.size() > 2 && (sent.back() >= '@' || sent.back() == '$');
}

}  // namespace

bool TerminalInput::hasMore() const { return !ahead_.empty() || comesWithin(kPause); }

bool TerminalInput::takeEscape() {
  const auto readAhead = [this](int pause) {
    char byte = 0;
    const bool isThere = comesWithin(pause) && ::read(kInput, &byte, 1) == 1;
    if (isThere) ahead_ += byte;
    return isThere;
  };
  while (readAhead(0)) {
  }
  for (std::size_t at = 0; at < ahead_.size(); ++at) {
    if (ahead_[at] != kEsc) continue;
    std::size_t length = 1;
    // Waits for new bytes only at the end of ahead_, so just an Esc that nothing follows within
    // kPause keeps length 1. With "Esc [ A" the length grows to 3, and the arrow stays for read().
    while (!isWhole(std::string_view(ahead_).substr(at, length)) &&
           (at + length < ahead_.size() || readAhead(kPause)))
      ++length;
    if (length == 1) {
      ahead_.erase(at, 1);
      return true;
    }
    at += length - 1;
  }
  return false;
}

std::optional<char> TerminalInput::read(bool isWithin) {
  if (!ahead_.empty()) {
    const char first = ahead_.front();
    ahead_.erase(0, 1);
    return first;
  }
  while (!signals::waitForInput(kInput)) {
    // An end stays set, while asking clears the other two, so one that isn't reached here is
    // reported at a later wait. A change of size sets no flag and is what remains.
    other_ = signals::haveEnded()       ? TerminalEvent::Gone
             : signals::takeInterrupt() ? TerminalEvent::Interrupt
             : signals::takeReturn()    ? TerminalEvent::Returned
                                        : TerminalEvent::Resized;
    const bool canWait = other_ == TerminalEvent::Returned || other_ == TerminalEvent::Resized;
    if (!isWithin || !canWait) return std::nullopt;
    later_ = other_;
  }
  char byte = 0;
  if (::read(kInput, &byte, 1) == 1) return byte;
  other_ = TerminalEvent::Gone;
  return std::nullopt;
}

TerminalEvent TerminalInput::next() {
  if (const auto later = std::exchange(later_, std::nullopt)) return {*later};
  const auto first = read(false);
  if (!first) return {other_};
  if (*first == kEsc) return readKey();
  if (const auto key = terminalKey({&*first, 1})) return {TerminalEvent::Key, key->sequence, key->name};
  return readLetter(*first);
}

TerminalEvent TerminalInput::readLetter(char first) {
  std::string bytes(1, first);
  const auto byte = static_cast<unsigned char>(first);
  // The first byte tells how many follow: one for 0xC3, two for 0xE2, three for 0xF0.
  const int more = byte >= 0xF0 ? 3 : byte >= 0xE0 ? 2 : byte >= 0xC0 ? 1 : 0;
  for (int i = 0; i < more; ++i) {
    const auto next = read();
    if (!next) return {other_};
    bytes += *next;
  }
  return {TerminalEvent::Letter, text::toUtf8(text::fromUtf8(bytes))};
}

TerminalEvent TerminalInput::readKey() {
  constexpr std::size_t kLongest = 16;
  constexpr std::string_view kPaste = "\x1b[200~";
  std::string sent(1, kEsc);
  // The pause in hasMore() tells Esc alone from a key; kLongest ends a sequence that never becomes
  // whole.
  while (!isWhole(sent) && sent.size() < kLongest && hasMore()) {
    const auto next = read();
    if (!next) return {other_};
    sent += *next;
  }
  if (sent.find_first_not_of(kEsc) == std::string::npos) return {TerminalEvent::Escape, std::string(1, kEsc)};
  if (sent == kPaste) return readPaste();
  if (const auto key = terminalKey(sent)) return {TerminalEvent::Key, key->sequence, key->name};
  // Two whole bytes are Alt with a character, of which readLetter() fetches any further bytes, as
  // for "é".
  if (sent.size() != 2 || !isWhole(sent)) return {TerminalEvent::Key, sent};
  const TerminalEvent letter = readLetter(sent[1]);
  return letter.kind == TerminalEvent::Letter ? TerminalEvent{TerminalEvent::Letter, kEsc + letter.sent}
                                              : letter;
}

TerminalEvent TerminalInput::readPaste() {
  constexpr std::string_view kEnd = "\x1b[201~";
  std::string pasted;
  // Checked after each byte, so that nothing behind the end mark is taken from the next event.
  while (!pasted.ends_with(kEnd)) {
    const auto next = read();
    if (!next) return {other_};
    pasted += *next;
  }
  pasted.resize(pasted.size() - kEnd.size());
  return {TerminalEvent::Paste, pasted};
}
