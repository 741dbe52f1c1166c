#pragma once

#include "text/model/char_attributes.h"

class KxDbMText;

// How characters without format codes look in a text.
TextEditorCharAttributes defaultAttributesOf(const KxDbMText& mtext);
