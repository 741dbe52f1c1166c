/*
 * Lets a program run a command from a chain of result buffers. The first item names the command;
 * the others become lines that are typed as if by a script, while CMDECHO decides whether the
 * command line shows in the transcript. A pause alone is no command but gives one held command
 * free.
 */
#include "kxcore/command_call.h"

#include <utility>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "kxbase/status.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"

namespace {

// Types the lines in the place of a script that may be running.
class Typing {
 public:
  explicit Typing(Lines lines) : user_(Machine::current().user), before_(std::move(user_.script)) {
    user_.script = std::move(lines);
  }
  ~Typing() { user_.script = std::move(before_); }
  Typing(const Typing&) = delete;
  Typing& operator=(const Typing&) = delete;

  // Answers that the command didn't ask for are still here afterwards, and make the call end in
  // RTERROR.
  bool isDone() const { return !user_.script || (!user_.script->rest && user_.script->all.empty()); }

 private:
  User& user_;
  std::optional<Lines> before_;
};

class Silence {
 public:
  // Silence from further out stays: a call inside a silent one can't become loud, whatever CMDECHO
  // says by then.
  explicit Silence(bool silent) : before_(std::exchange(flag(), silent || flag())) {}
  ~Silence() { flag() = before_; }
  Silence(const Silence&) = delete;
  Silence& operator=(const Silence&) = delete;

 private:
  static bool& flag() { return Machine::current().transcript.withoutCommandLine; }

  bool before_;
};

constexpr std::wstring_view kPause = L"\\";

bool isPause(const KxResBuf& item) { return item.type == RTSTR && item.text && item.text == kPause; }

// Lets the user answer what waits. In this host a command that was called has ended by then.
int pause(CommandLine& commandLine) {
  Machine::current().calls.add(L"pause for the user");
  if (commandLine.heldCommands == 0) return RTERROR;
  --commandLine.heldCommands;
  return RTNORM;
}

}  // namespace

int kxedCommandS(const KxResBuf* items) {
  Host& host = Host::current();
  if (items && isPause(*items) && !items->next) return pause(host.commandLine);
  if (!items || items->type != RTSTR || !host.commands.find(items->text)) return RTERROR;
  Lines answers;
  for (const KxResBuf* item = items->next; item; item = item->next) {
    if (isPause(*item) && !item->next) break;  // the user answers what is left anyway
    if (item->type == RTREAL) {
      // With 17 digits a double comes back from its text exactly as it was.
      answers.all.push_back(text::format(L"%.17g", item->real));
      continue;
    }
    if (item->type != RTSTR && item->type != RTPICKS) return RTERROR;
    // A set can't be typed, so it becomes the previous selection and the word Previous answers
    // with it.
    if (item->type == RTPICKS) host.selection.previous = host.selection.sets[item->name.words[0]].ids();
    answers.all.emplace_back(item->type == RTPICKS ? L"Previous" : item->text);
  }
  const Silence silence(host.variables.integer(L"CMDECHO") == 0);
  const Typing typing(std::move(answers));
  host.commandLine.runCommand(items->text, StartedBy::Application);
  // Has to be asked while typing lives, since its destructor puts the earlier script back.
  return typing.isDone() ? RTNORM : RTERROR;
}
