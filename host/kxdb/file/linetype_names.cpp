#include "host/kxdb/file/linetype_names.h"

#include "host/kxdb/default_contents.h"
#include "kxdb/entity.h"
#include "kxdb/linetype.h"

void noteLinetypeName(LinetypeNames& names, KxDbHandle entity, const ObjectRecord& members) {
  constexpr std::ptrdiff_t kPlace =
      5;  // behind the class: the layer comes first, then three values of the colour
  const std::vector<StoredValue>& values = members.values;
  const auto own = findClass(values.begin(), values.end(), KxDbEntity::desc());
  if (values.end() - own <= kPlace) return;
  const auto* name = std::get_if<KxString>(&own[kPlace]);
  if (name && !name->isEmpty() && name->compareNoCase(kKxDbByLayer) != 0) names.emplace_back(entity, *name);
}

void setLinetypes(KxDbDatabase& drawing, const LinetypeNames& names) {
  if (names.empty()) return;
  const KxDbObjectPointer<KxDbSymbolTable> table(openTable(drawing, KxDbLinetypeTable::desc()));
  for (const auto& [handle, name] : names) {
    KxDbObjectId entity, linetype;
    if (table->getIdAt(name, linetype) != Kstx::eOk) {
      const KxDbObjectPointer<KxDbLinetypeTableRecord> made(new KxDbLinetypeTableRecord);
      made->setName(name);
      table->add(made.get());
      linetype = made->objectId();
    }
    drawing.getKxDbObjectId(entity, handle);
    if (const KxDbObjectPointer<KxDbEntity> open(entity, KxDb::kForWrite); open) open->setLinetype(linetype);
  }
}
