/*
 * Loads and unloads program modules in the host, keeps the list of those that are loaded, and runs
 * the loaders registered for the start. A single load goes by the file's ending: macros go to a
 * hook of the macro manager, libraries are copied by PrivateCopies and loaded from the copy. The
 * calls that take a list run the single ones, cut the list down to what succeeded and complain of
 * the rest, so the free functions that load or unload read their result from whether the list came
 * back empty.
 */
#include "host/applications/applications.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/system.h"
#include "host/profiles/profile_manager.h"
#include "host/profiles/started_code.h"
#include "host/vba/manager.h"
#include "kxbase/status.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxdb/services.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/strings/file_names.h"

CVrApplication::~CVrApplication() = default;
CVrApplications::~CVrApplications() = default;
CVrLispEngine::~CVrLispEngine() = default;
CVrStartupLoaders::~CVrStartupLoaders() = default;

namespace {

constexpr std::wstring_view kMacros = L".vbi";
constexpr const wchar_t* kNoFile = L"there is no such file";
constexpr const wchar_t* kLibraries[] = {L".qlx", L".dll", L".dbx"};

bool hasExtension(const KxString& path, std::wstring_view extension) {
  return kxutPathFindExtension(path).compareNoCase(extension) == 0;
}

std::wstring fullName(const wchar_t* name) {
  return Host::current().machine.files.fullName(name ? name : L"");
}

// Found as the user names it: where it says, or along the support path, with the ending of an extension.
std::wstring findExtension(const wchar_t* name) {
  // The name is tried as it stands before an ending is added: "tools" is looked for as "tools",
  // "tools.qlx" and "tools.dbx", in this order.
  for (const std::wstring& ending : {std::wstring(), std::wstring(L".qlx"), std::wstring(L".dbx")}) {
    KxString found;
    const KxString wanted = std::wstring(name ? name : L"") + ending;
    if (kxdbHostApplicationServices()->findFile(found, wanted) == Kstx::eOk && !found.isEmpty())
      return fullName(found);
  }
  return fullName(name);
}

}  // namespace

// Taken off one by one from the back, since clear() promises no order of destruction and a later
// module may use an earlier one.
void Applications::unloadAll() {
  while (!loaded_.empty()) loaded_.pop_back();
}

void Applications::addOwn(const std::wstring& path) {
  // The library stays null, which is what isLocked goes by, so unload refuses this entry.
  auto own = std::make_unique<Application>();
  own->file = fullName(path.c_str());
  loaded_.push_back(std::move(own));
}

std::wstring Applications::load(const std::wstring& path) {
  Files& files = Host::current().machine.files;
  // Has to come before findApp, which would find the old build in the list and let the load pass
  // for done while the old code goes on running.
  for (const auto& application : loaded_)
    if (text::equalNoCase(application->file, path) &&
        std::any_of(application->copies.begin(), application->copies.end(),
                    [&](const auto& copy) { return copies_.hasChanged(copy); }))
      return L"an earlier build of it is loaded, and has to be unloaded first";
  // What is loaded already counts as a success and isn't loaded twice. Only the full path counts,
  // so a file of the same name in another folder is still loaded.
  if (findApp(path.c_str(), true)) return {};
  if (hasExtension(path, kMacros)) {
    if (!files.exists(path)) return kNoFile;
    const CVrApp::ProjectHook hook = Host::current().vba.loadProjectHook;
    return hook && hook(path.c_str()) ? L"" : L"it holds no macros that can be read";
  }
  if (std::none_of(std::begin(kLibraries), std::end(kLibraries),
                   [&](const wchar_t* known) { return hasExtension(path, known); }))
    return L"there is nothing here that runs such files";
  if (!files.exists(path)) return kNoFile;
  try {
    loadLibrary(path);
    return {};
  } catch (const std::runtime_error& refusal) {
    return text::fromUtf8(refusal.what());
  }
}

