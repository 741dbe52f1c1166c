#pragma once

#include <memory>

#include "kxdb/entity.h"

// What the text commands remember with the document.
void rememberTextHeight(double height);  // nothing for a height of 0
void rememberLastText(KxDbObjectId id);
KxDbObjectId lastText();
// The host wants to know in which style the user is about to place a text.
void tellOfTextStyle();

// Adds a new text to the space in which the user works, with the paper orientation of its style.
// Answers its id; a null one when it can't be added, which the user is told.
KxDbObjectId addText(std::unique_ptr<KxDbEntity> text, KxDbObjectId textStyle);
