#pragma once

// The user's settings, which last from one session to the next. Damaged ones are kept beside the new ones.
void loadSettings();
void saveSettings();
// Saves what has changed, so that a session that is killed loses none of it; says nothing when that fails.
void keepSettings();
