#include "console/console.h"

#include <unistd.h>

#include <iostream>
#include <utility>

#include "console/signals.h"
#include "kxdb/mtext.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/transcript.h"
#include "platform/strings/text_encoding.h"
#include "platform/user/user.h"

namespace {

std::optional<std::wstring> readLine(std::istream& input) {
  std::string line;
  if (signals::haveEnded() || !std::getline(input, line)) return std::nullopt;
  if (line.ends_with('\r')) line.pop_back();
  return decodeText(line).text;
}

// A terminal would do what control characters tell it.
std::wstring visible(std::wstring_view text) {
  std::wstring all;
  for (const wchar_t c : text)
    if ((c < L' ' && c != L'\n' && c != L'\t') || c == 0x7F)
      all += {L'^', static_cast<wchar_t>(c ^ 0x40)};
    else if (c >= 0x80 && c < 0xA0)
      all += text::format(L"<%02x>", static_cast<unsigned>(c));
    else
      all += c;
  return all;
}

}  // namespace

Console::Console(Machine& machine, std::istream& input, Typist typist) : machine_(machine), typist_(typist) {
  machine.transcript.listeners.push_back([this](const Transcript::Entry& entry) { show(entry); });
  machine.faults.listener = [this](const std::wstring& fault) {
    show({Channel::Alert, L"\n*** " + fault + L"\n"});
  };
  machine.transcript.keepsAll = false;
  User& user = machine.user;
  user.mayTryAgain = typist != Typist::File;
  user.typesWholeLines = true;
  user.isAway = typist != Typist::Person;
  user.isAtTerminal = typist == Typist::Person;
  user.hasLeft = signals::haveEnded;
  if (typist == Typist::Person) {
    machine.clock.followRealTime();
    terminal_ = std::make_unique<Terminal>();
    user.hasInterrupted = [this] {
      const bool isInterrupted = signals::takeInterrupt();
      if (isInterrupted) next_.clear();
      return isInterrupted;
    };
    user.more = [this] { return readAtTerminal(); };
  } else if (typist == Typist::Pipe) {
    user.more = [&input] {
      if (input.rdbuf()->in_avail() <= 0) signals::waitForInput(STDIN_FILENO);
      return readLine(input);
    };
  } else {
    while (const auto line = readLine(input)) user.does(*line);
  }
}

Console::~Console() {
  if (!begun_.empty()) std::cout << text::toUtf8(begun_) << std::endl;
}

void Console::useHistory(const std::string& file) {
  if (terminal_) terminal_->useHistory(file);
}

void Console::show(const Transcript::Entry& entry) {
  if (isReading_) {  // it comes with the next prompt
    isPrompting_ = false;
    begun_ += visible(entry.text);
    return;
  }
  const bool isAnswer = entry.channel == Channel::Typed || entry.channel == Channel::Script;
  // What is shown beside a prompt takes its place; the prompt comes again behind it.
  if (terminal_ && std::exchange(isPrompting_, entry.channel == Channel::Prompt) && !isAnswer) {
    begun_.clear();
    if (entry.text == L"\n") return;
  }
  // Of a line that he has just typed the person sees the first word already, but not where the others went.
  const bool isTyped = entry.channel == Channel::Typed && entry.text != kCancelled;
  if (isTyped && std::exchange(isOnScreen_, false)) return;
  begun_ += visible(entry.text);
  const std::size_t whole = terminal_ ? begun_.rfind(L'\n') + 1 : begun_.size();
  std::cout << text::toUtf8(std::wstring_view(begun_).substr(0, whole)) << std::flush;
  begun_.erase(0, whole);
}

// Ctrl+D ends the session where a command is asked for, and elsewhere what waits. A text is kept then.
std::wstring Console::stepOf(const Terminal::Line& line) const {
  const User::Wanted& wanted = machine_.user.wanted;
  switch (line.ending) {
    case Terminal::Ending::Letters:
      return L"!type " + line.text;
    case Terminal::Ending::Paste:
      return L"!paste " + line.text;
    case Terminal::Ending::EndKey:
      return wanted.isCommand ? L"quit" : wanted.isText ? L"!key ctrl+enter" : L"!esc";
    case Terminal::Ending::Key:
      return L"!key " + line.key;
    case Terminal::Ending::Cancel:
      return L"!esc";
    default:
      return line.text;
  }
}

std::optional<std::wstring> Console::readAtTerminal() {
  const User::Wanted& wanted = machine_.user.wanted;
  if (next_.empty()) {
    if (!begun_.empty() || !isPrompting_) prompt_ = std::exchange(begun_, L"");
    isReading_ = true;
    const Terminal::Line line = terminal_->read(prompt_, wanted);
    isReading_ = false;
    if (line.ending == Terminal::Ending::Gone) return std::nullopt;
    isOnScreen_ = line.ending == Terminal::Ending::Enter;
    next_.assign(line.others.begin(), line.others.end());
    if (line.ending == Terminal::Ending::Letters && !line.key.empty())
      next_.push_back(line.key == L"esc" ? L"!esc" : L"!key " + line.key);
    return stepOf(line);
  }
  std::wstring line = std::move(next_.front());
  next_.pop_front();
  return line;
}
