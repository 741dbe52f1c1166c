#pragma once

#include <functional>
#include <optional>
#include <string_view>

// Whether something is done in this way: "!press 5,5", but not "!press hard".
bool isStep(std::wstring_view verb, std::wstring_view argument);

// Whether it is also meant so where it may be a text: it names a key, a control, a place or something beside
// the windows, and nothing follows that.
bool isStepInText(std::wstring_view verb, std::wstring_view argument,
                  const std::function<bool(std::wstring_view)>& isBeside);

// The number of a control that is called "ok", "cancel" and their like, or by its number.
std::optional<int> controlNamed(std::wstring_view name);
// Its name; none for those that have only a number.
const wchar_t* nameOfControl(int id);
// What stands on a button of that name where the user reads no English.
const wchar_t* captionOfControl(int id);
