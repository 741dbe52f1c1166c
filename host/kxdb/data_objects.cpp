/*
 * Lists the members of the small values held by xrecords and fields, and defines the three object
 * classes. The unnamed pointer parameters only pick an overload by type and are never read.
 */
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/file/value_filing.h"
#include "kxdb/field.h"
#include "kxdb/visual_style.h"
#include "kxdb/xrecord.h"

static auto membersOf(const KxDbXrecordItem*) {
  return std::tuple(&KxDbXrecordItem::code, &KxDbXrecordItem::value);
}
static auto membersOf(const KxDbFieldReference*) {
  return std::tuple(&KxDbFieldReference::id, &KxDbFieldReference::remembered);
}
static auto membersOf(const KxDbFieldData*) {
  return std::tuple(&KxDbFieldData::name, &KxDbFieldData::value);
}

KXDB_DEFINE(KxDbXrecord, KxDbObject, L"XRECORD", KXDB_XRECORD_MEMBERS)
KXDB_DEFINE(KxDbVisualStyle, KxDbObject, L"VISUALSTYLE", KXDB_VISUAL_STYLE_MEMBERS)
KXDB_DEFINE(KxDbField, KxDbObject, L"FIELD", KXDB_FIELD_MEMBERS)
