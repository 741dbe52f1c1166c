#pragma once

#include <string>

#include "kxbase/status.h"

// Tells the user why a drawing can't be read. What was typed ahead for it isn't done.
void refuseToOpen(const std::wstring& path, Kstx::ErrorStatus status);
