#pragma once

#include <span>
#include <vector>

#include "kstx/controls.h"
#include "kxbase/string.h"

// An entry of a list of formats.
struct FormatChoice {
  std::uint32_t message;
  const wchar_t* text;
  const wchar_t* format;
};

extern const std::span<const FormatChoice> kTextCases;
extern const std::span<const FormatChoice> kScaleFormats;
extern const std::span<const FormatChoice> kFileSizeFormats;
extern const std::span<const FormatChoice> kLineweightFormats;

// Formats without their quotes, shown by names.
class FormatList : public CKdUiListBox {
 public:
  // Selects what the user chose the last time, kept under this name; by default the first.
  void fill(std::span<const FormatChoice> choices, const KxString& setting);
  // Dates and times, each by how it writes the present moment.
  void fillWithDates(const KxString& setting, int defaultEntry = 0);
  void saveSelection(const KxString& setting) const;

  // Of the selected entry; empty without one.
  KxString format() const;
  // Selects the first entry with the format, or with the same code behind a token. Answers whether there is
  // one.
  bool select(const KxString& format, const wchar_t* token = nullptr);

 private:
  void add(const KxString& text, const KxString& format);

  std::vector<KxString> formats_;
};

// Some ways to write a scale are newer than the evaluators.
KxString evaluatorSuffixFor(const KxString& scaleFormat);
