#include "console/console.h"

#include <csignal>
#include <istream>
#include <ostream>
#include <string>

namespace {

volatile std::sig_atomic_t isSignalled = 0;

std::optional<std::wstring> readLine(std::istream& input) {
  std::string line;
  if (isSignalled || !std::getline(input, line)) return std::nullopt;
  if (line.ends_with('\r')) line.pop_back();
  return text::fromUtf8(line);
}

}  // namespace

void endInputOnSignals() {
  struct sigaction action {};
  action.sa_handler = [](int) { isSignalled = 1; };  // without SA_RESTART, so that a waiting read ends
  for (const int signal : {SIGINT, SIGHUP, SIGTERM}) sigaction(signal, &action, nullptr);
  std::signal(SIGPIPE, SIG_IGN);  // nobody reads what is shown any more
}

Console::Console(Machine& machine, std::istream& input, std::ostream& output, bool typedByHand)
    : output_(output), typedByHand_(typedByHand) {
  machine.transcript.listeners.push_back([this](const Transcript::Entry& entry) { show(entry); });
  machine.faults.listener = [this](const std::wstring& fault) {
    output_ << "\n*** " << text::toUtf8(fault) << std::endl;
  };
  machine.user.mayTryAgain = typedByHand;
  machine.user.hasLeft = [] { return isSignalled != 0; };
  if (typedByHand)
    machine.user.more = [&input] { return readLine(input); };
  else  // all at once, so that an Esc is seen while something runs
    while (const auto line = readLine(input)) machine.user.does(*line);
}

void Console::show(const Transcript::Entry& entry) {
  if (entry.channel == Channel::Typed && typedByHand_) return;
  output_ << text::toUtf8(entry.text) << std::flush;
}
