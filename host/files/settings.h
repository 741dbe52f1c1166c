#pragma once

#include "platform/machine/file_turn.h"

// The user's settings, which last from one session to the next. Damaged ones are kept beside the new ones.
void loadSettings();
void saveSettings();
// Saves what has changed, so that a session that is killed loses none of it; says nothing when that fails.
void keepSettings();
// Brings in what other sessions have saved since.
void takeStoredSettings();

// The time in which nobody else saves settings, for who moves whole profiles: he has all that is in them, and
// what he has made of it is saved at the end.
class SettingsTurn {
 public:
  SettingsTurn();
  ~SettingsTurn() { keepSettings(); }
  SettingsTurn(const SettingsTurn&) = delete;
  SettingsTurn& operator=(const SettingsTurn&) = delete;

 private:
  const FileTurn turn_;
};
