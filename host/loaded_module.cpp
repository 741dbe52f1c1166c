/*
 * Loads a library, initialises it through its entry function, and later unloads and frees it while
 * keeping account of what it has taken from the host. For a user's library the ledger also knows
 * the range of its code, and what it took while loading is subtracted from the common counts. That
 * account is given back before the library is told to unload, so that its own releases balance.
 * Exceptions from the library's functions are turned into texts while its code is still there.
 */
#include "host/loaded_module.h"

#include <dlfcn.h>
#include <link.h>

#include <algorithm>
#include <filesystem>
#include <stdexcept>

#include "host/applications/thrown.h"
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

// The base address is the same for all code of one library; null stands for code that belongs to
// none.
const void* libraryOf(const void* code) {
  Dl_info found;
  return dladdr(code, &found) ? found.dli_fbase : nullptr;
}

// From the first to the last byte of the library that holds the code.
Ledger::Program programAround(const void* code) {
  struct Search {
    std::uintptr_t code;
    Ledger::Program found;
  } search{reinterpret_cast<std::uintptr_t>(code), {}};
  const auto look = [](dl_phdr_info* library, std::size_t, void* data) {
    Search& wanted = *static_cast<Search*>(data);
    std::uintptr_t first = ~std::uintptr_t{0}, last = 0;
    for (int i = 0; i < library->dlpi_phnum; ++i) {
      const auto& part = library->dlpi_phdr[i];
      if (part.p_type != PT_LOAD) continue;
      // Addresses in the file are relative to where the library was loaded: at 0x7000, parts at 0
      // with 0x200 bytes and at 0x1000 with 0x300 bytes give 0x7000 to 0x8300.
      first = std::min(first, library->dlpi_addr + part.p_vaddr);
      last = std::max(last, library->dlpi_addr + part.p_vaddr + part.p_memsz);
    }
    // The end lies one past the last byte. A library without loadable parts keeps the start values
    // and can't match. Answering 0 goes on to the next library, 1 ends the search.
    if (wanted.code < first || wanted.code >= last) return 0;
    wanted.found = {reinterpret_cast<const void*>(first), reinterpret_cast<const void*>(last)};
    return 1;
  };
  dl_iterate_phdr(look, &search);
  return search.found;
}

// What it throws has its code in the library, and is gone before that goes.
template <typename Call>
std::string thrownBy(Call call) {
  try {
    call();
    return {};
  } catch (...) {
    return describeThrown();
  }
}

}  // namespace

// The counts are taken before dlopen(), which already runs the library's static initialisers. This
// rests on before_ being declared ahead of library_.
LoadedModule::LoadedModule(Host& host, const std::string& path, Of owner)
    : host_(host),
      name_(text::fromFileName(std::filesystem::path(path).stem().native())),
      before_(host.machine.ledger.counts()),
      library_(dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL)) {
  if (!library_) throw std::runtime_error(dlerror());
  host.machine.modules[name_].library = library_;
  addModuleResources(host.machine.modules[name_]);
  attach_ = reinterpret_cast<Attach>(symbol("DllMain"));
  entry_ = reinterpret_cast<Entry>(symbol("kxrxEntryPoint"));
  if (entry_ && owner == Of::User)
    program_ = host.machine.ledger.add(programAround(reinterpret_cast<const void*>(entry_)));
  // A library without the entry function is refused before its DllMain is called, and free() then
  // doesn't detach it either.
  bool isRefused = !entry_;
  std::string thrown = thrownBy(
      [&] { isRefused = isRefused || (attach_ && !attach_(moduleHandle(name_), kAttach, nullptr)); });
  if (!isRefused && thrown.empty()) {
    thrown = thrownBy([&] { send(kInitialise); });
    // Initialising may have stopped halfway, so the library gets the chance to take back what it
    // had registered.
    if (!thrown.empty()) thrownBy([&] { send(kUnload); });
  }
  // No destructor runs for an object whose constructor throws, so the library has to be freed
  // here.
  if (isRefused || !thrown.empty()) {
    free();
    throw std::runtime_error(isRefused ? "it isn't made for this application" : thrown);
  }
  if (program_) openAccount(before_);
}

LoadedModule::~LoadedModule() {
  // The slides that are shown have their code in the library.
  for (const auto& document : host_.documents.all()) document->view.surface.dropSlides();
  // Null after a successful unload(), which has done all of this.
  if (library_) {
    // Others may have taken and given meanwhile.
    const Ledger::Counts others = program_ ? host_.machine.ledger.counts() : before_;
    giveBackAccount();
    thrownBy([&] { send(kUnload); });
    // Asked before free(), which removes the program from the ledger.
    const std::wstring own = program_ ? program_->look() : L"";
    free();
    const std::wstring held = own + host_.machine.ledger.heldSince(others);
    if (host_.commandLine.tellsOfLeaks && !held.empty())
      host_.machine.faults.add(text::format(L"%s was unloaded and left behind: %s", name_, held));
  }
}

// The library is detached while its code is still loaded, and dlclose() comes last. The null left
// in library_ tells the destructor that nothing remains to be done. entry_ keeps its old address,
// so send() must not be called afterwards.
void LoadedModule::free() {
  if (attach_ && entry_) thrownBy([&] { attach_(moduleHandle(name_), kDetach, nullptr); });
  host_.machine.modules[name_].library = nullptr;
  if (program_) host_.machine.ledger.remove(std::exchange(program_, nullptr));
  dlclose(std::exchange(library_, nullptr));
}

void LoadedModule::openAccount(const Ledger::Counts& before) {
  Ledger& ledger = host_.machine.ledger;
  account_ = ledger.changesSince(before);
  ledger.change(account_, -1);
}

void LoadedModule::giveBackAccount() { host_.machine.ledger.change(std::exchange(account_, {}), 1); }

std::wstring LoadedModule::unload() {
  // Only for a library with an entry in the ledger, that is, one loaded as Of::User, since
  // program_ is used below without a test.
  const void* own = libraryOf(reinterpret_cast<const void*>(entry_));
  if (host_.commandLine.isRunning(
          [&](KxCommandHandler handler) { return libraryOf(reinterpret_cast<const void*>(handler)) == own; }))
    return L"one of its commands is running";
  // Taken before the account is given back, so that a failed unload can open it anew. With 10
  // counted and 3 in the account, giving back makes 13; if unloading releases 2 and initialising
  // takes 2 again, the change since 10 is once more 3.
  const Ledger::Counts others = host_.machine.ledger.counts();
  giveBackAccount();
  thrownBy([&] { send(kUnload); });
  if (const std::wstring held = program_->look(); !held.empty()) {
    thrownBy([&] { send(kInitialise); });
    openAccount(others);
    return text::format(L"what it has registered is still there (%s)", held);
  }
  free();
  return {};
}

void* LoadedModule::symbol(const char* name) const { return dlsym(library_, name); }
