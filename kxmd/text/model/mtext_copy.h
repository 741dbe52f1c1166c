#pragma once

#include "kxdb/mtext.h"

class TextEditor;

enum class PercentSigns { Keep, Escape, Unescape };

// Everything but the contents. A normal that is flipped points the other way.
void copyMTextProperties(const KxDbMText& source, KxDbMText& target, bool copyLineWeight, bool flipNormal);

// With a model of the text, the breaks at its end are left out.
bool copyMTextContentsWithFields(const KxDbMText& source, KxDbMText& target, PercentSigns percentSigns,
                                 const TextEditor* model);
