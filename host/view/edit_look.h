#pragma once

#include "host/kxgi/picture.h"

// How a text that is edited in place looks: its lines, with "|" for the caret, selected characters in
// brackets and "~" around what is underlined in red, from what was drawn of it.
std::wstring lookOfEdit(const std::vector<Picture::Text>& texts, const std::vector<Picture::Element>& marks,
                        const std::vector<Picture::Element>& lines);
