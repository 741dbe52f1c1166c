#pragma once

#include "kxbase/string.h"

// What the dialog for fields and its pages keep for the next time. The default stands in for a value that is
// missing, or isn't below the count.
int readFieldDialogSetting(const KxString& name, int count, int defaultValue);
void writeFieldDialogSetting(const KxString& name, int value);
