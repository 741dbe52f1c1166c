#pragma once

#include <string>

// How a number format has digits written.
enum class Numerals {
  Usual,
  Chinese,    // 一二三
  Financial,  // 壹贰叁, as on cheques
  Wide        // １２３
};

std::wstring digitByDigit(std::wstring text, Numerals numerals);
// A number without its sign as it is read out, such as 二十三 for 23.
std::wstring readOut(const std::wstring& number, Numerals numerals);
