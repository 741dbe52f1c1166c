#pragma once

#include <map>
#include <string>
#include <string_view>

// Counts what was taken and must be given back: open objects, selection sets, reactors, hooks and the like.
class Ledger {
 public:
  using Counts = std::map<std::wstring, long, std::less<>>;

  void take(std::wstring_view kind) { change(kind, 1); }
  void give(std::wstring_view kind) { change(kind, -1); }
  long count(std::wstring_view kind) const;

  const Counts& counts() const { return counts_; }
  // What is held beyond an earlier state, as text for a person; empty when nothing is.
  std::wstring heldSince(const Counts& before) const;
  Counts changesSince(const Counts& before) const;
  // Each kind by its number, so many times.
  void change(const Counts& by, int times);

 private:
  void change(std::wstring_view kind, long by);

  Counts counts_;  // without zeros
};
