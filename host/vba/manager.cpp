/*
 * Keeps the loaded macro projects in one list that owns them, and answers the calls that load,
 * find, unload and move them between files and drawings. A project enters the list through add and
 * leaves it through remove, which destroys it. Once start has run, drawings report their creation
 * and their end here, so that macros stored in a drawing come and go with it. Pointers that
 * callers receive refer to projects in this list and are valid until the project is removed.
 */
#include "host/vba/manager.h"

#include <algorithm>

#include "host/files/file_choice.h"
#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/foreign_letters.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/vba/code_objects.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/strings/text_encoding.h"
#include "win/dialog.h"

CVrApp::~CVrApp() = default;
CVrVBAPrjMgr::~CVrVBAPrjMgr() = default;

// Both functions give the host's one manager, seen through two of its bases.
CVrApp* gVrApp() { return &Host::current().vba; }
CVrVBAPrjMgr* kxedGetVBAProjMngImpl() { return &Host::current().vba; }

namespace {

struct MacroFile {
  FileStatus status;
  std::shared_ptr<MacroCode> code = {};  // none when it holds something else
  std::string contents = {};
  Letters letters = Letters::Right;
};

// The code is null both when reading fails and when the text holds no macros; the status tells
// these apart, as it stays Ok in the second case.
MacroFile readMacros(std::wstring_view path) {
  std::string contents;
  const FileStatus status = Host::current().machine.files.read(path, contents);
  if (status != FileStatus::Ok) return {status};
  const DecodedText decoded = decodeText(contents);
  return {status, macroCodeFrom(decoded.text), contents, decoded.letters};
}

// Asks about changes that would be lost; answers whether the project may go.
bool mayGo(MacroProject& project) {
  if (!project.isChanged) return true;
  // A No leaves isChanged set, by which mayEnd recognizes changes that were given up. Cancel, or a
  // Yes whose save fails, keeps the project.
  const int answer = askYesNoCancel(text::format(L"Save changes to %s?", project.place()));
  return answer == IDNO || (answer == IDYES && project.saveChanges() == S_OK);
}

// For C:\work\plan.v2.vbi this gives plan.v2. Without a separator the search yields npos, and npos
// + 1 wraps to 0, so the whole path is taken as the name.
std::wstring nameIn(const std::wstring& path) {
  const std::wstring own = path.substr(path.find_last_of(L"\\/") + 1);
  return own.substr(0, own.find_last_of(L'.'));
}

}  // namespace

void MacroManager::start() { Host::current().documents.addReactor(this); }

void MacroManager::documentCreated(KxApDocument* which) {
  Document& document = *Host::current().documents.find(which);
  const std::wstring& stored = storedMacros(*document.database);
  if (stored.empty()) return;
  if (const auto code = macroCodeFrom(stored)) {
    add(nameIn(document.name), code).embedIn(document);
  } else {
    kxutComplain(L"The macros in %s can't be read.\n", document.name);
  }
}

void MacroManager::documentToBeDestroyed(KxApDocument* document) {
  // Nobody is asked about changes here, because the callback set by embedIn writes them to the
  // drawing's database as they happen.
  if (const MacroProject* embedded = embeddedIn(document)) remove(*embedded);
}

MacroProject& MacroManager::add(std::wstring name, std::shared_ptr<MacroCode> code) {
  // The list holds pointers, so a project stays where it is when the vector grows, and references
  // given out earlier remain valid.
  return *projects_.emplace_back(std::make_unique<MacroProject>(std::move(name), std::move(code)));
}

void MacroManager::remove(const MacroProject& project) {
  std::erase_if(projects_, [&](const auto& own) { return own.get() == &project; });
}

// Compares addresses without reading through the argument, so null gives null.
MacroProject* MacroManager::find(const CVrVBAProject* project) const {
  const auto found =
      std::find_if(projects_.begin(), projects_.end(), [&](const auto& own) { return own.get() == project; });
  return found == projects_.end() ? nullptr : found->get();
}

