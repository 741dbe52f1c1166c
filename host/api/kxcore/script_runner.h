#pragma once

// Runs files of commands.
class CVrScriptRunner {
 public:
  virtual ~CVrScriptRunner();
};
