#include "host/host.h"

#include <dlfcn.h>

#include <cstdio>
#include <cstdlib>

#include "host/applications/applications.h"
#include "host/clipboard/drag_manager.h"
#include "host/commands/all_commands.h"
#include "host/files/log_file.h"
#include "host/files/recovery.h"
#include "host/frame/host_window.h"
#include "host/frame/main_thread.h"
#include "host/frame/mdi_client.h"
#include "host/frame/status_bar.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/drawing_notices.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/field_services.h"
#include "host/kxcore/general_services.h"
#include "host/kxcore/input_state.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/session_lines.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "host/kxdb/references/shown_drawings.h"
#include "host/resources/resources.h"
#include "host/services.h"
#include "host/text/fonts.h"
#include "host/vba/manager.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"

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
  connectDrawings(*this);
  addServices(*this);
  addCommands(commands);
  vba.start();
  machine.pump.idleHandlers.add([] { Host::current().system.frameServices.runDeferredCalls(); });
  machine.pump.beforeGivingUp = keepUnsavedDrawings;
  machine.input.pixelOf = pixelOfPoint;
  machine.pump.showBeside = [this] {
    applicationStatusBar.showTray();
    drawings.partsShown = 0;
    drawings.hasLeftPartsOut = false;
  };
  machine.pump.takeBeside = [this](const Step& step) {
    return part<DragManager>().take(step) || applicationStatusBar.take(step);
  };
  machine.user.isFarewell = [this](std::wstring_view line) { return commandLine.isFarewell(line); };
  machine.user.knowsBeside = [this](std::wstring_view name) { return applicationStatusBar.hasItem(name); };
  machine.files.isInUse = [this](const std::wstring& path) {
    const Document* current = documents.current();
    return documents.findFile(path) || (current && showsFile(*current->database, path));
  };
  machine.transcript.listeners.push_back([this](const Transcript::Entry& entry) {
    writeLogFile(*this, entry);
    if (isOnCommandLine(entry.channel)) part<SessionLines>().add(entry.text);
  });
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