MacroProject* MacroManager::embeddedIn(const KxApDocument* document) const {
  // Without the test for null, a null document would match the first project that is in no
  // drawing, since its drawing is null too. documentProject passes its argument on unchecked.
  const auto found = std::find_if(projects_.begin(), projects_.end(),
                                  [&](const auto& own) { return document && own->drawing == document; });
  return found == projects_.end() ? nullptr : found->get();
}

MacroProject* MacroManager::findFile(std::wstring_view path) const {
  Files& files = Host::current().machine.files;
  const auto found = std::find_if(projects_.begin(), projects_.end(), [&](const auto& own) {
    return !own->file.empty() && files.isSame(own->file, path);
  });
  return found == projects_.end() ? nullptr : found->get();
}

MacroProject* MacroManager::findAt(std::wstring_view location) const {
  // A match by file comes first. The second search takes only projects without a file, which
  // include the embedded ones, as embedIn clears their file.
  if (MacroProject* project = findFile(location)) return project;
  const auto found = std::find_if(projects_.begin(), projects_.end(), [&](const auto& own) {
    KxString shown;
    own->location(shown);
    return own->file.empty() && text::equalNoCase(shown.view(), location);
  });
  return found == projects_.end() ? nullptr : found->get();
}

bool MacroManager::mayEnd() const {
  // Changes are given up only once no project objects. If the user says No to the first and Cancel
  // to the second, the first is still marked as changed and is asked about again next time.
  std::vector<MacroProject*> givenUp;
  for (const auto& own : projects_) {
    if (!mayGo(*own)) return false;
    if (own->isChanged) givenUp.push_back(own.get());
  }
  for (MacroProject* project : givenUp) project->isChanged = false;
  return true;
}

void MacroManager::initVba() { Machine::current().calls.add(L"initVba"); }

void MacroManager::showVbaEditor() { showCode(L"The code"); }

HRESULT MacroManager::vbaEditor(IVbaEditor** editor) {
  *editor = newEditorObject();
  return S_OK;
}

HRESULT MacroManager::runMacro(LPCWSTR name) {
  std::wstring_view macro = name ? name : L"";
  // For C:\tools.vbi!Module1.Draw the place is C:\tools.vbi, the module Module1 and the procedure
  // Draw. The last mark counts, so the place may contain others.
  const std::size_t mark = macro.rfind(L'!');
  const std::wstring_view place = macro.substr(0, mark == std::wstring_view::npos ? 0 : mark);
  if (mark != std::wstring_view::npos) macro.remove_prefix(mark + 1);
  // Without a dot this is the length of the name: the whole of it is then the module, and the
  // procedure looked for is empty.
  const std::size_t dot = std::min(macro.find(L'.'), macro.size());
  for (const auto& project : projects_) {
    KxString location;
    project->location(location);
    // Without a place, projects are tried in the order they were added, and the first that has the
    // macro answers.
    if (!place.empty() && !text::equalNoCase(location.view(), place)) continue;
    const MacroModule* module = project->code->find(macro.substr(0, dot));
    if (!module || module->isBroken() || !module->find(macro.substr(std::min(dot + 1, macro.size()))))
      continue;
    Machine::current().calls.add(L"runMacro", L"%s!%s", location, macro);
    if (Machine::current().calls.answer(L"runMacro", S_OK) < 0) return E_FAIL;
    // The S_OK below means that the macro was found, not that it ran.
    kxutComplain(L"%s wasn't run: nothing here runs Visual Basic.\n", macro);
    return S_OK;
  }
  return E_FAIL;
}

// The counter only grows, so a number isn't used again after its project was unloaded.
HRESULT MacroManager::newProject(CVrVBAProject** project) {
  *project = &add(text::format(Machine::current().modules.caption(L"全局%d"), ++made_),
                  std::make_shared<MacroCode>());
  return S_OK;
}

