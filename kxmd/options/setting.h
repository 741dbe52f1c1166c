#pragma once

#include <cstdint>
#include <optional>

struct HelpText {
  std::uint32_t id = 0;
  const wchar_t* text = L"";
};

// A value that is neither a system variable nor one of the profile. Null functions: it is kept nowhere.
struct HostValue {
  std::optional<int> (*read)() = nullptr;
  void (*write)(int value) = nullptr;
};

// A control of a page, and what it sets.
struct Setting {
  enum Kind {
    Help,  // only has a help text
    Own,   // the page knows its value; a change counts
    Check,
    Radio,  // the first of a group, whose places are the values
    Other,  // a further one of the group
    Choice,
    Number,
    Slider
  };

  int control;
  Kind kind = Help;
  const wchar_t* variable = nullptr;
  const wchar_t* section = nullptr;  // of the profile, where the value stands in the place of a variable
  HostValue host = {};
  int unread = 0;  // the value when it can't be read
  // Of a check box. A variable that has others too shows what it is in the first and keeps it until the user
  // clicks; where the two are named, the box always writes one of them.
  std::optional<int> on = {};
  int off = 0;
  // The part of the variable that the box, or the second button of a group, stands for.
  int bit = 0;
  bool isInverted = false;    // the box is checked while the bit is clear
  bool needsReading = false;  // nothing is written where the other bits aren't known
  int least = 0;
  int most = 0;
  bool isNeverZero = false;
  int slider = 0;  // shows the same number
  HelpText help = {};

  bool isKept() const { return variable || host.read; }
};

std::optional<int> readSetting(const Setting& setting);
void writeSetting(const Setting& setting, int value);
