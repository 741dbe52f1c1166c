/*
 * Builds the parts of the table menus that depend on the cells, on the host and on its extensions,
 * and runs the commands of extensions. An entry for a listed item carries a command equal to a
 * first number plus the item's index, so the lists kept in the editor have to stay in step with
 * the menu. Recent inputs and cell styles are therefore stored in members while the menu is
 * filled. Extension entries keep their own command numbers and are matched again by asking each
 * extension's menu.
 */
#include "access/host_access.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/input_history.h"
#include "kxcore/object_menus.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "tables/editor/command_numbers.h"
#include "tables/editor/menu_state.h"

// Entries that depend on what the table and the host have.

namespace {

using namespace TableCommand;
using State = TableMenuState;

// --- the host's own entries for tables

void copyItems(HMENU from, CMenu& to) {
  // For an entry with a submenu GetMenuState also returns the number of inner entries in its high
  // byte. The mask drops that count and keeps the look.
  constexpr UINT kLook = MF_GRAYED | MF_DISABLED | MF_CHECKED;
  for (int i = 0; i < GetMenuItemCount(from); ++i) {
    const auto position = static_cast<UINT>(i);
    const UINT flags = GetMenuState(from, position, MF_BYPOSITION);
    // Called without a buffer, GetMenuStringW returns the length without the terminator. The
    // second call passes one more, and the closing null lands on the string's own terminator.
    std::wstring text(static_cast<std::size_t>(GetMenuStringW(from, position, nullptr, 0, MF_BYPOSITION)),
                      L'\0');
    GetMenuStringW(from, position, text.data(), static_cast<int>(text.size()) + 1, MF_BYPOSITION);
    if (const HMENU inner = GetSubMenu(from, i)) {
      CMenu submenu;
      submenu.CreatePopupMenu();
      copyItems(inner, submenu);
      // Detach hands the submenu over to the menu that receives it. Otherwise the CMenu would
      // destroy it at the end of this block.
      to.AppendMenu(MF_POPUP | (flags & kLook), reinterpret_cast<std::uintptr_t>(submenu.Detach()),
                    text.c_str());
    } else {
      to.AppendMenu(flags & (kLook | MF_SEPARATOR), GetMenuItemID(from, i), text.c_str());
    }
  }
}

bool offers(HMENU menu, unsigned command) {
  constexpr UINT kNone = 0xFFFFFFFF;
  // GetMenuState answers -1 for a command that the menu does not contain, and it looks into
  // submenus too.
  return GetMenuState(menu, command, MF_BYCOMMAND) != kNone;
}

// Visits the extensions registered for tables until use returns false. Those that give no menu are
// passed over, and without host services nothing is visited.
template <typename Use>
void forEachExtension(KxDbObjectId table, Use use) {
  CVrFrameServices* frame = hostFrameServices();
  CVrObjectMenus* menus = frame ? frame->objectMenus() : nullptr;
  if (!menus) return;
  for (KxEdUIContext* extension : menus->extensionsFor(KxDbTable::desc()))
    if (const HMENU menu = extension->getMenuContext(KxDbTable::desc(), {table}); menu)
      if (!use(*extension, menu)) return;
}

// --- links

struct LinkItem {
  unsigned id;
  const wchar_t* text;
  unsigned command;
};

void add(CMenu& menu, const LinkItem& item, bool isPossible = true) {
  menu.AppendMenu(greyedIf(!isPossible), item.command, messageText(item.id, item.text));
}

constexpr LinkItem kDetach{45238, L"Detach Data Link", DetachLink};

// Both entries are greyed when the settings do not exist. Detaching is offered just for a single
// linked range.
void addExtractionItems(CMenu& menu, bool settingsExist, bool isSingle) {
  add(menu, {45251, L"Update Data Extraction", UpdateExtraction}, settingsExist);
  add(menu, {45252, L"Edit Data Extraction Settings...", EditExtraction}, settingsExist);
  if (!isSingle) return;
  menu.AppendMenu(MF_SEPARATOR);
  add(menu, kDetach);
}

void addSpreadsheetItems(CMenu& menu, const TableLinkRanges& links, bool isSingle) {
  add(menu, {45231, L"Download Changes from Source file", UpdateLink});
  add(menu, {45236, L"Upload User Changes to Source file", WriteLink});
  if (!isSingle) return;
  // Reading the first link is sound because isSingle implies that links has exactly one entry. If
  // the link cannot be opened, the entry shows an empty name in quotes.
  const KxDbObjectPointer<KxDbDataLink> link(links.begin()->first);
  const KxString edit = upToDot(messageText(45235, L"Edit Data Link..."));
  menu.AppendMenu(0, LinkCells,
                  text::format(L"%s \"%s\"", edit, link ? KxString(link->name()) : KxString()).c_str());
  add(menu, {45237, L"Open Data Link File...", OpenLinkFile});
  menu.AppendMenu(MF_SEPARATOR);
  add(menu, kDetach);
}

// --- styles

bool isSameStyle(const KxString& a, const KxString& b) {
  // Display names are compared, so two stored names that are shown alike count as the same style.
  return cellStyleDisplayName(a).compareNoCase(cellStyleDisplayName(b).view()) == 0;
}

}  // namespace

