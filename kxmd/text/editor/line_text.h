#pragma once

#include <functional>

#include "text/model/line.h"

// A line of the model as single-line text: lines under, over and through it are codes. What stands for a
// field is the caller's affair.
KxString singleLineString(const TextEditorLine& line,
                          const std::function<KxString(const TextEditorFragment& field)>& fieldText);
// With the values of its fields.
KxString singleLineString(const TextEditorLine& line);
