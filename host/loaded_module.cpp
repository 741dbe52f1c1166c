#include "host/loaded_module.h"

#include <dlfcn.h>

#include <filesystem>
#include <stdexcept>

#include "host/host.h"

namespace {
constexpr DWORD kDetach = 0, kAttach = 1;
constexpr int kInitialise = 1, kUnload = 2;
}  // namespace

LoadedModule::LoadedModule(Host& host, const std::string& path)
    : host_(host),
      name_(std::filesystem::path(path).stem().wstring()),
      before_(host.machine.ledger.counts()),
      library_(dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL)) {
  if (!library_) throw std::runtime_error(dlerror());
  host.machine.modules[name_].library = library_;
  attach_ = reinterpret_cast<Attach>(symbol("DllMain"));
  entry_ = reinterpret_cast<Entry>(symbol("kxrxEntryPoint"));
  if (!attach_ || !entry_ || !attach_(moduleHandle(name_), kAttach, nullptr)) {
    dlclose(library_);
    throw std::runtime_error(path + " refuses to be loaded");
  }
  send(kInitialise);
}

LoadedModule::~LoadedModule() {
  // The slides that are shown have their code in the library.
  for (const auto& document : host_.documents.all()) document->view.surface.dropSlides();
  send(kUnload);
  attach_(moduleHandle(name_), kDetach, nullptr);
  host_.machine.modules[name_].library = nullptr;
  dlclose(library_);
  const std::wstring held = host_.machine.ledger.heldSince(before_);
  if (!held.empty())
    host_.machine.faults.add(text::format(L"%s was unloaded and left behind: %s", name_, held));
}

void* LoadedModule::symbol(const char* name) const { return dlsym(library_, name); }
