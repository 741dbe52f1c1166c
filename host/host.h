#pragma once

#include <typeindex>

#include "host/applications/applications.h"
#include "host/files/recovery.h"
#include "host/kxbase/rx.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/field_services.h"
#include "host/kxcore/general_services.h"
#include "host/kxcore/host_window.h"
#include "host/kxcore/main_thread.h"
#include "host/kxcore/mdi_client.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/status_bar.h"
#include "host/kxcore/system.h"
#include "host/kxcore/table_service.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/field_evaluators.h"
#include "host/text/fonts.h"
#include "host/vba/manager.h"
#include "platform/machine/machine.h"

// The host application. One lives at a time, and owns the machine it runs on.
class Host {
 public:
  Host();
  ~Host();
  Host(const Host&) = delete;
  Host& operator=(const Host&) = delete;

  static Host& current();
  static Host* find();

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
  CommandLine commandLine{*this};
  Documents documents;
  HostSystem system;
  AutomaticSave automaticSave;
  Applications applications;
  TableService tableService;
  StartupLoaders startupLoaders;
  MacroManager vba;
  CVrLispEngine* lispEngine = nullptr;
  StatusBar applicationStatusBar;
  KxApStatusBar* statusBarPart = &applicationStatusBar;
  std::wstring folder = L"C:\\Program Files\\Kestrix";  // of the application
  std::wstring loginName = L"User";
  std::wstring documentsFolder = L"C:\\Documents";  // of the user
  std::wstring spareFolder;                         // for what can't be kept on drive C; may be empty
  // What only some parts know of; made when it is first wanted.
  template <typename Part>
  Part& part() {
    std::shared_ptr<void>& held = parts_[typeid(Part)];
    if (!held) held = std::make_shared<Part>();
    return *static_cast<Part*>(held.get());
  }

  std::vector<std::wstring> supportPath;  // where files are looked for by name
  std::map<std::wstring, std::wstring> environment;

 private:
  std::map<std::type_index, std::shared_ptr<void>> parts_;
};
