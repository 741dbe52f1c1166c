#include "host/kxcore/scripts.h"

#include <sstream>
#include <utility>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxcore/print.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/strings/text_encoding.h"
#include "platform/user/user.h"

namespace {
constexpr int kMostStarts = 1000;  // of scripts that start each other
}

CVrScriptRunner::~CVrScriptRunner() = default;

void stopTyping(GoesOn where) {
  Host& host = Host::current();
  User& user = host.machine.user;
  user.hasFailed = true;
  if (user.script) {
    if (where == GoesOn::WithTheCommand) user.script->goBackToCommand();
    if (where == GoesOn::WithTheAnswer) user.script->giveBack();
    if (where == GoesOn::BehindTheLine) user.script->rest.reset();
    kxutPrintf(L"The script has stopped here. RESUME goes on with it.\n");
    host.documents.applicationContext()->scriptRunner()->pauseScript();
  }
  user.dropRest();
  host.machine.pump.stopFile();
}

bool isAnsweredUnseen() {
  const User& user = Host::current().machine.user;
  return user.script || user.isAway;
}

bool ScriptRunner::start() {
  Machine& machine = Machine::current();
  starts_ = machine.user.script ? starts_ + 1 : 1;
  if (starts_ > kMostStarts) {
    machine.faults.add(text::format(L"the script %s never ends", path_));
    machine.user.script.reset();
    return false;
  }
  std::string contents;
  if (machine.files.read(path_, contents) != FileStatus::Ok) {
    kxutComplain(L"\"%s\" can't be read.\n", path_);
    return false;
  }
  paused_.reset();
  Lines& lines = machine.user.script.emplace();
  std::wistringstream file(decodeText(contents).text);
  for (std::wstring line; std::getline(file, line);) {
    if (line.ends_with(L'\r')) line.pop_back();
    lines.all.push_back(line);
  }
  return true;
}

void ScriptRunner::runScript(const wchar_t* path) {
  path_ = path ? path : L"";
  start();
}

bool ScriptRunner::restartScript() { return !path_.empty() && start(); }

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
