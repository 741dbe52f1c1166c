#pragma once

#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/open.h"

class TextEditor;

enum class PercentSigns { Keep, Escape, Unescape };

// The field that holds all fields of a text; null when it has none.
KxDbObjectPointer<KxDbField> openTextField(const KxDbObject& text);

// Everything but the contents. A flipped normal points the other way.
void copyMTextProperties(const KxDbMText& source, KxDbMText& target, bool copyLineWeight, bool flipNormal);

// With a model of the text, the breaks at its end are left out. So are fields that can't be opened.
void copyMTextContentsWithFields(const KxDbMText& source, KxDbMText& target, PercentSigns percentSigns,
                                 const TextEditor* model = nullptr);
bool canOpenAllFields(const KxDbMText& mtext);

// Contents that somebody has edited, with placeholders for the text's own fields. Those that are still named
// stay.
void setMTextContentsWithFields(KxDbMText& text, const KxString& contents);

// Contents for another text, with copies of the fields that they name. The fields belong to the caller, until
// he gives them to a text.
struct TakenContents {
  KxString contents;
  KxArray<KxDbField*> fields;
};
// The contents are the text's own, or what has become of them.
TakenContents takeContents(const KxDbObject& text, const KxString& contents);
