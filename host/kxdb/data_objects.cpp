#include "host/kxdb/member_walk.h"
#include "kxdb/field.h"
#include "kxdb/visual_style.h"
#include "kxdb/xrecord.h"

// The type goes before the value.
static void writeMember(KxDbDwgFiler& filer, const KxDbValue& value) {
  filer.writeInt(static_cast<int>(value.index()));
  std::visit([&](const auto& held) { writeMember(filer, held); }, value);
}

template <std::size_t... types>
static void readValueAs(KxDbDwgFiler& filer, std::size_t type, KxDbValue& value,
                        std::index_sequence<types...>) {
  const bool known = ((type == types && (readMember(filer, value.template emplace<types>()), true)) || ...);
  if (!known) filer.setFilerStatus(Kstx::eFilerError);
}

static void readMember(KxDbDwgFiler& filer, KxDbValue& value) {
  int type = 0;
  filer.readInt(type);
  readValueAs(filer, static_cast<std::size_t>(type), value,
              std::make_index_sequence<std::variant_size_v<KxDbValue>>());
}

static auto membersOf(const KxDbXrecordItem*) {
  return std::tuple(&KxDbXrecordItem::code, &KxDbXrecordItem::value);
}
static auto membersOf(const KxDbFieldData*) {
  return std::tuple(&KxDbFieldData::name, &KxDbFieldData::value);
}

KXDB_DEFINE(KxDbXrecord, KxDbObject, L"XRECORD", KXDB_XRECORD_MEMBERS)
KXDB_DEFINE(KxDbVisualStyle, KxDbObject, L"VISUALSTYLE", KXDB_VISUAL_STYLE_MEMBERS)
KXDB_DEFINE(KxDbField, KxDbObject, L"FIELD", KXDB_FIELD_MEMBERS)
