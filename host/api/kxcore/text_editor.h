#pragma once

#include "kxdb/object_id.h"

// The editor for texts in place, which a module gives the host.
class CVrTextEditor {
 public:
  virtual ~CVrTextEditor();
  // The table whose cell is being edited, or a null id.
  virtual void editedTable(KxDbObjectId& table) const = 0;
  // How far the frame of a cell's text reaches over the text, at its attached edge and at its sides.
  virtual double hostValue1() const = 0;
  virtual double hostValue2() const = 0;
};
