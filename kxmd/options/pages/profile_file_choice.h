#pragma once

#include "kxbase/string.h"

// Files that profiles are carried in. Empty when the user chose none.
KxString chooseProfileToWrite(const KxString& caption, const KxString& profile);
KxString chooseProfileToRead(const KxString& caption);
// The name that a profile from that file is proposed to have.
KxString profileNameOf(const KxString& file);
