/*
 * Turns the source text of copied cells into a data link in the drawing. The text is split into
 * file, sheet and range, and the file must exist. The range is then rewritten in column letters, a
 * free name is chosen in the drawing's dictionary of links, and the new link is entered there
 * before its properties are set. A caller that knows file, sheet and range already can start at
 * the second half.
 */
#include "clipboard/paste/sheet_link.h"

#include "access/clipboard_access.h"
#include "access/local_message.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "kxcore/expressions.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "kxdb/cell_names.h"
#include "kxdb/data_link.h"
#include "kxdb/dictionary.h"
#include "tables/links/sheet_ranges.h"
#include "win/shell.h"

namespace {

struct CopiedSource {
  KxString file, sheet, range;
};

bool takePrefix(std::wstring& text, std::wstring_view prefix) {
  const bool isThere = text.starts_with(prefix);
  if (isThere) text.erase(0, prefix.size());
  return isThere;
}

// Where the web page on the clipboard says that it comes from.
KxString fileOfHtml() {
  const auto html = ClipboardAccess(nullptr).readText(RegisterClipboardFormatW(L"HTML Format"));
  // The header of this clipboard format has one entry to a line. Without the entry or its line end
  // there is no file name.
  const std::size_t start = html ? html->find("SourceURL:") : std::string::npos;
  const std::size_t end = start == std::string::npos ? start : html->find("\r\n", start);
  if (end == std::string::npos) return {};
  std::wstring url = text::fromUtf8(std::string_view(*html).substr(start, end - start));
  takePrefix(url, L"SourceURL:");
  takePrefix(url, L"file:///");
  return percentDecode(decodeHtmlEntities(url));
}

// The name of a sheet may have a ! too, unlike what stands around it.
CopiedSource sourceOf(const CPasteClipboardCommand& paste, const KxString& source) {
  const std::wstring_view whole = source.view();
  // Without any ! the end is that of the text, which leaves the cells empty, and the start is
  // npos, which is never below the end.
  const std::size_t end = std::min(whole.rfind(L'!'), whole.size()), start = whole.find(L'!');
  const KxString cells = whole.substr(std::min(end + 1, whole.size()));
  // Here the file stands in the text itself: "C:\a.xls!My!Sheet!R1C1" gives the file up to the
  // first !, the sheet "My!Sheet" and the range "R1C1". With a single ! both positions are the
  // same and nothing is answered.
  if (paste.wpsSpreadsheet)
    return start < end ? CopiedSource{whole.substr(0, start), whole.substr(start + 1, end - start - 1), cells}
                       : CopiedSource();
  return paste.linkedExcelSheet ? CopiedSource{fileOfHtml(), whole.substr(0, end), cells} : CopiedSource();
}

// "R2C3:R10C28" as "C2:AB10"; empty for anything else.
KxString cellNames(const KxString& range) {
  const KxArray<KxString> cells = kxutSplitString(range, L':');
  // Each corner is checked by itself, so whole rows, whole columns and relative cells such as
  // "R[1]C[1]" are turned down.
  const bool areCells = cells.length() <= 2 && std::all_of(cells.begin(), cells.end(), isSingleR1C1Cell);
  const auto read = areCells ? readSheetRange(range.view()) : std::nullopt;
  if (!read) return {};
  // The range counts from 1 and cellName from 0: row 2 and column 3 go in as 1 and 2 and come out
  // as "C2".
  const std::wstring first = cellName(read->firstRow - 1, read->firstColumn - 1);
  return cells.length() == 1 ? first : first + L":" + cellName(read->lastRow - 1, read->lastColumn - 1);
}

// Made when the drawing has none yet.
KxDbObjectPointer<KxDbDictionary> openDataLinks(const KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
  KxDbObjectId id;
  if (!named) return KxDbObjectPointer<KxDbDictionary>(KxDbObjectId());
  if (named->getAt(kKxDbDataLinks, id) == Kstx::eOk)
    return KxDbObjectPointer<KxDbDictionary>(id, KxDb::kForWrite);
  KxDbObjectPointer<KxDbDictionary> links(new KxDbDictionary);
  named->setAt(kKxDbDataLinks, links.get());
  return links;
}

KxString freeLinkName(const KxDbDictionary& links) {
  // Both the key in the dictionary and the link's own name count as taken, as the two can differ.
  KxArray<KxString> names;
  for (const KxDbDictionaryEntry& entry : links.entries()) {
    names.append(entry.name);
    const KxDbObjectPointer<KxDbDataLink> link(entry.id);
    if (link) names.append(link->name());
  }
  const KxString form = KxString(L"Excel ") + messageText(32074, L"Data Link").view() + L" %d";
  // The lowest free number wins, so the gap that a deleted link left is filled again. Case doesn't
  // matter: "excel data link 1" takes the 1 as well.
  for (int n = 1;; ++n) {
    const KxString name = KxString().format(form, n);
    const bool isTaken = std::any_of(names.begin(), names.end(), [&](const KxString& other) {
      return other.compareNoCase(name.view()) == 0;
    });
    if (!isTaken) return name;
  }
}

void describe(KxDbDataLink& link, const KxString& name, const CopiedSource& source, const KxString& cells) {
  constexpr int kUpdateOption = 0x50c0001, kSpreadsheet = 2;
  constexpr const wchar_t* kLinkType = L"DATALINK_LINKTYPE";
  link.setName(name);
  link.setDataAdapterId(L"AcExcel");
  link.setToolTip(KxString().format(L"%s\n%s\n%s\n%s%s", messageText(32074, L"Data Link"), name, source.file,
                                    messageText(32076, L"Link details: "),
                                    KxString().format(messageText(32075, L"Range: %s"), cells)));
  // The three parts are joined with !, as in "C:\a.xlsx!Sheet1!C2:AB10".
  link.setConnectionString(source.file + L"!" + source.sheet.view() + L"!" + cells.view());
  link.setUpdateOption(kUpdateOption);
  if (!link.xData(kLinkType))
    link.setXData(kLinkType, {KxDbXDataItem{.code = KxDbXDataItem::kInteger, .integer = kSpreadsheet}});
}

}  // namespace

KxDbObjectId pasteHtmlDataLink(const CPasteClipboardCommand& paste, const KxString& sourceText) {
  if (sourceText.isEmpty()) return {};
  const CopiedSource source = sourceOf(paste, sourceText);
  // An empty file name, as when the web page names no source, fails here too and leads to the
  // message.
  if (PathFileExistsW(source.file))
    return createSpreadsheetDataLink(paste.database, source.file, source.sheet, source.range);
  kxutPrintf(
      L"%s",
      messageText(32078, L"\nExcel file not found. The Excel file must be saved to link successfully."));
  return {};
}

KxDbObjectId createSpreadsheetDataLink(const KxDbDatabase& drawing, const KxString& file,
                                       const KxString& sheet, const KxString& range) {
  // Checked before the dictionary is opened, so a bad range doesn't leave a new, empty dictionary
  // in the drawing.
  const KxString cells = cellNames(range);
  if (file.isEmpty() || sheet.isEmpty() || cells.isEmpty()) return {};
  const KxDbObjectPointer<KxDbDictionary> links = openDataLinks(drawing);
  if (!links) return {};
  const KxString name = freeLinkName(*links);
  const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
  if (links->setAt(name, link.get()) != Kstx::eOk) return {};
  describe(*link, name, {file, sheet, range}, cells);
  return link->objectId();
}

// The pattern spans the whole text, so a range of two cells doesn't match.
bool isSingleR1C1Cell(const KxString& text) { return kxutRegexMatch(text, L"^R\\d+C\\d+$"); }
