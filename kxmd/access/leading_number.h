#pragma once

// The whole number that a text begins with; 0 when there is none. What is too large becomes the largest one.
int leadingNumber(const wchar_t* text, int base = 10);