HRESULT MacroManager::loadProject(LPCWSTR path, CVrVBAProject** project) {
  // A file that is loaded already gives its existing project, changes included, instead of being
  // read a second time.
  if (findProject(path, project) == S_OK) return S_OK;
  if (Machine::current().calls.answer(L"loadProject", S_OK) == E_ACCESSDENIED) return E_ACCESSDENIED;
  const MacroFile read = readMacros(path);
  if (!read.code) return read.status == FileStatus::NoAccess ? E_ACCESSDENIED : E_FAIL;
  const std::wstring full = Machine::current().files.fullName(path);
  tellOfForeign(read.letters, full);
  MacroProject& loaded = add(nameIn(full), read.code);
  loaded.file = full;
  // Summed from the bytes just read rather than from the file again, so that a later change by
  // others shows when MacroProject::replace compares sums.
  loaded.fileSum = std::hash<std::string>()(read.contents);
  loaded.contents = read.contents;
  *project = &loaded;
  return S_OK;
}

HRESULT MacroManager::findProject(LPCWSTR path, CVrVBAProject** project) {
  *project = findFile(path);
  return *project ? S_OK : E_FAIL;
}

HRESULT MacroManager::unloadProjectFile(LPCWSTR path) { return unloadProject(findAt(path ? path : L"")); }

HRESULT MacroManager::unloadProject(CVrVBAProject* project) {
  MacroProject* own = find(project);
  // The question comes last, so that the user isn't asked about a project that can't be unloaded
  // anyway.
  if (!own || own->drawing || !mayGo(*own)) return E_FAIL;
  remove(*own);
  return S_OK;
}

HRESULT MacroManager::projectCount(LONG* count) {
  *count = static_cast<LONG>(projects_.size());
  return S_OK;
}

// Indexes start at 0 and follow the list, so those behind a removed project move down by one.
HRESULT MacroManager::projectAt(LONG index, CVrVBAProject** project) {
  const bool exists = index >= 0 && index < static_cast<LONG>(projects_.size());
  *project = exists ? projects_[static_cast<std::size_t>(index)].get() : nullptr;
  return exists ? S_OK : E_FAIL;
}

HRESULT MacroManager::embedProject(KxApDocument* which, CVrVBAProject* project, CVrVBAProject** embedded) {
  *embedded = nullptr;
  Document* document = Host::current().documents.find(which);
  const MacroProject* own = find(project);
  if (!document || !own || embeddedIn(document)) return E_FAIL;
  // Going through text gives the drawing code of its own; later changes to the original don't
  // reach it.
  MacroProject& copy = add(own->ownName, macroCodeFrom(toText(*own->code)));
  copy.embedIn(*document);
  *embedded = &copy;
  return S_OK;
}

HRESULT MacroManager::attachProject(KxApDocument* which, CVrVBAProject* project) {
  Document* document = Host::current().documents.find(which);
  MacroProject* own = find(project);
  if (!document || !own || own->drawing) return E_FAIL;
  if (Machine::current().calls.answer(L"attachProject", S_OK) < 0) return E_FAIL;
  // Unlike embedProject, this moves the project itself and replaces what the drawing had. The
  // former one can't be the project being attached, since that is in no drawing yet.
  if (const MacroProject* former = embeddedIn(document)) remove(*former);
  own->embedIn(*document);
  return S_OK;
}

HRESULT MacroManager::extractProject(KxApDocument* document, CVrVBAProject* project) {
  const MacroProject* own = find(project);
  if (!own || !own->drawing || own->drawing != document) return E_FAIL;
  // Taken before remove, which destroys the project that leads to the drawing.
  KxDbDatabase& drawing = *own->drawing->database;
  remove(*own);
  setStoredMacros(drawing, {});
  return S_OK;
}

HRESULT MacroManager::documentProject(KxApDocument* which, CVrVBAProject** project) {
  *project = embeddedIn(which);
  Document* document = Host::current().documents.find(which);
  if (*project || !document) return *project ? S_OK : E_FAIL;
  // A drawing without macros gets an empty project on first request, so asking changes the
  // drawing's list entry.
  MacroProject& made = add(nameIn(document->name), std::make_shared<MacroCode>());
  made.embedIn(*document);
  *project = &made;
  return S_OK;
}

int VbaCompatible(LPCWSTR path, int) {
  Machine& machine = Machine::current();
  machine.calls.add(L"VbaCompatible", L"%s", path);
  // The call log is handed 0 for a file with readable macros and 1 for another, and its answer is
  // returned.
  return static_cast<int>(machine.calls.answer(L"VbaCompatible", readMacros(path).code ? 0 : 1));
}
