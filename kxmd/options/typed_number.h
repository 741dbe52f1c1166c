#pragma once

#include <optional>

class CWnd;

// A whole number that stands in an edit; none for any other text.
std::optional<int> typedNumber(const CWnd& edit);
