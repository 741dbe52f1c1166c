#include "host/resources/resources.h"

void addResources(Modules::Module& library) {
  for (const DialogTable* table : {&sessionDialogs, &viewDialogs})
    library.dialogs.insert(table->begin(), table->end());
}

void addModuleResources(Modules::Module& module) { module.accelerators = moduleAccelerators; }
