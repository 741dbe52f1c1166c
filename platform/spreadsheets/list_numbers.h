#pragma once

#include "platform/spreadsheets/delimited_text.h"

// The first rows tell how all numbers of a list are written.
constexpr int kTellingRows = 100;

// Whether the list has numbers such as 1.234,50. Where none shows it, they are written as the session's user
// does.
bool hasDecimalCommas(const DelimitedText& list);
