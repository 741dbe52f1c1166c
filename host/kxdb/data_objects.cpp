#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/field_walk.h"
#include "kxdb/field.h"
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
KXDB_DEFINE(KxDbField, KxDbObject, L"FIELD", KXDB_FIELD_FIELDS)

std::optional<KxDbValue> KxDbField::getData(const KxString& name) const {
  const auto found =
      std::find_if(data_.begin(), data_.end(), [&](const KxDbFieldData& data) { return data.name == name; });
  return found == data_.end() ? std::nullopt : std::optional(found->value);
}

Kstx::ErrorStatus KxDbField::setData(const KxString& name, const KxDbValue& value) {
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  for (KxDbFieldData& data : data_) {
    if (!(data.name == name)) continue;
    data.value = value;
    return Kstx::eOk;
  }
  data_.append({name, value});
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbField::getChild(int index, KxDbField*& child, KxDb::OpenMode mode) const {
  child = nullptr;
  if (index < 0 || index >= children_.length()) return Kstx::eOutOfRange;
  return kxdbOpenObject(child, children_[index], mode);
}

Kstx::ErrorStatus KxDbField::addChild(KxDbField* child) {
  if (!child) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) status = makeResident(database(), child, objectId());
  if (status == Kstx::eOk) children_.append(child->objectId());
  return status;
}
