#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "host/applications/private_copies.h"
#include "host/loaded_module.h"
#include "kxcore/applications.h"
#include "platform/machine/ledger.h"

// All modules, of whatever kind, that were loaded into the host.
class Applications : public CVrApplications {
 public:
  // The last one first.
  void unloadAll();

  // The module that came with the host; nobody but the host unloads it.
  void addOwn(const std::wstring& path);

  // Each changes its list to what was done, in the list's order. The user hears of the others.
  void load(KxArray<KxString>& paths);
  void unload(KxArray<KxString>& paths);

  void loadedAppNames(KxArray<KxString>& names) const override;
  CVrApplication* findApp(const wchar_t* name, bool byPath) const override;
  void otherLoadedNames(KxArray<KxString>&) const override {}
  int prepareManagedLoad(const wchar_t* path) override;

  int managedState = 1;  // there is no .NET

 private:
  struct Application : CVrApplication {
    void path(KxString& full) const override { full = file; }
    bool isLoaded() const override { return true; }
    bool isHidden() const override { return false; }
    bool isLocked() const override { return !library; }

    std::wstring file;
    std::unique_ptr<LoadedModule> library;  // none for the host's own
    PrivateCopies::Paths copies;            // the first is loaded in place of the file
  };

  // Why it can't be; empty when it is loaded.
  std::wstring load(const std::wstring& path);
  std::wstring unload(const std::wstring& path);

  void loadLibrary(const std::wstring& path);
  void tellWhatStays(const PrivateCopies::Paths& copies) const;

  PrivateCopies copies_;
  std::vector<std::unique_ptr<Application>> loaded_;
};

class StartupLoaders : public CVrStartupLoaders {
 public:
  void add(Loader binaries, Loader scripts, int phase) override;
  void clear() override;
  // Calls those that are registered, in the order of their phases.
  void run() const;

 private:
  struct Phase {
    Loader binaries;
    Loader scripts;
    int number;

    Ledger::Callee callee() const {
      return {reinterpret_cast<const void*>(binaries), reinterpret_cast<const void*>(scripts)};
    }
  };
  std::vector<Phase> phases_;
};
