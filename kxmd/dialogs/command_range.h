#pragma once

// One command, or several with numbers that follow each other.
struct CommandRange {
  constexpr CommandRange(unsigned only) : first(only), last(only) {}
  constexpr CommandRange(unsigned begin, unsigned end) : first(begin), last(end) {}

  constexpr bool contains(unsigned command) const { return command >= first && command <= last; }

  unsigned first, last;
};
