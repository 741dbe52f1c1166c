/*
 * Works out which file a drawing should use once its folder has changed. findUsed carries the
 * meant path over from the former folder to the present one, and goes back to the folder of origin
 * when the first answer isn't certain. orNamesake looks for a file of the same name when the used
 * one is missing. Both answer with a file and, where that is a substitute, the awaited path, from
 * which a later call starts again.
 */
#include "host/kxdb/references/found_files.h"

#include <algorithm>
#include <string>
#include <vector>

#include "host/host.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/used_files.h"
#include "kxbase/array.h"
#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

bool isFile(std::wstring_view path) { return !path.empty() && Machine::current().files.isFile(path); }

namespace {

KxArray<KxString> partsOf(const KxString& path) {
  KxArray<KxString> parts = kxutSplitString(path, L'\\');
  if (parts.last().isEmpty()) parts.removeAt(parts.length() - 1);  // of a drive's own folder
  return parts;
}

// Where a file would be that has kept its place to a folder; empty where that can't be told.
std::wstring keptPlace(const KxString& file, const KxString& before, const KxString& now) {
  // With before C:\a\b and now D:\q\b, the file C:\a\lib\x shares two parts with before. One
  // folder of before is left over, so above is 3 - 1 = 2 and the place becomes D:\q\lib\x.
  const KxArray<KxString> path = partsOf(file), from = partsOf(before), to = partsOf(now);
  int same = 0;
  while (same < from.length() && same < path.length() && path[same].compareNoCase(from[same].view()) == 0)
    ++same;
  const int above = to.length() - (from.length() - same);
  // No place can be told from another drive, for a path that before contains whole, or when now
  // has too few folders to climb as far.
  if (same == 0 || same == path.length() || above < 1) return {};
  std::wstring place(to[0].view());
  for (int i = 1; i < above; ++i) place += L"\\" + std::wstring(to[i].view());
  for (int i = same; i < path.length(); ++i) place += L"\\" + std::wstring(path[i].view());
  return place;
}

// Whether a file stood in the folder that was moved or copied with the drawing: that is the outermost one
// with another place. Of a drive only what stands there itself.
bool stoodInMovedFolder(const KxString& file, const KxString& before, const KxString& now) {
  KxArray<KxString> from = partsOf(before), to = partsOf(now);
  // Folders that end alike moved along with an outer one. From C:\jobs\a\dwg to D:\old\a\dwg this
  // leaves C:\jobs and D:\old, so C:\jobs\lib\x counts as moved too. Two parts at least remain, so
  // a drive's bare root isn't reached by stripping.
  while (from.length() > 2 && to.length() > 2 && from.last().compareNoCase(to.last().view()) == 0) {
    from.removeAt(from.length() - 1);
    to.removeAt(to.length() - 1);
  }
  const KxArray<KxString> path = partsOf(file);
  const bool isBelow =
      path.length() > from.length() &&
      std::equal(from.begin(), from.end(), path.begin(),
                 [](const auto& one, const auto& other) { return one.compareNoCase(other.view()) == 0; });
  return isBelow && (from.length() > 1 || path.length() == 2);
}

const KxString& meantBy(const KxDbStandIn& used) { return used.awaited.isEmpty() ? used.file : used.awaited; }

// What was meant before the drawing was moved. A stand-in is that itself when it is awaited where the move
// has led; a mere namesake stands elsewhere.
const KxString& meantBefore(const KxDbStandIn& used, const FormerFolders& from) {
  const bool isOriginal = used.awaited.compareNoCase(keptPlace(used.file, from.origin, from.last)) == 0;
  return isOriginal ? used.file : meantBy(used);
}

// A path that can't be carried over stays as it was meant. If nothing is at the new place, the
// earlier file stands in, and the new place is awaited only when something was awaited already or
// the file stood in the moved folder.
KxDbStandIn followed(const KxDbStandIn& used, const KxString& before, const KxString& now) {
  const KxString& meant = meantBy(used);
  const std::wstring kept = keptPlace(meant, before, now);
  const KxString place = kept.empty() ? meant : KxString(kept);
  if (place.compareNoCase(used.file.view()) == 0) return {used.file, {}};
  if (isFile(place.view())) return {place, {}};
  const bool isAwaited = !used.awaited.isEmpty() || stoodInMovedFolder(used.file, before, now);
  return {isFile(meant.view()) ? meant : used.file, isAwaited ? place : KxString()};
}

}  // namespace

bool isCertain(const KxDbStandIn& used) {
  return used.awaited.isEmpty() && (kxutPathIsRelative(used.file) || isFile(used.file.view()));
}

KxDbStandIn findUsed(const KxDbStandIn& used, const FormerFolders& from, const KxString& now) {
  if (kxutPathIsRelative(used.file)) return used;
  const KxDbStandIn found = followed(used, from.last, now);
  if (from.origin.isEmpty() || isCertain(found)) return found;
  // Reached when the last move gave no certain answer. A place reckoned from the origin counts
  // only if a file is there and it differs from the name it was reckoned from; otherwise the first
  // answer stands.
  for (const KxString& name : {meantBy(used), meantBefore(used, from)})
    if (const std::wstring kept = keptPlace(name, from.origin, now);
        isFile(kept) && name.compareNoCase(kept) != 0)
      return {kept, {}};
  return found;
}

KxDbStandIn orNamesake(const KxDbStandIn& used, const KxDbDatabase& drawing) {
  if (kxutPathIsRelative(used.file) || isFile(used.file.view()) || isHeld(drawing, used.file.view()))
    return used;
  KxString formerFolder, name;
  kxutSplitPath(meantBy(used), formerFolder, name);
  // The drawing's own folder comes before the support path, and the first match wins.
  std::vector<KxString> folders{folderOf(drawing.getFilename())};
  for (const std::wstring& support : Host::current().supportPath) folders.push_back(support);
  for (const KxString& folder : folders) {
    KxString path;
    kxutCombinePath(folder, name, path);
    const std::wstring whole = Machine::current().files.fullName(path.view());
    // The meant path stays awaited, so that findUsed can return to it once it is there.
    if (isFile(whole) && !isItself(drawing, whole)) return {whole, meantBy(used)};
  }
  return used;
}
