#include "host/links/link_source.h"

#include "host/kxdb/fields/formula.h"
#include "kxcore/paths.h"
#include "kxdb/database.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"

namespace {

bool isFile(const std::wstring& path) {
  Files& files = Machine::current().files;
  return files.exists(path) && !files.isFolder(path);
}

// A path of its own, one that starts from the drawing's folder with a dot, or else a name in that folder.
std::wstring findLinked(const KxString& named, const KxDbDatabase* drawing) {
  if (!kxutPathIsRelative(named)) return std::wstring(named.view());
  KxString folder, drawingName, ownFolder, name, found;
  if (drawing) kxutSplitPath(drawing->getFilename(), folder, drawingName);
  kxutCombinePath(folder, named, found);
  if (named.view().starts_with(L'.') && isFile(std::wstring(found.view()))) return std::wstring(found.view());
  kxutSplitPath(named, ownFolder, name);
  kxutCombinePath(folder, name, found);
  return std::wstring(found.view());
}

std::optional<KxCellRange> readRange(const KxString& text) {
  const KxArray<KxString> cells = kxutSplitString(text, L':');
  KxCellRange range;
  if (cells.isEmpty() || cells.length() > 2 || !parseCell(cells[0].view(), range.topRow, range.leftColumn) ||
      !parseCell(cells.last().view(), range.bottomRow, range.rightColumn) || range.topRow > range.bottomRow ||
      range.leftColumn > range.rightColumn)
    return std::nullopt;
  return range;
}

}  // namespace

std::optional<LinkSource> LinkSource::of(const KxDbDataLink& link) {
  const KxArray<KxString> parts = kxutSplitString(link.connectionString(), L'!');
  LinkSource source;
  if (!parts.isEmpty())
    source.file = Machine::current().files.fullName(findLinked(parts[0], link.database()));
  if (parts.length() > 1) source.sheet = parts[1].view();
  if (parts.length() > 2 && !parts[2].isEmpty()) {
    source.range = readRange(parts[2]);
    if (!source.range) return std::nullopt;
  }
  return source;
}

std::optional<std::pair<int, int>> LinkSource::placeOf(int row, int column) const {
  const KxCellRange whole = range.value_or(KxCellRange{0, 0, 0, 0});
  row += whole.topRow;
  column += whole.leftColumn;
  if (range && (row > whole.bottomRow || column > whole.rightColumn)) return std::nullopt;
  return std::pair(row, column);
}
