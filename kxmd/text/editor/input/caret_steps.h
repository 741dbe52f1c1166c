#pragma once

#include "text/model/location.h"

// Where the caret goes from a place at which it can't stand.

enum class CaretWay { Back, On };

// To an end of the field.
TextEditorLocation skipFieldContinuation(const TextEditorLocation& from, CaretWay way);
// To the next place where a word begins.
TextEditorLocation moveToWordStop(const TextEditorLocation& from, CaretWay way);
// Behind the label of a list item, or back to the paragraph above.
TextEditorLocation skipListLabel(const TextEditorLocation& from, CaretWay way);
