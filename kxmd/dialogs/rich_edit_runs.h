#pragma once

#include "afx/rich_edit.h"

// Where the characters end that look like the one at a place, in a control with so many of them. The members
// of the format say in what they have to agree, by default in all. Moves the selection.
int endOfRun(CRichEditCtrl& control, int from, int size, CHARFORMAT2W& format, DWORD members = ~DWORD{0});
