#pragma once

#include "access/temporary_file.h"

// The copied cells as an XML spreadsheet; without a path when the clipboard has none.
TemporaryFile copiedXmlSheet();
