#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The viewports of model space that are shown together, or were when they were saved under a name.
struct VportsConfiguration {
  KxString name;  // in capitals
  // What the user changes in a dialog until he confirms it.
  KxString displayName;
  bool deleted = false;
  KxArray<KxDbObjectId> ids;  // of its records, in the order of their table
};

// The configurations of a drawing as they were when they were collected.
struct VportsConfigurationSet {
  KxDbDatabase* database = nullptr;
  KxArray<VportsConfiguration> configurations;
  bool visualStyleChanged = false;  // by a configuration that was applied since
};

void collectConfigurations(VportsConfigurationSet& set, KxDbDatabase* database);

bool isActiveConfigurationName(const KxString& name);
// Both answer -1 when there is none. The active configuration isn't found by its name.
int findConfiguration(const VportsConfigurationSet& set, const KxString& name);
int activeConfigurationIndex(const VportsConfigurationSet& set);

// Whether the view shows model space in viewports that the host has numbered.
bool isTiledModelView();
int currentViewportNumber();
// The record that shows the viewport; null when none does.
KxDbObjectId findRecordByViewportNumber(const VportsConfiguration& configuration, int number);

// On the command line. From the main prompt the viewports that are shown are listed with their numbers.
void printConfiguration(const VportsConfiguration& configuration, bool fromMainPrompt);
void listConfigurations(const VportsConfigurationSet& set, const KxString& pattern, bool fromMainPrompt);