void Applications::loadLibrary(const std::wstring& path) {
  Host& host = Host::current();
  auto application = std::make_unique<Application>();
  // The entry keeps the path that the user knows, while the copies are made from the real path on
  // the machine. Later searches compare with the former.
  application->file = path;
  application->copies = copies_.add(host.machine.files.real(path));
  try {
    application->library =
        std::make_unique<LoadedModule>(host, application->copies.front().native(), LoadedModule::Of::User);
  } catch (const std::runtime_error&) {
    // The copies were made before the load failed. Those that the loader doesn't hold are deleted
    // here, as no entry will ever refer to them.
    copies_.tidy();
    throw;
  }
  loaded_.push_back(std::move(application));
}

std::wstring Applications::unload(const std::wstring& path) {
  const MacroManager& vba = Host::current().vba;
  if (const MacroProject* macros = vba.findAt(path)) {
    if (macros->drawing) return L"it belongs to its drawing";
    return vba.unloadProjectHook && vba.unloadProjectHook(path.c_str()) ? L"" : L"its changes are kept";
  }
  const auto found = std::find_if(loaded_.begin(), loaded_.end(), [&](const auto& application) {
    return text::equalNoCase(application->file, fullName(path.c_str()));
  });
  if (found == loaded_.end()) return L"it isn't loaded";
  if ((*found)->isLocked()) return L"it belongs to the application";
  // A module that refuses keeps its entry and its copies, and the reason goes back to the caller.
  if (const std::wstring reason = (*found)->library->unload(); !reason.empty()) return reason;
  // Moved out first because erase destroys the entry. Only after that can tidy see which copies
  // have left the memory, and tellWhatStays runs last to name one that hasn't.
  const PrivateCopies::Paths copies = std::move((*found)->copies);
  loaded_.erase(found);
  copies_.tidy();
  tellWhatStays(copies);
  return {};
}

// The first of them keeps those that it uses.
void Applications::tellWhatStays(const PrivateCopies::Paths& copies) const {
  const auto isUsed = [&](const std::filesystem::path& copy) {
    return std::any_of(loaded_.begin(), loaded_.end(), [&](const auto& application) {
      const PrivateCopies::Paths& used = application->copies;
      return std::find(used.begin(), used.end(), copy) != used.end();
    });
  };
  for (const std::filesystem::path& copy : copies) {
    // A copy that another loaded module uses is expected to stay, so it is no news to the user.
    if (isUsed(copy) || !copies_.isInMemory(copy)) continue;
    kxutPrintf(L"%s was unloaded, but %s.\n", text::fromFileName(copy.filename().native()),
               text::fromUtf8(kStaysInMemory));
    return;
  }
}

void Applications::load(KxArray<KxString>& paths) {
  KxArray<KxString> done;
  for (const KxString& path : paths) {
    const std::wstring full = fullName(path);
    if (const std::wstring reason = load(full); reason.empty())
      done.append(full);
    else
      kxutComplain(L"\"%s\" can't be loaded: %s.\n", full, reason);
  }
  // For "a.qlx", which loads, and "b.txt", which doesn't, the caller gets back a list with the
  // full path of "a.qlx" alone.
  paths = done;
}

void Applications::unload(KxArray<KxString>& paths) {
  KxArray<KxString> done;
  for (const KxString& path : paths) {
    if (const std::wstring reason = unload(std::wstring(path.view())); reason.empty())
      done.append(path);
    else
      kxutComplain(L"\"%s\" can't be unloaded: %s.\n", path, reason);
  }
  paths = done;
}

void Applications::loadedAppNames(KxArray<KxString>& names) const {
  for (const auto& application : loaded_) names.append(application->file);
  for (const auto& macros : Host::current().vba.all())
    if (!macros->file.empty()) names.append(macros->file);
}

