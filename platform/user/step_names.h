#pragma once

#include <algorithm>
#include <iterator>
#include <string_view>

#include "platform/user/key_names.h"
#include "strings/characters.h"

// What a user does beside typing lines, as it is written behind "!" with a text or nothing after it.
constexpr std::wstring_view kWithText[] = {L"accept", L"compose", L"paste", L"text", L"type"};

// Those that stand alone, and those that need a key, a place or a number, or anything.
constexpr std::wstring_view kAlone[] = {L"close", L"enter", L"esc", L"giveup", L"leave", L"letgo", L"tab"};
constexpr std::wstring_view kWithKey[] = {L"key", L"keydown", L"keyup"};
constexpr std::wstring_view kWithNumber[] = {L"dblclick", L"drag",     L"mdblclick", L"move",  L"mpress",
                                             L"mrelease", L"over",     L"pick",      L"press", L"release",
                                             L"rpress",   L"rrelease", L"status",    L"wait",  L"wheel"};
constexpr std::wstring_view kWithAnything[] = {
    L"carry",  L"check", L"click", L"collapse", L"copycells", L"copywpscells", L"drop",
    L"expand", L"focus", L"open",  L"rclick",   L"set",       L"tip"};

// Whether this is a step, and not a text that happens to begin like one: "!press 5,5", but not "!press hard".
inline bool isStep(std::wstring_view name, std::wstring_view argument) {
  const auto isIn = [name](const auto& names) {
    return std::find(std::begin(names), std::end(names), name) != std::end(names);
  };
  const std::size_t start = std::min(argument.find_first_not_of(L' '), argument.size());
  const std::wstring_view first = argument.substr(start, argument.find(L' ', start) - start);
  if (isIn(kAlone)) return first.empty();
  if (isIn(kWithKey)) return namesKeys(text::trim(argument));
  if (isIn(kWithNumber)) return first.find_first_of(L"0123456789") != first.npos;
  if (isIn(kWithAnything)) return !first.empty();
  return isIn(kWithText);
}
