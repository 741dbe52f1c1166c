#pragma once

// Runs files of commands.
class CVrScriptRunner {
 public:
  virtual ~CVrScriptRunner();
  // Takes the place of a script that runs already.
  virtual void runScript(const wchar_t* path) = 0;
  // Begins the last script again; false when there is none.
  virtual bool restartScript() = 0;
  virtual void pauseScript() = 0;
  virtual void resumeScript() = 0;
  // The path of the running script; null when none runs.
  virtual const wchar_t* activeScript() const = 0;
};
