#include "host/kxdb/field_walk.h"
#include "kxdb/field.h"
#include "kxdb/visual_style.h"
#include "kxdb/xrecord.h"

// The type goes before the value.
static void writeField(KxDbDwgFiler& filer, const KxDbValue& value) {
  filer.writeInt(static_cast<int>(value.index()));
  std::visit([&](const auto& held) { writeField(filer, held); }, value);
}

template <std::size_t... types>
static void readValueAs(KxDbDwgFiler& filer, std::size_t type, KxDbValue& value,
                        std::index_sequence<types...>) {
  const bool known = ((type == types && (readField(filer, value.template emplace<types>()), true)) || ...);
  if (!known) filer.setFilerStatus(Kstx::eFilerError);
}

static void readField(KxDbDwgFiler& filer, KxDbValue& value) {
  int type = 0;
  filer.readInt(type);
  readValueAs(filer, static_cast<std::size_t>(type), value,
              std::make_index_sequence<std::variant_size_v<KxDbValue>>());
}

static void writeField(KxDbDwgFiler& filer, const KxDbXrecordItem& item) {
  filer.writeInt(item.code);
  writeField(filer, item.value);
}
static void readField(KxDbDwgFiler& filer, KxDbXrecordItem& item) {
  filer.readInt(item.code);
  readField(filer, item.value);
}

static void writeField(KxDbDwgFiler& filer, const KxDbFieldData& data) {
  filer.writeString(data.name);
  writeField(filer, data.value);
}
static void readField(KxDbDwgFiler& filer, KxDbFieldData& data) {
  filer.readString(data.name);
  readField(filer, data.value);
}

KXDB_DEFINE(KxDbXrecord, KxDbObject, L"XRECORD", KXDB_XRECORD_FIELDS)
KXDB_DEFINE(KxDbVisualStyle, KxDbObject, L"VISUALSTYLE", KXDB_VISUAL_STYLE_FIELDS)
KXDB_DEFINE(KxDbField, KxDbObject, L"FIELD", KXDB_FIELD_FIELDS)
