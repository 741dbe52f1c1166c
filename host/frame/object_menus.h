#pragma once

#include <vector>

#include "kxcore/object_menus.h"

class ObjectMenus : public CVrObjectMenus {
 public:
  struct Entry {
    const KxRxClass* type;
    KxEdUIContext* extension;
    bool isLast;  // behind those that aren't

    friend bool operator==(const Entry&, const Entry&) = default;
  };

  KxArray<KxEdUIContext*> extensionsFor(const KxRxClass* type) const override;
  bool add(const Entry& entry);
  bool remove(const Entry& entry);

  // For what the user has chosen. Does nothing when no extension has a menu for it.
  void show(int x, int y) const;

 private:
  std::vector<Entry> entries_;
};
