#pragma once

// Takes the host's file dialogs away for one command, so that it asks on the command line.
class SavedDialogSwitch {
 public:
  SavedDialogSwitch();
  ~SavedDialogSwitch();
  SavedDialogSwitch(const SavedDialogSwitch&) = delete;
  SavedDialogSwitch& operator=(const SavedDialogSwitch&) = delete;

 private:
  const bool wasOn_;
};
