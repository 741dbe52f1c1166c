#pragma once

#include <map>
#include <memory>
#include <optional>

#include "access/scoped_value.h"
#include "kxbase/array.h"
#include "kxdb/object_id.h"

// Watches the drawing view and the drawing for the table editor. There is one for as long as the module is
// loaded.
class CKxTableMsgFilter {
 public:
  static CKxTableMsgFilter* current();  // null when there is none

  bool isSuspended = false;  // messages pass by while something else runs that the editor has started
  bool isEditActive = false;

  void endTableSelection();
  void endTableEdit(bool deselect);
  void unhighlightAndEnd();
};

// Keeps messages away from the table editor for as long as it lives.
class SuspendedTableHook {
 public:
  SuspendedTableHook() {
    if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current()) flag_.emplace(filter->isSuspended, true);
  }

 private:
  std::optional<ScopedValue<bool>> flag_;
};

// The host has the table selected, but doesn't highlight it.
void reselectWithoutHighlight(KxDbObjectId table);
bool isCommandActive();
void focusDrawingView();
