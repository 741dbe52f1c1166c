/*
 * Takes paths apart and joins them as text, with backslash, slash and the colon of a drive as
 * separators. The disk comes in only where a folder is ensured or two paths are compared, through
 * the machine's files. nameStart, extensionStart and isAbsolute hold the rules that the public
 * functions share.
 */
#include "kxcore/paths.h"

#include <algorithm>

#include "host/host.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kSeparators = L"\\/";

std::size_t nameStart(std::wstring_view path) {
  const std::size_t separator = path.find_last_of(L"\\/:");
  return separator == path.npos ? 0 : separator + 1;
}

// A dot in a folder doesn't count: C:\v1.2\plan has no extension, and the result is the path's
// length, which makes the extension an empty piece at its end.
std::size_t extensionStart(std::wstring_view path) {
  const std::size_t dot = path.rfind(L'.');
  return dot == path.npos || dot < nameStart(path) ? path.size() : dot;
}

// A drive is enough, so C:plan counts as absolute too.
bool isAbsolute(std::wstring_view path) {
  return path.find_first_of(kSeparators) == 0 || (path.size() > 1 && path[1] == L':');
}

}  // namespace

bool kxutGetKstxAppDir(KxString& folder) {
  folder = Host::current().folder;
  return !folder.isEmpty();
}

bool kxutGetAppDataDir(KxString& folder, bool ofUser) {
  folder = ofUser ? L"C:\\AppData\\Kestrix" : L"C:\\ProgramData\\Kestrix";
  return true;
}

bool kxutEnsurePathExist(const wchar_t* folder) {
  Files& files = Host::current().machine.files;
  return files.isFolder(folder) || files.makeFolder(folder) == FileStatus::Ok;
}

bool kxutCombinePath(const wchar_t* folder, const wchar_t* name, KxString& path) {
  std::wstring whole = folder ? folder : L"";
  const std::wstring_view more = name ? name : L"";
  if (whole.empty() || isAbsolute(more)) {
    whole = more;
  } else if (!more.empty()) {
    if (nameStart(whole) < whole.size()) whole += L'\\';
    whole += more;
  }
  path = whole;
  return !path.isEmpty();
}

bool kxutPathAppend(KxString& path, const wchar_t* name) {
  // The copy keeps the folder's text alive while path is being overwritten.
  return kxutCombinePath(KxString(path), name, path);
}

void kxutSplitPath(const wchar_t* path, KxString& folder, KxString& name) {
  const std::wstring whole = path ? path : L"";
  const std::size_t start = nameStart(whole);
  std::wstring_view above(whole.data(), start);
  const std::size_t root = above.size() > 1 && above[1] == L':' ? 3 : 1;
  if (above.size() > root) above.remove_suffix(1);
  folder = above;
  name = whole.substr(start);
}

bool kxutPathIsRelative(const wchar_t* path) { return !isAbsolute(path ? path : L""); }

KxString kxutPathFindExtension(const wchar_t* path) {
  const std::wstring_view whole = path ? path : L"";
  return KxString(whole.substr(extensionStart(whole)));
}

void kxutPathRenameExtension(KxString& path, const wchar_t* extension) {
  // An empty extension takes the old one off, and a path without any gets the new one appended.
  const std::wstring_view renamed = path.view().substr(0, extensionStart(path.view()));
  path = KxString(renamed) + KxString(extension).view();
}

KxArray<KxString> kxutSplitString(const wchar_t* text, wchar_t separator) {
  KxArray<KxString> parts;
  std::wstring_view rest = text ? text : L"";
  for (;;) {
    // Empty parts count: a,,b gives three, and an empty text gives one empty part.
    const std::size_t end = std::min(rest.find(separator), rest.size());
    parts.append(rest.substr(0, end));
    if (end == rest.size()) return parts;
    rest.remove_prefix(end + 1);
  }
}

bool kxutPathIsSame(const wchar_t* a, const wchar_t* b) {
  Files& files = Host::current().machine.files;
  return a && b && *a && *b && files.isSame(a, b);
}
