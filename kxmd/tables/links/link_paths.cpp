/*
 * Converts link paths between the absolute and the relative form by cutting both into pieces at
 * backslashes and counting or comparing those pieces. A drawing's last piece is its file name, so
 * its folder is what stands before that. Where a conversion can't be done, the result is an empty
 * string.
 */
#include "tables/links/link_paths.h"

#include "access/replace_text.h"
#include "kxcore/files.h"
#include "kxcore/paths.h"

namespace {

KxArray<KxString> piecesOf(const KxString& path) {
  return splitText(replaceAllText(path, L"/", L"\\"), L'\\', true);
}

KxString joined(const KxArray<KxString>& pieces, int first, int end) {
  KxString path;
  for (int i = first; i < end; ++i) {
    if (i > first) path += L"\\";
    path += pieces[i].view();
  }
  return path;
}

}  // namespace

KxArray<KxString> splitText(const KxString& text, wchar_t separator, bool trim) {
  const KxString whole = trim ? KxString(text::trim(text.view(), L" ")) : text;
  return whole.isEmpty() ? KxArray<KxString>() : kxutSplitString(whole, separator);
}

KxString drivePartOf(const KxString& path) {
  const std::size_t colon = path.view().find(L':');
  return colon == std::wstring_view::npos ? KxString() : KxString(path.view().substr(0, colon));
}

KxString resolveRelativePath(const KxString& drawing, const KxString& relative) {
  // A relative path without a leading dot, such as "sub\a.xlsx", is refused here, as is a drawing
  // whose path doesn't exist.
  if (!relative.view().starts_with(L'.') || drawing.isEmpty() || !kxutPathExists(drawing)) return {};
  const KxArray<KxString> from = piecesOf(drawing), way = piecesOf(relative);
  if (way.length() < 2) return {};
  int ups = 0;
  KxArray<KxString> rest;
  for (const KxString& piece : way) {
    if (piece == L"..")
      ++ups;
    else if (!(piece == L"."))
      rest.append(piece);
  }
  // The drive and the drawing's own name can't be left out.
  constexpr int kDriveAndName = 2;
  // With "C:\a\b\d.dwg" and "..\x.xlsx" there are four pieces and one step up, so the first two
  // stay and the result is "C:\a\x.xlsx"; three steps up would need five pieces.
  if (from.length() < ups + kDriveAndName) return {};
  return joined(from, 0, from.length() - ups - 1) + L"\\" + joined(rest, 0, rest.length()).view();
}

KxString makeRelativePath(const KxString& drawing, const KxString& target) {
  const KxString drive = drivePartOf(drawing);
  if (drive.isEmpty() || drive.compareNoCase(drivePartOf(target).view()) != 0) return {};
  const KxArray<KxString> from = piecesOf(drawing), to = piecesOf(target);
  int same = 0;
  while (same < from.length() && same < to.length() && from[same].compareNoCase(to[same].view()) == 0) ++same;
  if (same == from.length() || same == to.length()) return {};
  // A file in the drawing's own folder gets ".\", since resolveRelativePath takes only paths that
  // begin with a dot.
  KxString path = same == from.length() - 1 ? L".\\" : L"";
  for (int i = same; i < from.length() - 1; ++i) path += L"..\\";
  return path + joined(to, same, to.length()).view();
}
