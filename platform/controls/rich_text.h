#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "win/rich_edit.h"

// Text in which each character has a format. A paragraph's break is one carriage return.
class RichText {
 public:
  const std::wstring& text() const { return text_; }
  std::size_t size() const { return text_.size(); }

  void append(std::wstring_view text, const CHARFORMAT2W& format) { replace(size(), size(), text, format); }
  void replace(std::size_t from, std::size_t end, std::wstring_view with, const CHARFORMAT2W& format);
  void replace(std::size_t from, std::size_t end, const RichText& with);
  RichText part(std::size_t from, std::size_t end) const;

  // Of the character before a place, as text that is typed there gets it; none at the start.
  const CHARFORMAT2W* formatBefore(std::size_t place) const;
  // Of the character behind a place; none at the end.
  const CHARFORMAT2W* formatAt(std::size_t place) const {
    return place < size() ? formatBefore(place + 1) : nullptr;
  }
  // What the given members of a format say, for all characters between two places.
  void change(std::size_t from, std::size_t end, const CHARFORMAT2W& format);
  // The members in which all of them agree; there is at least one.
  CHARFORMAT2W commonFormat(std::size_t from, std::size_t end) const;

  // Calls back with the text and the format of each run.
  template <typename Visit>
  void visitRuns(Visit visit) const {
    for (auto run = runs_.begin(); run != runs_.end(); ++run) {
      const auto next = std::next(run);
      const std::size_t end = next == runs_.end() ? size() : next->first;
      visit(std::wstring_view(text_).substr(run->first, end - run->first), run->second);
    }
  }

 private:
  using Runs = std::map<std::size_t, CHARFORMAT2W>;

  // The run that begins at the place, which is made for it if need be.
  Runs::iterator splitAt(std::size_t place);

  std::wstring text_;
  Runs runs_;  // by where they begin
};

// Takes over what a format gives.
void applyFormat(CHARFORMAT2W& to, const CHARFORMAT2W& from);

// --- text as files and other programs hold it
// Characters look like the given format as far as the text doesn't say otherwise. None when it isn't such
// text, or is damaged beyond use.
std::optional<RichText> readRichText(std::string_view source, const CHARFORMAT2W& initial);
std::string writeRichText(const RichText& text);
