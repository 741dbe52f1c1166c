#pragma once

#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

class Applications;
class AutomaticSave;
class CVrLispEngine;
class CommandLine;
class Commands;
class Documents;
class Drawings;
class FieldEvaluators;
class FieldServices;
class FontTable;
class GeneralServices;
class HostEditor;
class HostSystem;
class HostWindow;
class KxApStatusBar;
class Machine;
class MacroManager;
class Prompts;
struct Rx;
class Selection;
class StartupLoaders;
class StatusBar;
class TableService;
class Variables;

// The host application. One lives at a time, and owns the machine it runs on. It only declares its parts: who
// uses one includes that part's header. Those that few know of are made with part().
class Host {
  struct Parts;
  std::unique_ptr<Parts> parts_;

 public:
  Host();
  ~Host();
  Host(const Host&) = delete;
  Host& operator=(const Host&) = delete;

  static Host& current();
  static Host* find();

  Machine& machine;
  HostWindow& frame;
  HostWindow& statusBar;
  HostWindow& clientArea;
  Rx& rx;
  FontTable& fonts;
  Drawings& drawings;
  FieldEvaluators& fieldEvaluators;
  HostEditor& editor;
  GeneralServices& generalServices;
  FieldServices& fieldServices;
  Variables& variables;
  Prompts& prompts;
  Selection& selection;
  Commands& commands;
  CommandLine& commandLine;
  Documents& documents;
  HostSystem& system;
  AutomaticSave& automaticSave;
  Applications& applications;
  TableService& tableService;
  StartupLoaders& startupLoaders;
  MacroManager& vba;
  StatusBar& applicationStatusBar;
  CVrLispEngine* lispEngine = nullptr;
  KxApStatusBar* statusBarPart;
  std::wstring folder = L"C:\\Program Files\\Kestrix";  // of the application
  std::wstring loginName = L"User";
  std::wstring documentsFolder = L"C:\\Documents";  // of the user
  std::wstring spareFolder;                         // for what can't be kept on drive C; may be empty
  std::vector<std::wstring> supportPath;            // where files are looked for by name
  std::map<std::wstring, std::wstring> environment;

  // Made when it is first wanted.
  template <typename Part>
  Part& part() {
    std::shared_ptr<void>& held = otherParts_[typeid(Part)];
    if (!held) held = std::make_shared<Part>();
    return *static_cast<Part*>(held.get());
  }

 private:
  std::map<std::type_index, std::shared_ptr<void>> otherParts_;
};
