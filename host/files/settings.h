#pragma once

// The user's settings, which last from one session to the next. Damaged ones are kept beside the new ones.
void loadSettings();
void saveSettings();
