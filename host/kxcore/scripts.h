#pragma once

#include <optional>
#include <string>

#include "kxcore/script_runner.h"
#include "platform/user/user.h"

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

  std::wstring path_;
  int starts_ = 0;  // since the user did something himself
  std::optional<Lines> paused_;
};
