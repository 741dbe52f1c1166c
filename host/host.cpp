#include "host/host.h"

#include <dlfcn.h>

#include <cstdio>
#include <cstdlib>

#include "host/commands/attribute_commands.h"
#include "host/commands/block_commands.h"
#include "host/commands/curve_commands.h"
#include "host/commands/dimension_commands.h"
#include "host/commands/drawing_commands.h"
#include "host/commands/layout_commands.h"
#include "host/commands/moving_commands.h"
#include "host/commands/named_object_command.h"
#include "host/commands/properties_command.h"
#include "host/commands/table_command.h"
#include "host/commands/view_commands.h"
#include "host/files/log_file.h"
#include "host/kxcore/edit_services.h"
#include "host/kxcore/variable_names.h"
#include "host/kxdb/annotation_protocols.h"
#include "host/kxdb/data_link_updates.h"
#include "host/kxdb/dimensions/services.h"
#include "host/kxdb/viewport_data.h"
#include "host/resources/resources.h"
#include "host/sheetset/sheet_sets.h"

namespace {
Host* currentHost = nullptr;

void* ownLibrary() {
  Dl_info own;
  return dladdr(reinterpret_cast<void*>(&ownLibrary), &own) ? dlopen(own.dli_fname, RTLD_NOW | RTLD_NOLOAD)
                                                            : nullptr;
}

}  // namespace

Host::Host() {
  currentHost = this;
  machine.windows.main = frame.handle();
  system.documentsPart = &documents;
  // Code finds the host's own functions in it, whatever else has the same names.
  machine.modules[L"kxdb"].library = ownLibrary();
  addResources(machine.modules[L"kstxres"]);
  rx.registry.atPut(L"KxEditor", &editor);
  rx.registry.atPut(L"ServiceDictionary", &rx.namedServices);
  rx.services[KxEdGeneralServices::kNumber] = &generalServices;
  rx.services[KxEdFieldServices::kNumber] = &fieldServices;
  rx.registry.atPut(L"ACRX_REGISTERED_COMMANDS", &commands);
  addDrawingCommands(commands);
  addViewCommands(commands);
  addBlockCommands(commands);
  addAttributeCommands(commands);
  addLayoutCommands(commands);
  addPropertiesCommand(commands);
  addNamedObjectCommand(commands);
  addTableCommand(commands);
  addDataLinkUpdates();
  system.namedObjects.add(CVrTableService::kName, &tableService);
  addCurveCommands(commands);
  addMovingCommands(commands);
  addDimensionCommands(commands);
  addViewportData();
  addAnnotationProtocols();
  addDimensionServices();
  system.namedObjects.add(CVrEditInteractive::kName, &part<EditInteractive>());
  rx.registry.atPut(VariableNames::kName, &part<VariableNames>());
  addSheetSets(commands);
  vba.start();
  machine.pump.idleHandlers.add([] { Host::current().system.frameServices.runDeferredCalls(); });
  machine.pump.beforeGivingUp = keepUnsavedDrawings;
  machine.transcript.listeners.push_back(
      [this](const Transcript::Entry& entry) { writeLogFile(*this, entry); });
  machine.ledger = {};  // counts what others hold
}
Host::~Host() {
  applications.unloadAll();
  currentHost = nullptr;
}

Host* Host::find() { return currentHost; }

Host& Host::current() {
  if (!currentHost) {
    std::fputs("there is no host yet\n", stderr);
    std::abort();
  }
  return *currentHost;
}
