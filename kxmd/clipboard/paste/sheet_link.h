#pragma once

#include "kxdb/object_id.h"

class CPasteClipboardCommand;
class KxDbDatabase;
class KxString;

// Connects the drawing with the spreadsheet from which the cells on the clipboard come. The source names
// them, as the user saw it. Null when that can't be done.
KxDbObjectId pasteHtmlDataLink(const CPasteClipboardCommand& paste, const KxString& source);

// The range reads like "R2C3:R10C28". Null when it doesn't, or when anything is missing.
KxDbObjectId createSpreadsheetDataLink(const KxDbDatabase& drawing, const KxString& file,
                                       const KxString& sheet, const KxString& range);

bool isSingleR1C1Cell(const KxString& text);
// Names of characters such as "&amp;".
KxString decodeHtmlEntities(const KxString& text);
// Escapes such as "%20", which are bytes of a text in UTF-8.
KxString percentDecode(const KxString& text);
