#pragma once

#include <deque>
#include <optional>
#include <string>

#include "kxcore/script_runner.h"
#include "platform/user/user.h"

// After a failure nothing of what was typed ahead is done: it was meant for a command that went well. The
// first stop says where the script goes on.
void stopTyping(GoesOn where, Failure failure = Failure::OfCommand);
// Whether the next answer was written by somebody who hasn't seen the question.
bool isAnsweredUnseen();

// Lets a file of commands and answers type in the user's place.
class ScriptRunner : public CVrScriptRunner {
 public:
  void runScript(const wchar_t* path) override;
  bool restartScript() override;
  void pauseScript() override;
  void resumeScript() override;
  const wchar_t* activeScript() const override;

 private:
  bool start();
  void takeMended(Lines& paused);

  std::wstring path_;
  int starts_ = 0;                 // since the user did something himself
  std::deque<std::wstring> read_;  // from its file
};
