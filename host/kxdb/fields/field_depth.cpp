#include "host/kxdb/fields/field_depth.h"

#include <set>

#include "host/kxdb/file/drawing_text.h"
#include "kxdb/field.h"

void keepFieldsShallow(StoredDrawing& drawing) {
  constexpr int kDeepest = 100;
  struct Holder {
    StoredDrawing::Object* object;
    int depth;  // of a field
  };
  const auto isField = [](const StoredDrawing::Object& object) {
    return object.className == KxDbField::desc()->name();
  };
  std::vector<Holder> waiting;
  for (auto& [handle, object] : drawing.objects)
    if (!isField(object)) waiting.push_back({&object, 0});
  std::set<KxDbHandle> placed;
  while (!waiting.empty()) {
    const Holder holder = waiting.back();
    waiting.pop_back();
    for (StoredValue& value : holder.object->members.values) {
      auto* owned = std::get_if<StoredId>(&value);
      const auto found =
          owned && owned->isOwned() ? drawing.objects.find(owned->id.number()) : drawing.objects.end();
      if (found == drawing.objects.end() || !isField(found->second)) continue;
      if (holder.depth < kDeepest && placed.insert(found->first).second)
        waiting.push_back({&found->second, holder.depth + 1});
      else
        owned->id.setNull();
    }
  }
}
