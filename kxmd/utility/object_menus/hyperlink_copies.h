#pragma once

#include "kxbase/string.h"

struct KxEdHyperlink;

// To the clipboard, which stays empty when that fails.
void copyHyperlink(const KxEdHyperlink& link);
// Asks for a file that leads to the same target.
void addToFavourites(const KxEdHyperlink& link);
// What that file is called at first, in the user's folder of favourites.
KxString favouriteName(const KxString& description);
