#pragma once

#include <optional>

#include "view/vports/configurations.h"

// Whether a configuration may be saved under the name, also when another one has it: then the user is asked.
// None when he gives up.
std::optional<bool> confirmReplaceConfiguration(const VportsConfigurationSet& set, const KxString& name);
// Tells the user when that failed.
void saveUnderName(const VportsConfigurationSet& set, const KxString& name);
