#pragma once

#include "kxdb/layout_manager.h"
#include "platform/machine/walk_list.h"

class LayoutManager : public KxDbLayoutManager {
 public:
  KxArray<KxDbObjectId> layouts(const KxDbDatabase* database) const override;
  KxDbObjectId findLayoutNamed(const KxString& name, const KxDbDatabase* database) const override;
  KxDbObjectId activeLayout(const KxDbDatabase* database) const override;
  Kstx::ErrorStatus createLayout(const KxString& name, KxDbObjectId& layout, KxDbDatabase* database) override;
  Kstx::ErrorStatus copyLayout(const KxDbLayout* source, const KxString& name,
                               KxDbDatabase* database) override;
  Kstx::ErrorStatus setCurrentLayout(const KxString& name, KxDbDatabase* database) override;
  void addReactor(KxDbLayoutManagerReactor* reactor) override;
  void removeReactor(KxDbLayoutManagerReactor* reactor) override;

 private:
  WalkList<KxDbLayoutManagerReactor*> reactors_;
};
