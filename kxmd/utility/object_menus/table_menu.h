#pragma once

#include <map>
#include <string>

#include "afx/menu.h"
#include "kxcore/object_menus.h"

// What the user can do with a table as a whole.
class KxEdTableUiContext : public KxEdUIContext {
 public:
  struct Style {
    unsigned command = 0;
    KxDbObjectId id;
  };

  HMENU getMenuContext(const KxRxClass* type, const KxArray<KxDbObjectId>& objects) override;
  void onCommand(UINT id) override;

  KxDbObjectId table() const { return tableId_; }
  const std::map<std::wstring, Style>& styles() const { return styles_; }

 private:
  void collectTableStyles();
  void useStyle(unsigned command) const;

  CMenu menu_;
  std::map<std::wstring, Style> styles_;  // by their names
  KxDbObjectId tableId_;
};
