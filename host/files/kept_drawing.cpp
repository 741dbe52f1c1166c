#include "host/files/kept_drawing.h"

#include <fcntl.h>
#include <sys/stat.h>

#include <algorithm>
#include <cerrno>
#include <cwchar>
#include <sstream>
#include <utility>

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxcore/path_parts.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/owned_file.h"
#include "platform/machine/shared_folder.h"
#include "platform/strings/file_names.h"
#include "strings/one_of.h"

namespace {

constexpr std::wstring_view kNote = L".from";

Files& files() { return Host::current().machine.files; }

constexpr const wchar_t* kOwnFolder = L"C:\\Recovered";

// Empty when the user hasn't chosen any.
std::wstring chosenFolder() {
  const auto chosen = std::get<std::wstring>(*Host::current().variables.get(L"SAVEFILEPATH"));
  return chosen.empty() ? chosen : files().fullName(chosen);
}

std::vector<std::wstring> folders() {
  std::vector<std::wstring> all{kOwnFolder};
  if (const std::wstring chosen = chosenFolder(); !chosen.empty() && !text::equalNoCase(chosen, kOwnFolder))
    all.insert(all.begin(), chosen);
  if (!Host::current().spareFolder.empty()) all.push_back(Host::current().spareFolder);
  return all;
}

// One on each line. The user may have chosen others since, and what was left in these still waits for him.
constexpr const wchar_t* kChosenFolders = L"C:\\Recovered\\folders.txt";

std::vector<std::wstring> foldersWithCopies() {
  std::vector<std::wstring> all = folders();
  std::string lines;
  files().read(kChosenFolders, lines);
  std::istringstream list(lines);
  for (std::string line; std::getline(list, line);)
    if (const std::wstring folder = text::fromUtf8(line); !text::isOneOf(folder, all)) all.push_back(folder);
  return all;
}

void rememberFolder(const std::wstring& folder) {
  if (folder == kOwnFolder || folder == Host::current().spareFolder) return;
  std::string lines;
  files().read(kChosenFolders, lines);
  const std::string line = text::toUtf8(folder) + "\n";
  if (("\n" + lines).find("\n" + line) != std::string::npos) return;
  files().makeFolder(kOwnFolder);
  files().replace(kChosenFolders, lines + line);
}

// Others can make folders where the spare one lies, also at any time later.
bool isSafe(const std::wstring& folder) {
  return folder != Host::current().spareFolder || isUsersAlone(files().real(folder));
}
bool makeSafe(const std::wstring& folder) {
  return folder == Host::current().spareFolder ? makeUsersAlone(files().real(folder))
                                               : files().makeFolder(folder) == FileStatus::Ok;
}

// Later sessions look nowhere else.
bool isInUse(const std::wstring& folder) {
  const std::vector<std::wstring> all = folders();
  return std::find(all.begin(), all.end(), folder) != all.end() && isSafe(folder);
}

// Short enough for a number and the note's ending behind it.
std::wstring shortened(KxString name, const wchar_t* extension) {
  constexpr std::size_t kLongest = 240;  // bytes, of the 255 that disks allow
  kxutPathRenameExtension(name, L"");
  std::wstring start(name.view());
  while (text::toFileName(start).size() + std::wcslen(extension) > kLongest) start.pop_back();
  return start + extension;
}

std::string home() { return files().real(L"C:\\"); }

// All homes of a user share the spare folder, and may share the chosen one, so that a note there has a last
// line with its home.
std::string noteText(const std::wstring& folder, const std::wstring& name) {
  return text::toUtf8(name) + (folder == kOwnFolder ? "" : "\n" + home());
}

// Where the system doesn't know it, the home counts as older than anything.
bool isHomeOlderThan(std::int64_t date) {
  struct statx found {};
  const bool isKnown =
      statx(AT_FDCWD, home().c_str(), 0, STATX_BTIME, &found) == 0 && found.stx_mask & STATX_BTIME;
  return !isKnown || found.stx_btime.tv_sec <= date;
}

// Takes the home off the note. Earlier versions named none: then it may be any that was there at that time.
bool isOfThisHome(const std::wstring& folder, const LeftDrawing& left, std::string& note) {
  const std::size_t end = folder == kOwnFolder ? std::string::npos : note.rfind('\n');
  if (end == std::string::npos) return folder == kOwnFolder || isHomeOlderThan(left.written);
  const bool isOwn = note.substr(end + 1) == home();
  note.resize(end);
  return isOwn;
}

// Gives the copy the first free name. Another session may take that first, and then it is the next one.
std::unique_ptr<OwnedFile> noteFor(std::wstring& copy) {
  constexpr int kMostTries = 1000;
  const std::wstring wanted = copy;
  std::unique_ptr<OwnedFile> note;
  for (int i = 0; i < kMostTries && (!note || note->error() == EEXIST); ++i) {
    copy = files().freeName(wanted, kNote);
    note = std::make_unique<OwnedFile>(files().real(copy + std::wstring(kNote)), 0666);
  }
  return note;
}

// The note goes last, for a copy without one would be taken for the user's own.
void removeWithNote(const std::wstring& path) {
  files().remove(path);
  files().remove(path + std::wstring(kNote));
}

}  // namespace

KeptDrawing::KeptDrawing() = default;
KeptDrawing::~KeptDrawing() = default;

bool KeptDrawing::write(const KxDbDatabase& drawing, const std::wstring& name, bool isBeforeStep) {
  return write(name, L".dwg", [&](const std::wstring& path) {
    return writeDrawing(drawing, path, isBeforeStep) == Kstx::eOk;
  });
}

bool KeptDrawing::write(const std::wstring& name, const wchar_t* extension, const Writer& writeTo) {
  if (std::exchange(name_, name) != name) remove();
  if (note_ && isInUse(path_.substr(0, path_.rfind(L'\\'))) && writeTo(path_)) return true;
  const KxString own = fileNameOf(name);
  for (const std::wstring& folder : folders()) {
    if (!makeSafe(folder)) continue;
    std::wstring path = folder + L"\\" + shortened(own, extension);
    auto note = noteFor(path);
    if (note->error()) continue;
    if (!note->write(noteText(folder, name)) || !writeTo(path)) {
      removeWithNote(path);
      continue;
    }
    rememberFolder(folder);
    remove();
    path_ = path;
    note_ = std::move(note);
    return true;
  }
  return false;
}

void KeptDrawing::remove() {
  if (!note_) return;
  removeWithNote(path_);
  note_.reset();
}

std::vector<LeftDrawing> leftDrawings() {
  std::vector<LeftDrawing> all;
  for (const std::wstring& folder : foldersWithCopies()) {
    if (!isSafe(folder)) continue;
    for (const Files::Entry& entry : files().list(folder)) {
      const std::wstring note = folder + L"\\" + entry.name;
      if (!entry.name.ends_with(kNote) || !OwnedFile::isLeft(files().real(note))) continue;
      const std::wstring path = note.substr(0, note.size() - kNote.size());
      LeftDrawing left{path, L"", files().lastWriteTime(path).value_or(0)};
      std::string name;
      files().read(note, name);
      const bool isOwn = isOfThisHome(folder, left, name);
      left.name = text::fromUtf8(name);
      if (!files().exists(path))
        files().remove(note);  // the drawing was taken away
      else if (isOwn)
        all.push_back(left);
    }
  }
  std::stable_sort(all.begin(), all.end(),
                   [](const LeftDrawing& a, const LeftDrawing& b) { return a.written > b.written; });
  return all;
}

void removeLeftDrawing(const LeftDrawing& left) { removeWithNote(left.path); }
