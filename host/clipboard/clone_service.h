/*
 * The host's implementation of the deep-clone interface; it holds no state.
 */
#pragma once

#include "kxcore/drag_manager.h"

class CloneService : public CVrDeepCloneEntity {
 public:
  bool clone(KxDbObjectId owner, const KxArray<KxDbObjectId>& objects,
             const KxGeMatrix3d& transform) override;
};
