#include "console/terminal_mode.h"

#include <termios.h>
#include <unistd.h>

#include <cstdlib>
#include <string_view>

namespace {

constexpr int kInput = STDIN_FILENO, kOutput = STDOUT_FILENO;

// Pasted text between marks, and arrows that differ from those with Ctrl.
constexpr std::string_view kOwnKeys = "\x1b[?2004h\x1b[?1l", kUsualKeys = "\x1b[?2004l";

termios before{};
bool isKnown = false, isPlain = false;
volatile bool isOn = false, canStop = true;

void tell(std::string_view sequence) {
  if (!isPlain && write(kOutput, sequence.data(), sequence.size()) < 0) return;  // nobody is there any more
}

// What the terminal was like at first counts: a shell leaves it to a stopped program as it likes.
bool learn() {
  if (isKnown) return true;
  const char* kind = std::getenv("TERM");
  isPlain = !kind || std::string_view(kind) == "dumb";
  return isKnown = tcgetattr(kInput, &before) == 0;
}

}  // namespace

void terminalMode::begin() {
  // In the background the terminal belongs to others.
  if (!learn() || tcgetpgrp(kInput) != getpgrp()) return;
  termios keys = before;
  keys.c_lflag &= ~static_cast<tcflag_t>(ICANON | ECHO);
  keys.c_iflag &= ~static_cast<tcflag_t>(ICRNL | INLCR);
  keys.c_cc[VMIN] = 1;
  keys.c_cc[VTIME] = 0;
  if (!canStop) keys.c_cc[VSUSP] = _POSIX_VDISABLE;
  isOn = tcsetattr(kInput, TCSADRAIN, &keys) == 0;
  tell(kOwnKeys);
}

void terminalMode::setStops(bool stops) {
  if (canStop == stops) return;
  canStop = stops;
  if (isOn) begin();
}

void terminalMode::end() {
  if (!isOn) return;
  isOn = false;
  tell(kUsualKeys);
  tcsetattr(kInput, TCSADRAIN, &before);
}