CVrApplication* Applications::findApp(const wchar_t* name, bool byPath) const {
  const std::wstring wanted = fullName(name);
  for (const auto& application : loaded_) {
    const std::wstring& file = application->file;
    if (text::equalNoCase(file, wanted)) return application.get();
    // Without a backslash, npos + 1 is 0 and the whole text is the name. For "C:\Apps\Tools.qlx",
    // both "tools.qlx" and "TOOLS" match unless byPath is set; macros are looked up by the full
    // path alone.
    const std::wstring own = file.substr(file.find_last_of(L'\\') + 1);
    const std::wstring stem = own.substr(0, own.find_last_of(L'.'));
    if (!byPath && name && (text::equalNoCase(own, name) || text::equalNoCase(stem, name)))
      return application.get();
  }
  return Host::current().vba.findFile(wanted);
}

int Applications::prepareManagedLoad(const wchar_t* path) {
  Host::current().machine.calls.add(L"prepareManagedLoad", L"%s", path);
  return managedState;
}

namespace {

constexpr const wchar_t* kLoaders = L"start-up loaders";

// Its loader passes them over where there is no interpreter. The user hears of them from here.
void tellOfLispWithoutInterpreter() {
  const Host& host = Host::current();
  const RegistryKey* profile = ProfileManager::find(host.system.appInfo.profile);
  if (host.lispEngine || !profile) return;
  KxArray<KxString> files;
  for (const std::wstring& file : startupSuite(*profile))
    if (hasExtension(file, L".lsp") || hasExtension(file, L".vlx") || hasExtension(file, L".fas"))
      files.append(file);
  // None of these endings is one that load can run, so the call serves to give the user a
  // complaint for each file.
  host.applications.load(files);
}

}  // namespace

void StartupLoaders::add(Loader binaries, Loader scripts, int phase) {
  // Added before the ledger is told, because the callee is read from the stored entry. For the
  // same reason clear() gives it back before the entry is removed.
  phases_.push_back({binaries, scripts, phase});
  Machine::current().ledger.take(kLoaders, phases_.back().callee());
}

void StartupLoaders::clear() {
  for (; !phases_.empty(); phases_.pop_back())
    Machine::current().ledger.give(kLoaders, phases_.back().callee());
}

void StartupLoaders::run() const {
  // Works on a copy, so a loader that calls add or clear doesn't disturb the loop. The stable sort
  // keeps the order of registration within a phase.
  std::vector<Phase> phases = phases_;
  std::stable_sort(phases.begin(), phases.end(),
                   [](const Phase& a, const Phase& b) { return a.number < b.number; });
  // What can't be loaded once is told once.
  std::set<Loader> done;
  // A loader registered for phases 1 and 3 runs in phase 1 only.
  for (const Phase& phase : phases)
    for (const Loader loader : {phase.binaries, phase.scripts})
      if (done.insert(loader).second) loader();
  tellOfLispWithoutInterpreter();
}

int kxedQlxLoad(const wchar_t* name) {
  KxArray<KxString> paths{findExtension(name)};
  Host::current().applications.load(paths);
  return paths.isEmpty() ? RTERROR : RTNORM;
}

int kxedQlxUnload(const wchar_t* name) {
  const CVrApplication* application = Host::current().applications.findApp(name, false);
  // A locked module is refused here without a complaint to the user.
  if (!application || application->isLocked()) return RTERROR;
  KxString path;
  application->path(path);
  KxArray<KxString> paths{path};
  Host::current().applications.unload(paths);
  return paths.isEmpty() ? RTERROR : RTNORM;
}

KxResBuf* kxedQlxLoaded() {
  KxArray<KxString> names;
  Host::current().applications.loadedAppNames(names);
  KxResBuf* chain = nullptr;
  // Points at the link to be filled next, at first the head itself, so the first name needs no
  // case of its own and a list without names gives null.
  KxResBuf** end = &chain;
  for (const KxString& name : names) {
    if (hasExtension(name, kMacros)) continue;
    *end = kxutNewRb(RTSTR);
    (*end)->text = kxutNewString(name);
    end = &(*end)->next;
  }
  return chain;
}

bool kxrxLoadModule(const wchar_t* path, bool, bool) {
  // The path isn't looked for along the support path, as kxedQlxLoad does, and both flags are
  // ignored.
  KxArray<KxString> paths{path};
  Host::current().applications.load(paths);
  return !paths.isEmpty();
}
