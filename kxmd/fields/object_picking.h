#pragma once

#include "kstx/dialog.h"
#include "kxdb/object_id.h"

// Lets the user pick the object of a field, while the dialog is out of his way. Null when he doesn't.
KxDbObjectId pickFieldObject(CKdUiBaseDialog& dialog);
