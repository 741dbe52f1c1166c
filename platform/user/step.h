#pragma once

#include <functional>
#include <string>
#include <string_view>

// One thing that the user does. The verb "text" types a line, "enter" an empty one; every other verb is
// written "!verb argument".
struct Step {
  std::wstring verb;
  std::wstring argument = {};
  bool byScript = false;
  bool isMarked = false;  // as text, by "!text", so that it presses no button
  bool isRest = false;    // of a line whose beginning was another answer

  // What a line means where lines are read so.
  enum class Reading {
    Steps,    // all that begin with "!" are steps
    Entries,  // and so they are in a field of a dialog, unless they name none
    Texts     // there a step also has to name a key, a control or a place: "!click here" is a text
  };
  using KnowsName = std::function<bool(std::wstring_view)>;
  static Step parse(std::wstring_view line, Reading reading = Reading::Steps, const KnowsName& knows = {});
  // Types the line whatever it begins with.
  static Step typed(std::wstring_view line);
  // As it is written.
  std::wstring line() const;
  // Whether the keyboard alone does it: a typed line, Enter or Esc.
  bool isTyped() const { return verb == L"text" || verb == L"enter" || verb == L"esc"; }
  // Whether it is nothing but Enter where a line is asked for: "!key enter" and "!type" are, too.
  bool isEnter() const;
};
