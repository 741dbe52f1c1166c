#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// Paths of linked files, which drawings keep relative to their own folder so that both can move together.

// The pieces between separators; without a separator the text itself, unless it is empty.
KxArray<KxString> splitText(const KxString& text, wchar_t separator, bool trim);
// Before the first colon.
KxString drivePartOf(const KxString& path);

// A path that begins with a dot, as seen from the folder of a drawing; empty when that can't be told.
KxString resolveRelativePath(const KxString& drawing, const KxString& relative);
// The way back; empty for a file on another drive.
KxString makeRelativePath(const KxString& drawing, const KxString& target);
