#pragma once

#include "dialogs/menu_row.h"

// Answers the chosen item, or 0.
int chooseAtCursor(const CMenu& menu);
