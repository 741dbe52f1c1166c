#include "utility/object_menus/table_menu.h"

#include <algorithm>

#include "access/host_access.h"
#include "access/modeless_operation.h"
#include "access/working_drawing.h"
#include "dialogs/menu_row.h"
#include "kxcore/general_services.h"
#include "kxcore/menu_macro.h"
#include "kxcore/table_service.h"
#include "kxdb/dictionary.h"
#include "kxdb/named_objects.h"
#include "kxdb/table.h"
#include "kxdb/table_style.h"
#include "tables/cells/range_operations.h"
#include "tables/cells/service_calls.h"
#include "tables/overlay/indicator_color.h"

namespace {

enum Command : unsigned {
  kSaveStyle = 140,
  kUseTableStyle,
  kEvenColumns,
  kEvenRows,
  kClearOverrides,
  kExport,
  kIndicatorColor,
  kUpdateLinks,
  kWriteLinks,
  kFirstStyle = 150
};

// What the host's table service does for these.
constexpr struct {
  unsigned command;
  int operation;
} kOperations[] = {{kSaveStyle, CVrTableService::kMakeTableStyle},
                   {kUseTableStyle, CVrTableService::kUseTableStyle},
                   {kUpdateLinks, CVrTableService::kUpdateLink},
                   {kWriteLinks, CVrTableService::kWriteLink}};

TableCellRange allOf(const KxDbTable& table) { return {0, 0, table.numRows() - 1, table.numColumns() - 1}; }

void makeColumnsEven(KxDbTable& table) { sizeRangeEqually(table, allOf(table), TableLines::Columns); }
void makeRowsEven(KxDbTable& table) { sizeRangeEqually(table, allOf(table), TableLines::Rows); }
void clearOverrides(KxDbTable& table) { clearRangeCellOverrides(table, allOf(table)); }

constexpr struct {
  unsigned command;
  std::uint32_t text;
  const wchar_t* defaultText;
  void (*change)(KxDbTable& table);
} kChanges[] = {
    {kEvenColumns, 33619, L"均匀调整列大小", makeColumnsEven},
    {kEvenRows, 33620, L"均匀调整行大小", makeRowsEven},
    {kClearOverrides, 33621, L"删除所有特性替代", clearOverrides},
};

// One step of the user's history.
template <typename Change>
void changeTable(KxDbObjectId id, const KxString& label, Change change) {
  const ModelessOperation operation(label);
  const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
  if (table) change(*table);
}

// The user knows the style that every drawing has by a name of his language.
bool isStandard(const std::wstring& name) { return text::equalNoCase(name, standardStr); }

void addStyles(CMenu& menu, const KxEdTableUiContext& context) {
  const KxDbObjectPointer<KxDbTable> table(context.table());
  const auto add = [&](const std::wstring& name, const KxEdTableUiContext::Style& style) {
    const bool isUsed = table && table->tableStyle() == style.id;
    menu.AppendMenu(checkedIf(isUsed), style.command,
                    isStandard(name) ? messageText(33618, L"标准") : KxString(name));
  };
  for (const bool standard : {true, false})
    for (const auto& [name, style] : context.styles())
      if (isStandard(name) == standard) add(name, style);
}

UINT greyedWithoutLinks(const KxEdTableUiContext& context, unsigned) {
  const KxDbObjectPointer<KxDbTable> table(context.table());
  return greyedIf(!table || !rangeHasLinkedCell(*table, allOf(*table)));
}

using Row = MenuRow<KxEdTableUiContext>;
constexpr Row kStyleEntries[] = {
    {33616, L"保存为新表格样式", kSaveStyle},
    {33617, L"设置为当前表格样式的表格", kUseTableStyle},
    Row::separator(),
    {0, nullptr, 0, nullptr, nullptr, L"", nullptr, 0, addStyles},
};
constexpr Row kMenu[] = {
    popup(33615, L"表格样式", kStyleEntries),
    {33619, L"均匀调整列大小", kEvenColumns},
    {33620, L"均匀调整行大小", kEvenRows},
    {33621, L"删除所有特性替代", kClearOverrides},
    {33622, L"输出...", kExport},
    {33623, L"表指示器颜色...", kIndicatorColor},
    Row::separator(),
    {33624, L"更新表格数据链接", kUpdateLinks, greyedWithoutLinks},
    {33625, L"将数据连接写入外部源", kWriteLinks, greyedWithoutLinks},
};

}  // namespace

HMENU KxEdTableUiContext::getMenuContext(const KxRxClass*, const KxArray<KxDbObjectId>& objects) {
  if (objects.length() != 1) return nullptr;
  tableId_ = objects[0];
  collectTableStyles();
  menu_.DestroyMenu();
  menu_.CreatePopupMenu();
  fill<KxEdTableUiContext>(menu_, kMenu, *this);
  return menu_.m_hMenu;
}

void KxEdTableUiContext::collectTableStyles() {
  styles_.clear();
  const KxEdGeneralServices* services = hostGeneralServices();
  const KxDbDatabase* drawing = workingDrawing();
  if (!services || !drawing) return;
  const KxDbObjectPointer<KxDbDictionary> all(services->namedObjects().tableStyleDictionary(*drawing));
  if (!all) return;
  unsigned command = kFirstStyle;
  for (const KxDbDictionaryEntry& entry : all->entries())
    if (const KxDbObjectPointer<KxDbTableStyle> style(entry.id); style)
      styles_.emplace(std::wstring(entry.name.view()), Style{command++, entry.id});
}

void KxEdTableUiContext::onCommand(UINT id) {
  for (const auto& [command, operation] : kOperations)
    if (command == id) callTableService(tableId_, operation);
  for (const auto& change : kChanges)
    if (change.command == id)
      changeTable(tableId_, messageText(change.text, change.defaultText), change.change);
  if (id == kExport) kxedMenuMacro(L"TableExport", false, true);
  if (id == kIndicatorColor) chooseTableIndicatorColor(tableId_);
  if (id >= kFirstStyle) useStyle(id);
}

void KxEdTableUiContext::useStyle(unsigned command) const {
  const auto chosen = std::find_if(styles_.begin(), styles_.end(),
                                   [&](const auto& entry) { return entry.second.command == command; });
  if (chosen == styles_.end() || !chosen->second.id.isValid()) return;
  changeTable(tableId_, isStandard(chosen->first) ? messageText(33618, L"标准") : KxString(chosen->first),
              [&](KxDbTable& table) { table.setTableStyle(chosen->second.id); });
}
