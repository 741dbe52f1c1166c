#pragma once

#include <optional>
#include <vector>

#include "text/model/text_styles.h"

enum class StyleListing { Short, Full };

// In the order of the drawing's table.
std::vector<OpenTextStyle> collectMatchingTextStyles(const KxString& pattern);
void printTextStyleInfo(StyleListing listing, const KxDbTextStyleTableRecord& style);

// Asks which styles to list, and lists them: with a style that is current for a text command in full and by
// name. Answers false when the user cancels.
bool listTextStyles(const std::optional<KxString>& current, const KxString& justification,
                    bool isCurrentInvalid);
