#include "host/host.h"

#include <dlfcn.h>

#include <cstdio>
#include <cstdlib>

#include "host/applications/applications.h"
#include "host/clipboard/clip_manager.h"
#include "host/clipboard/clone_service.h"
#include "host/clipboard/data_manager.h"
#include "host/clipboard/drag_manager.h"
#include "host/clipboard/file_drop.h"
#include "host/commands/attribute_commands.h"
#include "host/commands/block_commands.h"
#include "host/commands/curve_commands.h"
#include "host/commands/data_link_command.h"
#include "host/commands/dimension_commands.h"
#include "host/commands/drawing_commands.h"
#include "host/commands/external_references_command.h"
#include "host/commands/hyperlink_command.h"
#include "host/commands/layout_commands.h"
#include "host/commands/moving_commands.h"
#include "host/commands/named_object_command.h"
#include "host/commands/properties_command.h"
#include "host/commands/table_command.h"
#include "host/commands/view_commands.h"
#include "host/files/log_file.h"
#include "host/files/recovery.h"
#include "host/frame/host_window.h"
#include "host/frame/main_thread.h"
#include "host/frame/mdi_client.h"
#include "host/frame/security_options.h"
#include "host/frame/status_bar.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/drawing_notices.h"
#include "host/kxcore/edit_notices.h"
#include "host/kxcore/edit_services.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/field_services.h"
#include "host/kxcore/general_services.h"
#include "host/kxcore/ole_services.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/tool_tip_service.h"
#include "host/kxcore/variable_names.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/annotation_protocols.h"
#include "host/kxdb/data_link_updates.h"
#include "host/kxdb/dimensions/services.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/hatch_services.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/xref_service.h"
#include "host/kxdb/viewport_data.h"
#include "host/plotting/plotting.h"
#include "host/resources/resources.h"
#include "host/sheetset/sheet_sets.h"
#include "host/text/fonts.h"
#include "host/vba/manager.h"
#include "host/view/picture_service.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"

namespace {
Host* currentHost = nullptr;

void* ownLibrary() {
  Dl_info own;
  return dladdr(reinterpret_cast<void*>(&ownLibrary), &own) ? dlopen(own.dli_fname, RTLD_NOW | RTLD_NOLOAD)
                                                            : nullptr;
}

}  // namespace

struct Host::Parts {
  explicit Parts(Host& host) : commandLine(host) {}

  Machine machine;
  HostWindow frame{{.style = WS_VISIBLE,
                    .text = L"KSTX",
                    .place = {0, 0, 1280, 900},
                    .procedure = mainThreadProcedure,
                    .isSeen = true}};
  HostWindow statusBar{{.parent = frame.handle(), .style = WS_CHILD | WS_VISIBLE, .id = 59393}};
  HostWindow clientArea{{.parent = frame.handle(),
                         .style = WS_CHILD | WS_VISIBLE,
                         .id = 0xE900,
                         .procedure = mdiClientProcedure}};
  Rx rx;
  FontTable fonts;
  Drawings drawings;
  FieldEvaluators fieldEvaluators;
  HostEditor editor;
  GeneralServices generalServices;
  FieldServices fieldServices;
  Variables variables;
  Prompts prompts;
  Selection selection;
  Commands commands;
  CommandLine commandLine;
  Documents documents;
  HostSystem system;
  AutomaticSave automaticSave;
  Applications applications;
  TableService tableService;
  StartupLoaders startupLoaders;
  MacroManager vba;
  StatusBar applicationStatusBar;
};

Host::Host()
    : parts_(std::make_unique<Parts>(*this)),
      machine(parts_->machine),
      frame(parts_->frame),
      statusBar(parts_->statusBar),
      clientArea(parts_->clientArea),
      rx(parts_->rx),
      fonts(parts_->fonts),
      drawings(parts_->drawings),
      fieldEvaluators(parts_->fieldEvaluators),
      editor(parts_->editor),
      generalServices(parts_->generalServices),
      fieldServices(parts_->fieldServices),
      variables(parts_->variables),
      prompts(parts_->prompts),
      selection(parts_->selection),
      commands(parts_->commands),
      commandLine(parts_->commandLine),
      documents(parts_->documents),
      system(parts_->system),
      automaticSave(parts_->automaticSave),
      applications(parts_->applications),
      tableService(parts_->tableService),
      startupLoaders(parts_->startupLoaders),
      vba(parts_->vba),
      applicationStatusBar(parts_->applicationStatusBar),
      statusBarPart(&applicationStatusBar) {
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
  rx.services[KxEdToolTipService::kNumber] = &part<ToolTipService>();
  rx.services[KxGiPictureService::kNumber] = &part<PictureService>();
  rx.services[KxDbHatchServices::kNumber] = &part<HatchServices>();
  rx.services[KxEdReferenceEditNotices::kNumber] = &part<ReferenceEditNotices>();
  // One service for several matters, each with an interface of its own.
  KxEdFieldServices::desc()->addX(OleFrameService::desc(), &part<OleFrames>());
  rx.registry.atPut(L"ACRX_REGISTERED_COMMANDS", &commands);
  addDrawingCommands(commands);
  addViewCommands(commands);
  addBlockCommands(commands);
  addAttributeCommands(commands);
  addLayoutCommands(commands);
  addPropertiesCommand(commands);
  addNamedObjectCommand(commands);
  addTableCommand(commands);
  addDataLinkCommand(commands);
  addExternalReferencesCommand(commands);
  addHyperlinkCommand(commands);
  connectDrawings(*this);
  addDataLinkUpdates();
  system.namedObjects.add(CVrTableService::kName, &tableService);
  system.namedObjects.add(CVrXrefService::kName, &part<XrefService>());
  addCurveCommands(commands);
  addMovingCommands(commands);
  addDimensionCommands(commands);
  addViewportData();
  addAnnotationProtocols();
  addDimensionServices();
  system.namedObjects.add(CVrEditInteractive::kName, &part<EditInteractive>());
  system.namedObjects.add(CVrEditAttribute::kName, &part<AttributeQuestions>());
  system.namedObjects.add(CVrFileDropHandler::kName, &part<FileDropHandler>());
  system.namedCallbacks.setObject(kClipManagerName, &part<HostClipManager>());
  system.namedCallbacks.setObject(kDataManagerName, &part<HostDataManager>());
  system.namedCallbacks.setObject(CVrDragManager::kName, &part<DragManager>());
  system.namedObjects.add(CVrDeepCloneEntity::kName, &part<CloneService>());
  system.namedObjects.add(CVrPlotSvr::kName, &part<PlotService>());
  system.namedObjects.add(CVrSecurity::kName, &part<SecurityOptions>());
  rx.registry.atPut(VariableNames::kName, &part<VariableNames>());
  addSheetSets(commands);
  vba.start();
  machine.pump.idleHandlers.add([] { Host::current().system.frameServices.runDeferredCalls(); });
  machine.pump.beforeGivingUp = keepUnsavedDrawings;
  machine.pump.showBeside = [this] { applicationStatusBar.showTray(); };
  machine.pump.takeBeside = [this](const Step& step) {
    return part<DragManager>().take(step) || applicationStatusBar.take(step);
  };
  machine.files.isInUse = [this](const std::wstring& path) {
    const Document* current = documents.current();
    return documents.findFile(path) || (current && showsFile(*current->database, path));
  };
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
