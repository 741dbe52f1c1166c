#pragma once

#include <map>
#include <vector>

#include "kxcore/editor.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// Collects, while a drawing is inserted, the copied references of dynamic blocks that the target has already.
class KxPastEditorReactor : public KxEditorReactor {
 public:
  void onDeepCloneEnd(KxDbIdMapping& mapping) override;

  std::map<KxDbObjectId, std::vector<KxDbObjectId>> references;  // by their blocks in the target
};

// Ties them to these blocks. Hatches aren't worked out meanwhile.
void reassociateReferences(const KxPastEditorReactor& copied);

// Whether the source brings a dynamic block with constraints whose name the target uses.
bool hasConstrainedDynamicBlockConflict(const KxDbDatabase& target, const KxDbDatabase& source);
