/*
 * Puts a file's lines in the place of the user's typing. The running and the paused script live in
 * User; ScriptRunner keeps the path, the count of starts and a copy of the file as read. runScript
 * and restartScript both go through start, which reads the file before it touches either script.
 * resumeScript moves the paused script back, and after a failure takeMended first swaps its
 * remaining lines for those the file has now.
 */
#include "host/kxcore/scripts.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/complain.h"
#include "kxcore/print.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/strings/line_ends.h"
#include "platform/strings/text_encoding.h"
#include "platform/user/user.h"

namespace {
constexpr int kMostStarts = 1000;  // of scripts that start each other
}

CVrScriptRunner::~CVrScriptRunner() = default;

void stopTyping(GoesOn where, Failure failure) {
  Machine& machine = Machine::current();
  machine.pump.stopScript(where);
  machine.user.dropRest();
  machine.pump.stopTyping(failure);
}

bool isAnsweredUnseen() {
  const User& user = Host::current().machine.user;
  return user.script || isAway(user.typist);
}

namespace {

// None when the file can't be read, which the user is told. What its lines would name has to be right.
std::optional<std::deque<std::wstring>> linesOf(const std::wstring& path) {
  std::string contents;
  if (Machine::current().files.read(path, contents) != FileStatus::Ok) {
    kxutComplain(L"\"%s\" can't be read.\n", path);
    return std::nullopt;
  }
  const DecodedText decoded = decodeText(contents);
  if (decoded.letters == Letters::Wrong) {
    kxutComplain(L"\"%s\" isn't done: it is in another country's encoding. Save it as UTF-8 there.\n", path);
    return std::nullopt;
  }
  if (decoded.letters == Letters::Doubtful)
    kxutPrintf(L"\"%s\" may be in another country's encoding: look at its letters.\n", path);
  std::deque<std::wstring> lines;
  // Empty lines are kept, since they count as lines: "a\n\nb\n" gives "a", "" and "b". The last
  // line end adds none.
  std::wistringstream file(text::withPlainLineEnds(decoded.text));
  for (std::wstring line; std::getline(file, line);) lines.push_back(line);
  return lines;
}

}  // namespace

bool ScriptRunner::start() {
  Machine& machine = Machine::current();
  // A start from within a running script counts on; any other begins again at 1. So the 1000th
  // start in a chain still runs and the 1001st is refused.
  starts_ = machine.user.script ? starts_ + 1 : 1;
  if (starts_ > kMostStarts) {
    machine.faults.add(text::format(L"the script %s never ends", path_));
    machine.user.script.reset();
    return false;
  }
  const auto lines = linesOf(path_);
  // When the file can't be used, the running and the paused script stay as they were.
  if (!lines) return false;
  machine.user.pausedScript.reset();
  read_ = *lines;
  machine.user.script.emplace().all = *lines;
  return true;
}

void ScriptRunner::runScript(const wchar_t* path) {
  const User& user = Machine::current().user;
  // A copy, because start replaces user.script and the old rest is judged only afterwards.
  const std::optional<Lines> before = user.script;
  path_ = path ? path : L"";
  if (!start() || !before) return;
  // Searched from the end, so that blank or silent lines after a farewell don't hide it.
  const auto last = std::find_if(read_.rbegin(), read_.rend(), saysSomething);
  const bool endsSession = last != read_.rend() && Host::current().commandLine.isFarewell(*last);
  const auto isMissed = [&](std::wstring_view line) { return user.isMissed(line); };
  if (endsSession ? before->hasWork(isMissed) : before->hasWork())
    kxutComplain(L"The rest of the script before it is not done: another one takes its place.\n");
}

bool ScriptRunner::restartScript() { return !path_.empty() && start(); }

void ScriptRunner::pauseScript() { Machine::current().user.pauseScript(); }

void ScriptRunner::resumeScript() {
  User& user = Machine::current().user;
  if (!user.pausedScript || user.script) return;
  // The flag is cleared as it is read, so one failure makes the file be read again only once.
  if (std::exchange(user.pausedScript->hasFailed, false)) takeMended(*user.pausedScript);
  user.script = std::exchange(user.pausedScript, std::nullopt);
}

// What is still to be done, as the file has it now. Lines that are done can't be done otherwise any more.
void ScriptRunner::takeMended(Lines& paused) {
  const auto now = linesOf(path_);
  // With 10 lines read and 4 still paused, 6 are done. The minimum keeps the unsigned difference
  // from wrapping.
  const auto done = static_cast<std::ptrdiff_t>(read_.size() - std::min(read_.size(), paused.all.size()));
  // The length is compared first, or std::equal would run past the end of a shortened file.
  const bool isSame = now && static_cast<std::ptrdiff_t>(now->size()) >= done &&
                      std::equal(read_.begin(), read_.begin() + done, now->begin());
  if (!isSame) {
    kxutPrintf(L"The script's file has changed before this line, so it goes on as it was read.\n");
    return;
  }
  read_ = *now;
  // With 6 lines done and 12 in the file now, the seventh to the twelfth are what is left.
  paused.all.assign(now->begin() + done, now->end());
}

const wchar_t* ScriptRunner::activeScript() const {
  return Machine::current().user.script ? path_.c_str() : nullptr;
}
