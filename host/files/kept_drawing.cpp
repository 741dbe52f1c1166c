#include "host/files/kept_drawing.h"

#include <algorithm>
#include <utility>

#include "host/host.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxcore/paths.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/owned_file.h"

namespace {

constexpr std::wstring_view kNote = L".from";

Files& files() { return Host::current().machine.files; }

std::vector<std::wstring> folders() {
  std::vector<std::wstring> all{L"C:\\Recovered"};
  if (!Host::current().spareFolder.empty()) all.push_back(Host::current().spareFolder);
  return all;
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
  if (note_ && writeTo(path_)) return true;
  KxString above, own;
  kxutSplitPath(name.c_str(), above, own);
  kxutPathRenameExtension(own, extension);
  for (const std::wstring& folder : folders()) {
    files().makeFolder(folder);
    const std::wstring path = files().freeName(folder + L"\\" + std::wstring(own.view()));
    auto note = std::make_unique<OwnedFile>(files().real(path + std::wstring(kNote)), 0666);
    if (note->error()) continue;
    if (!note->write(text::toUtf8(name)) || !writeTo(path)) {
      removeWithNote(path);
      continue;
    }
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
  for (const std::wstring& folder : folders())
    for (const Files::Entry& entry : files().list(folder)) {
      const std::wstring note = folder + L"\\" + entry.name;
      if (!entry.name.ends_with(kNote) || !OwnedFile::isLeft(files().real(note))) continue;
      const std::wstring path = note.substr(0, note.size() - kNote.size());
      std::string name;
      files().read(note, name);
      if (files().exists(path))
        all.push_back({path, text::fromUtf8(name), files().lastWriteTime(path).value_or(0)});
      else
        files().remove(note);  // the drawing was taken away
    }
  std::stable_sort(all.begin(), all.end(),
                   [](const LeftDrawing& a, const LeftDrawing& b) { return a.written > b.written; });
  return all;
}

void removeLeftDrawing(const LeftDrawing& left) { removeWithNote(left.path); }
