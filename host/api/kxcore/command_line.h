#pragma once

// The command line of a document, as code that runs outside of its commands sees it.
class CVrCommandLine {
 public:
  virtual ~CVrCommandLine();
  virtual bool isCommandActive() const = 0;
  // How many commands run, each inside the one before it.
  virtual int commandsInProgress() const = 0;
  // Cancels every prompt of the running command until it has ended.
  virtual void cancelCommand() = 0;
  // Whether it waits for the user to give a command.
  virtual bool isCommandWaiting() const = 0;
  virtual void resumeCommand() = 0;
  // What was typed or queued for the prompts to come.
  virtual void discardPendingInput(int options) = 0;
};

class CVrCommandRepeater {
 public:
  virtual ~CVrCommandRepeater();
  // Whether the next command is repeated until the user cancels it.
  virtual void setRepeat(bool repeat) = 0;
};
