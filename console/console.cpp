#include "console/console.h"

#include <unistd.h>

#include <iostream>
#include <utility>

#include "console/signals.h"
#include "host/kxcore/complain.h"
#include "kxcore/print.h"
#include "kxdb/mtext.h"
#include "platform/machine/clock.h"
#include "platform/machine/faults.h"
#include "platform/machine/transcript.h"
#include "platform/strings/text_encoding.h"
#include "platform/user/user.h"

namespace {

std::optional<DecodedText> readLine(std::istream& input) {
  std::string line;
  if (!std::getline(input, line)) return std::nullopt;
  if (line.ends_with('\r')) line.pop_back();
  return decodeText(line);
}

// What a line in letters that mean nothing here would name has to be right, and so has what follows it.
std::optional<std::wstring> takeLine(std::istream& input, bool& isToldOfLetters) {
  if (!input) return std::nullopt;
  while (input.rdbuf()->in_avail() <= 0 && !signals::waitForInput(STDIN_FILENO))
    if (signals::haveEnded()) return std::nullopt;
  const auto line = readLine(input);
  if (!line || line->letters == Letters::Right) return line ? std::optional(line->text) : std::nullopt;
  if (line->letters == Letters::Wrong) {
    kxutComplain(
        L"The lines from here on aren't done: they are in another country's encoding. Send UTF-8.\n");
    input.setstate(std::ios::eofbit);
    return std::nullopt;
  }
  if (!std::exchange(isToldOfLetters, true))
    kxutPrintf(L"The lines may be in another country's encoding: look at their letters.\n");
  return line->text;
}

// As much as a pipe holds, for somebody may send without an end.
std::wstring sentBy(std::istream& input) {
  constexpr std::size_t kMost = 1 << 16;
  std::string sent;
  while (sent.size() < kMost && input && input.rdbuf()->in_avail() > 0)
    if (const int c = input.get(); c != EOF) sent += static_cast<char>(c);
  return decodeText(sent).text;
}

// A terminal would do what control characters tell it.
std::wstring visible(std::wstring_view text) {
  std::wstring all;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const wchar_t c = text[i];
    if (text.substr(i).starts_with(L"\r\n")) continue;
    if ((c < L' ' && c != L'\n' && c != L'\t') || c == 0x7F)
      all += {L'^', static_cast<wchar_t>(c ^ 0x40)};
    else if (c >= 0x80 && c < 0xA0)
      all += text::format(L"<%02x>", static_cast<unsigned>(c));
    else
      all += c;
  }
  return all;
}

}  // namespace

Console::Console(Machine& machine, std::istream& input, Typist typist) : machine_(machine) {
  machine.transcript.listeners.push_back([this](const Transcript::Entry& entry) { show(entry); });
  machine.faults.listener = [this](const std::wstring& fault) {
    show({Channel::Alert, L"\n*** " + fault + L"\n"});
  };
  machine.transcript.keepsAll = false;
  User& user = machine.user;
  user.typist = typist;
  user.hasLeft = signals::haveEnded;
  if (typist == Typist::Person) {
    machine.clock.followRealTime();
    terminal_ = std::make_unique<Terminal>();
    // Elsewhere Esc is a key of what waits then.
    user.hasInterrupted = [this] {
      return signals::takeInterrupt() || (machine_.user.script && terminal_->takeEscape());
    };
    user.more = [this] { return readAtTerminal(); };
  } else if (typist == Typist::Pipe) {
    user.more = [&input, isTold = false]() mutable { return takeLine(input, isTold); };
    user.sentMore = [&input] { return sentBy(input); };
  } else {
    while (const auto line = readLine(input)) user.does(line->text);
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
User::Given Console::given(const Terminal::Line& line) const {
  const Wanted& wanted = machine_.user.wanted;
  switch (line.ending) {
    case Terminal::Ending::Letters:
      return Step{L"type", line.text};
    case Terminal::Ending::Paste:
      return Step{L"paste", line.text};
    case Terminal::Ending::EndKey:
      return wanted.isCommand() ? Step::typed(L"quit")
             : wanted.isText    ? Step{L"key", L"ctrl+enter"}
                                : Step{L"esc"};
    case Terminal::Ending::Key:
      return Step{L"key", line.key};
    case Terminal::Ending::Cancel:
      return Step{L"esc"};
    default:
      return line.text;
  }
}

// What came with the line is the user's next.
std::optional<User::Given> Console::readAtTerminal() {
  User& user = machine_.user;
  if (!begun_.empty() || !isPrompting_) prompt_ = std::exchange(begun_, L"");
  isReading_ = true;
  Terminal::Line line = terminal_->read(prompt_, user.wanted);
  // It was meant for the text, which Enter has ended.
  const bool isBehindText = std::exchange(wasText_, user.wanted.isText) && user.wanted.isCommand();
  if (isBehindText && !hasEndedText_ && line.ending == Terminal::Ending::EndKey) {
    std::cout << "The text is done already.\n" << std::flush;
    line = terminal_->read(prompt_, user.wanted);
  }
  hasEndedText_ = line.ending == Terminal::Ending::EndKey;
  isReading_ = false;
  if (line.ending == Terminal::Ending::Gone) return std::nullopt;
  isOnScreen_ = line.ending == Terminal::Ending::Enter;
  for (const std::wstring& other : line.others) user.does(other);
  if (line.ending == Terminal::Ending::Letters && !line.key.empty())
    user.doesNext({line.key == L"esc" ? Step{L"esc"} : Step{L"key", line.key}});
  return given(line);
}
