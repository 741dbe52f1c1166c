#pragma once

#include <string>
#include <vector>

// Where a row or a column of a list has gone while others changed the list.
struct LineMove {
  static constexpr int kGone = -1;

  int to = kGone;
  bool isSure = true;  // not so for one in whose place another one stands now

  friend bool operator==(const LineMove&, const LineMove&) = default;
};

// Tells lines apart by as few of their texts as are needed.
struct NamedLines {
  // For each line its leading texts, which count in this order; all empty for an empty line.
  std::vector<std::vector<std::wstring>> names;

  bool isEmpty(std::size_t line) const;
};

// A line goes where its names are now. Where nothing bears them any more, and as many others have come
// between the same neighbours, it is unsure of these. Lines that were empty and are used by somebody stay
// below the same ones, in empty lines among the first so many.
std::vector<LineMove> movesOf(const NamedLines& before, const NamedLines& now, const std::vector<bool>& used);
// The same where all that aren't empty have stayed: a line with other names is unsure.
std::vector<LineMove> movesInPlace(const NamedLines& before, const NamedLines& now,
                                   const std::vector<bool>& used);
