#pragma once

#include <optional>
#include <string_view>

#include "platform/spreadsheets/workbook.h"

// A workbook from the bytes of its file, of whichever kind they show. None when they can't be read.
std::optional<Workbook> readWorkbook(std::string_view bytes);
