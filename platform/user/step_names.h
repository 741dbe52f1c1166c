#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

// What a user does beside typing lines, as it is written behind "!".
constexpr std::wstring_view kStepNames[] = {
    L"accept",       L"carry",    L"check",    L"click", L"close",  L"collapse", L"compose",   L"copycells",
    L"copywpscells", L"dblclick", L"drag",     L"drop",  L"enter",  L"esc",      L"expand",    L"focus",
    L"giveup",       L"key",      L"keydown",  L"keyup", L"leave",  L"letgo",    L"mdblclick", L"move",
    L"mpress",       L"mrelease", L"open",     L"over",  L"paste",  L"pick",     L"press",     L"rclick",
    L"release",      L"rpress",   L"rrelease", L"set",   L"status", L"tab",      L"text",      L"tip",
    L"type",         L"wait",     L"wheel"};

inline bool isStepName(std::wstring_view name) {
  return std::find(std::begin(kStepNames), std::end(kStepNames), name) != std::end(kStepNames);
}
