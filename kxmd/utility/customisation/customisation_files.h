#pragma once

#include <optional>

#include "kxbase/string.h"

// Whether a command must ask on the command line instead of in its dialog.
bool useCommandLineForm();

// The file that a name stands for, which may lack its extension; none when there is none.
std::optional<KxString> resolveCustomizationFile(const KxString& name);
// Lets the user choose one.
std::optional<KxString> browseCustomizationFile();

// The main customisation file of the user's profile; empty when it isn't known.
KxString mainCustomizationFile();

void reportLoaded(const KxString& group);
// Says whether it has gone.
void unloadGroup(const KxString& group);
