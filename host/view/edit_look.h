#pragma once

#include "host/kxgi/picture.h"

// How a text that is edited in place looks: its lines, with "|" for the caret, selected characters in
// brackets and "~" around what is underlined in red, from what was drawn of it. Stacks read as they are
// typed, and columns stand side by side.
std::wstring lookOfEdit(const Picture& text, const std::vector<Picture::Element>& marks,
                        const std::vector<Picture::Element>& lines);
