#pragma once

#include <memory>
#include <vector>

#include "kxdb/open.h"
#include "view/dview/dview_ctrl.h"
#include "view/hidden_entities.h"

// Shows copies of objects that can be moved without touching the drawing. The objects themselves are hidden
// for as long as it lives; those that can't be copied are drawn where the copies would be.
class PakEntity : public KxDbEntity {
 public:
  explicit PakEntity(const KxGdsName& set);

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;

  std::unique_ptr<CKxDviewCtrl> slider;  // drawn first when there is one

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;

 private:
  void add(KxDbObjectId id);

  HiddenEntities hiddenSources_;
  std::vector<KxDbObjectPointer<KxDbEntity>> copies_;
  std::vector<KxDbObjectPointer<KxDbEntity>> sources_;  // open
  KxGeMatrix3d transform_;
};
