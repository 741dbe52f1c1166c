#include "host/kxcore/scripts.h"

#include <sstream>
#include <utility>

#include "kxcore/print.h"
#include "platform/machine/machine.h"

namespace {
constexpr int kMostRestarts = 1000;  // of a script that nobody stops
}

CVrScriptRunner::~CVrScriptRunner() = default;

bool ScriptRunner::start() {
  Machine& machine = Machine::current();
  std::string contents;
  if (machine.files.read(path_, contents) != FileStatus::Ok) {
    kxutPrintf(L"\"%s\" can't be read.\n", path_);
    return false;
  }
  paused_.reset();
  Lines& lines = machine.user.script.emplace();
  std::istringstream file(contents);
  for (std::string line; std::getline(file, line);) {
    if (line.ends_with('\r')) line.pop_back();
    lines.all.push_back(text::fromUtf8(line));
  }
  return true;
}

void ScriptRunner::runScript(const wchar_t* path) {
  path_ = path ? path : L"";
  restarts_ = 0;
  start();
}

bool ScriptRunner::restartScript() {
  if (path_.empty()) return false;
  if (++restarts_ > kMostRestarts) {
    Machine::current().faults.add(text::format(L"the script %s never ends", path_));
    return false;
  }
  return start();
}

void ScriptRunner::pauseScript() {
  std::optional<Lines>& running = Machine::current().user.script;
  if (running) paused_ = std::exchange(running, std::nullopt);
}

void ScriptRunner::resumeScript() {
  std::optional<Lines>& running = Machine::current().user.script;
  if (paused_ && !running) running = std::exchange(paused_, std::nullopt);
}

const wchar_t* ScriptRunner::activeScript() const {
  return Machine::current().user.script ? path_.c_str() : nullptr;
}
