#pragma once

#include "host/kxgi/picture.h"

// How a text that is edited in place looks: its lines, with "|" for the caret and selected characters in
// brackets, from what was drawn of it.
std::wstring lookOfEdit(const std::vector<Picture::Text>& texts, const std::vector<Picture::Element>& marks);