void addObjectMenuExtensions(CMenu& menu, const State& state) {
  state.editor.hasShownMenu = true;
  forEachExtension(state.editor.tableId(), [&](KxEdUIContext&, HMENU items) {
    copyItems(items, menu);
    menu.AppendMenu(MF_SEPARATOR);
    return true;
  });
}

// Asks the extensions for their menus anew and lets the first one that contains the command run
// it. The answer is false if none does, so the caller can tell that the command is still open.
bool runObjectMenuCommand(KxDbObjectId table, unsigned command) {
  bool isDone = false;
  forEachExtension(table, [&](KxEdUIContext& extension, HMENU items) {
    isDone = offers(items, command);
    if (isDone) extension.onCommand(command);
    return !isDone;
  });
  return isDone;
}

void addDataLinkItems(CMenu& menu, const State& state) {
  const KxString title = messageText(45232, L"Data Link...");
  TableLinkRanges links;
  // Without links in the range there is one plain entry for linking, greyed if the range cannot
  // take a link. With links a submenu takes its place.
  if (!state.table || !collectRangeLinkRanges(*state.table, state.range, links)) {
    menu.AppendMenu(greyedIf(!state.editor.rangeCanTakeDataLink()), LinkCells, title);
    return;
  }
  bool settingsExist = false;
  const bool isExtraction = isDataExtractionRange(state.editor.tableId(), state.range, settingsExist);
  // One link that feeds two separate ranges is not single, and neither are two links with one
  // range each.
  const bool isSingle = links.size() == 1 && links.begin()->second.length() == 1;
  CMenu submenu;
  submenu.CreatePopupMenu();
  if (isExtraction)
    addExtractionItems(submenu, settingsExist, isSingle);
  else
    addSpreadsheetItems(submenu, links, isSingle);
  menu.AppendMenu(MF_POPUP, reinterpret_cast<std::uintptr_t>(submenu.Detach()),
                  upToDot(isExtraction ? messageText(45250, L"Data Extraction...") : title));
}

void addContentItems(CMenu& menu, const State& state) {
  // A cell with one content needs no choice between contents.
  if (!state.isOneCell || state.contentCount < 2) return;
  state.editor.contentCount = state.contentCount;
  const int row = state.range.topRow, column = state.range.leftColumn;
  for (int i = 0; i < state.contentCount; ++i) {
    KxString text = messageText(45224, L"Cell Text");
    if (state.table->contentType(row, column, i) == KxDb::kCellContentBlock) {
      const KxDbObjectPointer<KxDbBlockTableRecord> block(state.table->blockTableRecordId(row, column, i));
      text = block ? KxString(text::format(messageText(45225, L"Block: %s").kszPtr(), block->getName()))
                   : KxString();
    }
    // A block that cannot be opened gets no entry, but the others keep their numbers: with
    // contents 0, 1 and 2 and the middle one left out, the commands are FirstContent and
    // FirstContent + 2.
    if (!text.isEmpty()) menu.AppendMenu(0, FirstContent + static_cast<unsigned>(i), text);
  }
}

