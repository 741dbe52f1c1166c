/*
 * Registers the styles, the material and the group with the runtime class system, most of them
 * with a list of members, and gives a group the means to take entities and to list them.
 */
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/live_ids.h"
#include "kxdb/group.h"
#include "kxdb/material.h"
#include "kxdb/multileader_style.h"
#include "kxdb/multiline_style.h"
#include "kxdb/plot_style.h"
#include "kxdb/table_style.h"

// The pointer is never read: its type alone picks the overload.
static auto membersOf(const KxDbMlineElement*) {
  return std::tuple(&KxDbMlineElement::offset, &KxDbMlineElement::color, &KxDbMlineElement::linetype);
}
static auto membersOf(const KxDbTableCellStyle*) {
  using Style = KxDbTableCellStyle;
  return std::tuple(&Style::name, &Style::textStyle, &Style::textHeight, &Style::alignment, &Style::margin,
                    &Style::hasBackground, &Style::background);
}

KXDB_DEFINE(KxDbMlineStyle, KxDbObject, L"MLINESTYLE", KXDB_MULTILINE_STYLE_MEMBERS)
KXRX_DEFINE(KxDbPlaceHolder, KxDbObject, L"PLACEHOLDER")
KXDB_DEFINE(KxDbTableStyle, KxDbObject, L"TABLESTYLE", KXDB_TABLE_STYLE_MEMBERS)
KXDB_DEFINE(KxDbMLeaderStyle, KxDbObject, L"MLEADERSTYLE", KXDB_MULTILEADER_STYLE_MEMBERS)
KXDB_DEFINE(KxDbMaterial, KxDbObject, L"MATERIAL", KXDB_MATERIAL_MEMBERS)
KXDB_DEFINE(KxDbGroup, KxDbObject, L"GROUP", KXDB_GROUP_MEMBERS)

Kstx::ErrorStatus KxDbGroup::append(KxDbObjectId entity) {
  if (entity.isErased()) return Kstx::eInvalidInput;
  // The list may change only after beginChange, which notes the earlier state for undo and fails
  // on a resident group that isn't open for writing.
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) entries_.append(entity);
  return status;
}

KxArray<KxDbObjectId> KxDbGroup::allEntityIds() const { return liveIds(entries_); }
