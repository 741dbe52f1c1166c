/*
 * Keeps the colour of the table indicators in the registry under the current user's profile and
 * lets the user change it in the colour dialog. A new colour is stored before the indicators are
 * shown again, because building them reads it back from there. Grey stands in when no value can be
 * read.
 */
#include "tables/overlay/indicator_color.h"

#include "kstx/color_dialog.h"
#include "kxcore/profile_names.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"
#include "kxdb/screen_color.h"
#include "tables/cells/cell_queries.h"
#include "tables/editor/message_filter.h"
#include "tables/overlay/indicators.h"
#include "win/registry.h"

namespace {

KxString registryPath() {
  return kxrxProductKey() + L"\\Profiles\\" + kxutCurrentProfileName().view() + L"\\Dialogs\\AcTable:Table";
}

void keepIndicatorColor(const KxCmColor& color) {
  HKEY key = nullptr;
  if (RegCreateKeyExW(HKEY_CURRENT_USER, registryPath(), 0, nullptr, REG_OPTION_NON_VOLATILE,
                      KEY_READ | KEY_WRITE, nullptr, &key, nullptr) != ERROR_SUCCESS)
    return;
  const std::uint32_t seen = displayRgbOfColor(color);  // the user may have chosen an index
  // Red goes first, the order in which getTableIndicatorColor puts the bytes together: 0x00332211
  // is stored as 11 22 33 00.
  const BYTE bytes[4] = {static_cast<BYTE>(seen), static_cast<BYTE>(seen >> 8), static_cast<BYTE>(seen >> 16),
                         0};
  RegSetValueExW(key, L"IndicatorColor", 0, REG_BINARY, bytes, sizeof bytes);
  RegCloseKey(key);
}

}  // namespace

std::uint32_t getTableIndicatorColor() {
  constexpr std::uint32_t kGrey = 0xADADAD;
  HKEY key = nullptr;
  if (RegOpenKeyExW(HKEY_CURRENT_USER, registryPath(), 0, KEY_READ, &key) != ERROR_SUCCESS) return kGrey;
  BYTE bytes[4] = {};
  DWORD type = 0, size = sizeof bytes;
  const LSTATUS status = RegQueryValueExW(key, L"IndicatorColor", nullptr, &type, bytes, &size);
  RegCloseKey(key);
  // A value longer than four bytes fails the query and gives grey too; a shorter binary one leaves
  // the upper bytes 0.
  if (status != ERROR_SUCCESS || type != REG_BINARY) return kGrey;
  return bytes[0] | std::uint32_t{bytes[1]} << 8 | std::uint32_t{bytes[2]} << 16 |
         std::uint32_t{bytes[3]} << 24;
}

void chooseTableIndicatorColor(KxDbObjectId tableId) {
  KxCmColor color = colorFromScreen(getTableIndicatorColor());
  constexpr int kAllTabs = 7;
  if (kxedSetColorDialogTrueColor(color, false, KxCmColor(), kAllTabs)) {
    keepIndicatorColor(color);
    kxdbSetTableIndicatorColor(color.getRGBM());
    if (const KxDbObjectPointer<KxDbEntity> table(tableId); table) table->recordGraphicsModified();
  }
  // Also reached after a cancelled dialog, when the boxes are built with the colour kept before.
  if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current()) showIndicatorsOf(tableId, filter->indicators);
}
