/*
 * Lists a drawing's visual styles for a menu by walking its style dictionary, without internal,
 * unnamed or starred entries. Without a dictionary the list is empty.
 */
#include "view/visual_style_menu.h"

#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/visual_style.h"

namespace {

// The host's own name for a type of style; empty when it has none.
KxString hostName(int type) {
  static constexpr struct {
    int type;
    int reservedString;
  } kNames[] = {{4, 12},  {5, 13},  {6, 14},  {8, 15},  {9, 16},
                {23, 20}, {24, 21}, {25, 22}, {26, 23}, {27, 24}};
  for (const auto& known : kNames)
    if (known.type == type) return kxdbGetReservedString(known.reservedString, true);
  return {};
}

}  // namespace

std::vector<VisualStyleItem> buildVisualStyleMenuList(const KxDbDatabase& database) {
  std::vector<VisualStyleItem> list;
  const KxDbObjectPointer<KxDbDictionary> dictionary(database.visualStyleDictionaryId());
  if (!dictionary) return list;
  for (const KxDbDictionaryEntry& entry : dictionary->entries()) {
    const KxDbObjectPointer<KxDbVisualStyle> style(entry.id);
    if (!style || style->isInternal()) continue;
    if (entry.name.isEmpty() || entry.name.view().starts_with(L'*')) continue;
    // The host's name goes before the entry's own. Type 4 takes reserved string 12; type 7 isn't
    // in the table, so such a style keeps its dictionary name.
    const KxString name = hostName(style->type());
    list.push_back({entry.id, name.isEmpty() ? entry.name : name});
  }
  return list;
}
