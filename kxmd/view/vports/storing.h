#pragma once

#include "view/vports/configurations.h"

// Each answers false when it couldn't be done, and the drawing then has what it had.

// Under a name that another configuration may have had until now.
bool saveActiveConfiguration(const VportsConfigurationSet& set, const KxString& name);
// Shows the viewports of a saved configuration.
bool restoreConfiguration(const VportsConfigurationSet& set, const KxString& name);
// False also when there is no such configuration.
bool deleteConfiguration(const VportsConfigurationSet& set, const KxString& name);
// What the user has renamed or deleted in the set.
bool commitConfigurationEdits(const VportsConfigurationSet& set);
