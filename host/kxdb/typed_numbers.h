#pragma once

#include "kxdb/value.h"

// A number of its own, as it stands in a cell.
constexpr const wchar_t* kPlainNumber = L"%lu2%pr8%zs8";

// However it is written; the text itself when it is none.
KxValue shownAsNumber(const KxString& text);

// What was typed becomes a number only when that shows it unchanged.
KxValue asTyped(const KxString& text);

// What a text such as 007 counts as that was typed as a number, with or without format codes. One that would
// have become a number is meant as a text.
KxValue typedNumber(const KxString& contents, const KxString& shown);
