#pragma once

#include <string>

#include "platform/strings/regional_dates.h"

// The code of the number format that shows dates as the session's user writes them.
std::wstring regionalFormat(text::DateForm form);
