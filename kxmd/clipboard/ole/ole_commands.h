#pragma once

#include "kxcore/double_click.h"

// Each works on the one object of another application that was chosen before.
void cmdOlesopen();
void cmdOlescale();
void cmdOlereset();
void cmdOleconvert();
// On all links of the drawing.
void cmdOlelinks();

// Opens such an object that was clicked twice.
class KxDbDoubleClickOle : public KxDbDoubleClickEdit {
 public:
  void startEdit(KxDbEntity* entity) override;
  void finishEdit() override {}
};

void installDoubleClickOle();
void withdrawDoubleClickOle();
