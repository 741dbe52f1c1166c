#pragma once

#include "kxbase/string.h"

// Line ends of plain text stay as they are, or begin new paragraphs.
enum class PlainLineEnds { Keep, Paragraphs };

// Plain text as contents with format codes that read like it.
KxString plainTextContents(std::wstring_view text, PlainLineEnds lineEnds);
