#pragma once

#include "kxdb/open.h"
#include "kxdb/text_style.h"
#include "kxgi/font.h"

using OpenTextStyle = KxDbObjectPointer<KxDbTextStyleTableRecord>;

// Text styles of the working drawing, by name. A style that doesn't exist has no name, height or flag.
OpenTextStyle openTextStyle(const KxString& name);
KxString textStyleNameOf(KxDbObjectId id);
double textStyleFixedHeight(const KxString& name);  // 0 when its texts have their own
bool isTextStyleAnnotative(const KxString& name);

KxGiFontTable* hostFontTable();
// By its name or that of its file; null when this computer lacks it.
const KxGiFont* findFont(const KxString& name);
bool areTextStyleFontsAvailable(const KxDbTextStyleTableRecord* style);
