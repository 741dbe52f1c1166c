#include "host/loaded_module.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/resources/resources.h"
#include "host/view/drawing_view.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/strings/file_names.h"

namespace {

constexpr DWORD kDetach = 0, kAttach = 1;
constexpr int kInitialise = 1, kUnload = 2;

const void* libraryOf(const void* code) {
  Dl_info found;
  return dladdr(code, &found) ? found.dli_fbase : nullptr;
}

}  // namespace

LoadedModule::LoadedModule(Host& host, const std::string& path)
    : host_(host),
      name_(text::fromFileName(std::filesystem::path(path).stem().native())),
      before_(host.machine.ledger.counts()),
      library_(dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL)) {
  if (!library_) throw std::runtime_error(dlerror());
  host.machine.modules[name_].library = library_;
  addModuleResources(host.machine.modules[name_]);
  attach_ = reinterpret_cast<Attach>(symbol("DllMain"));
  entry_ = reinterpret_cast<Entry>(symbol("kxrxEntryPoint"));
  if (!entry_ || (attach_ && !attach_(moduleHandle(name_), kAttach, nullptr))) {
    free();
    throw std::runtime_error("it isn't made for this application");
  }
  send(kInitialise);
}

LoadedModule::~LoadedModule() {
  // The slides that are shown have their code in the library.
  for (const auto& document : host_.documents.all()) document->view.surface.dropSlides();
  if (library_) {
    // Others may have taken and given meanwhile.
    const Ledger::Counts others = hasAccount_ ? host_.machine.ledger.counts() : before_;
    giveBackAccount();
    send(kUnload);
    free();
    const std::wstring held = host_.machine.ledger.heldSince(others);
    if (host_.commandLine.tellsOfLeaks && !held.empty())
      host_.machine.faults.add(text::format(L"%s was unloaded and left behind: %s", name_, held));
  }
}

void LoadedModule::free() {
  if (attach_ && entry_) attach_(moduleHandle(name_), kDetach, nullptr);
  host_.machine.modules[name_].library = nullptr;
  dlclose(std::exchange(library_, nullptr));
}

void LoadedModule::openAccount() {
  Ledger& ledger = host_.machine.ledger;
  account_ = ledger.changesSince(before_);
  ledger.change(account_, -1);
  hasAccount_ = true;
}

void LoadedModule::giveBackAccount() { host_.machine.ledger.change(std::exchange(account_, {}), 1); }

std::wstring LoadedModule::unload() {
  const void* own = libraryOf(reinterpret_cast<const void*>(entry_));
  if (host_.commandLine.isRunning(
          [&](KxCommandHandler handler) { return libraryOf(reinterpret_cast<const void*>(handler)) == own; }))
    return L"one of its commands is running";
  Ledger& ledger = host_.machine.ledger;
  const Ledger::Counts others = ledger.counts();
  giveBackAccount();
  send(kUnload);
  if (const std::wstring held = ledger.heldSince(others); !held.empty()) {
    send(kInitialise);
    account_ = ledger.changesSince(others);
    ledger.change(account_, -1);
    return text::format(L"what it has registered is still there (%s)", held);
  }
  free();
  return {};
}

void* LoadedModule::symbol(const char* name) const { return dlsym(library_, name); }
