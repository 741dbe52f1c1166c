#include "host/kxdb/file/linetype_names.h"

#include <algorithm>

#include "host/kxdb/default_contents.h"
#include "kxdb/entity.h"
#include "kxdb/linetype.h"

LinetypeNames linetypeNames(const StoredDrawing& drawing) {
  constexpr std::ptrdiff_t kPlace =
      5;  // behind the class: the layer comes first, then three values of the colour
  LinetypeNames names;
  for (const auto& [handle, object] : drawing.objects) {
    const std::vector<StoredValue>& values = object.members.values;
    const auto own = std::find(values.begin(), values.end(), StoredValue(KxDbEntity::desc()));
    if (values.end() - own <= kPlace) continue;
    const auto* name = std::get_if<KxString>(&own[kPlace]);
    if (name && !name->isEmpty() && name->compareNoCase(kKxDbByLayer) != 0) names.emplace_back(handle, *name);
  }
  return names;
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
