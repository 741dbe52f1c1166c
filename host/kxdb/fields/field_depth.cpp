/*
 * Walks a stored drawing from the objects that are no fields down through the ids they own, and
 * nulls an owned id that leads to a field too deep or already placed.
 */
#include "host/kxdb/fields/field_depth.h"

#include <set>
#include <unordered_map>

#include "host/kxdb/file/drawing_text.h"
#include "kxdb/field.h"

void keepFieldsShallow(StoredDrawing& drawing) {
  struct Holder {
    StoredDrawing::Object* object;
    int depth;  // of a field
  };
  std::vector<Holder> waiting;
  std::unordered_map<KxDbHandle, StoredDrawing::Object*> fields;
  for (auto& [handle, object] : drawing.objects)
    if (object.className == KxDbField::desc()->name())
      fields[handle] = &object;
    else
      waiting.push_back({&object, 0});
  if (fields.empty()) return;
  std::set<const StoredDrawing::Object*> placed;
  while (!waiting.empty()) {
    const Holder holder = waiting.back();
    waiting.pop_back();
    for (StoredValue& value : holder.object->members.values) {
      auto* owned = std::get_if<StoredId>(&value);
      const auto found = owned && owned->isOwned() ? fields.find(owned->id.number()) : fields.end();
      if (found == fields.end()) continue;
      // A field right in a holder has depth 1, so one at depth 100 stays and those it owns go.
      // Depth is tested first: an id that is too deep doesn't use up the field's one place.
      if (holder.depth < kMostFieldsDeep && placed.insert(found->second).second)
        waiting.push_back({found->second, holder.depth + 1});
      else
        owned->id.setNull();
    }
  }
}
