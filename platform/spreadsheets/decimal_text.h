#pragma once

#include <string>

#include "platform/spreadsheets/number_format.h"

// A number from 0 on in the digits that the section asks for, with its texts.
std::wstring decimalText(double number, const FormatSection& section);

// Without a format: as many digits as have room.
std::wstring generalText(double number);