void KxEdTableInplaceEditor::fillRecentInputMenu(CMenu& menu) {
  recentInputs_.removeAll();
  const CVrInputHistory* history = documentViewContext()->inputHistory();
  for (int i = 0; i < recentInputCount(); ++i) {
    std::wstring_view typed = history->entry(i);
    // Leading plus signs are dropped, so "++LINE" becomes "LINE". For an entry of nothing but plus
    // signs find_first_not_of gives npos, and the minimum with the size leaves an empty text.
    typed.remove_prefix(std::min(typed.find_first_not_of(L'+'), typed.size()));
    recentInputs_.append(std::wstring(typed));
    menu.AppendMenu(0, FirstInput + static_cast<unsigned>(i), recentInputs_.last());
  }
}

// An entry's command tells its place in the list, whatever entries are left out.
void KxEdTableInplaceEditor::fillCellStyleMenu(CMenu& menu, StyleTarget target) {
  const TableMenuState state(*this);
  if (!state.table) return;
  KxArray<KxString> names, used;
  state.table->getCellStyles(names);
  cellStyles_ = listedCellStyles(names);

  const bool isOfCells = target == StyleTarget::Cells;
  collectRangeCellStyles(*state.table, used, &state.range);
  // An index of -1 in place of the column or the row asks for the style of the whole row or
  // column. For cells this value is read but not used.
  const KxString own = target == StyleTarget::Rows ? state.table->cellStyle(state.range.topRow, -1)
                                                   : state.table->cellStyle(-1, state.range.leftColumn);
  // Cells with differing styles have none in common, and then no entry is ticked.
  const bool hasCommon = isOfCells ? used.length() == 1 : true;
  const KxString common = !isOfCells ? own : hasCommon ? used[0] : KxString();
  const UINT look = greyedIf(
      !isOfCells && isCutFromLink(*state.table, state.range,
                                  target == StyleTarget::Rows ? TableLines::Rows : TableLines::Columns));
  // For cells the last number is held back for the entry that saves a style. With FirstStyle 100
  // and LastStyle 103, styles can take 100 to 102 and saving takes 103.
  const unsigned last = isOfCells ? LastStyle - 1 : LastStyle;
  for (int i = 0; i < cellStyles_.length() && FirstStyle + static_cast<unsigned>(i) <= last; ++i) {
    const KxString& name = cellStyles_[i];
    // Rows are not offered the empty style. It still counts in the list, so the numbers after it
    // do not shift.
    if (name.isEmpty() && target == StyleTarget::Rows) continue;
    const KxString text = !name.isEmpty() ? cellStyleDisplayName(name)
                          : isOfCells     ? messageText(45100, L"By Row/Column")
                                          : messageText(45242, L"(none)");
    menu.AppendMenu(look | checkedIf(hasCommon && isSameStyle(name, common)),
                    FirstStyle + static_cast<unsigned>(i), text);
  }
  if (!isOfCells) return;
  // The list is cut to the styles that fit before the caption is appended. Without this the
  // caption's place in cellStyles_ could lead to a command beyond LastStyle.
  while (FirstStyle + static_cast<unsigned>(cellStyles_.length()) > LastStyle)
    cellStyles_.removeAt(cellStyles_.length() - 1);
  menu.AppendMenu(MF_SEPARATOR);
  cellStyles_.append(messageText(45243, L"Save as New Cell Style..."));
  menu.AppendMenu(0, FirstStyle + static_cast<unsigned>(cellStyles_.length()) - 1, cellStyles_.last());
}
