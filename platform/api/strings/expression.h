#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace text {

enum class Case { Ignore, Match };

// Finds a regular expression in a text, again and again if need be, as both read: see composed.h. One that
// can't be compiled, or that takes too long, is found nowhere.
class ExpressionSearch {
 public:
  ExpressionSearch(std::wstring_view expression, Case letterCase, std::wstring_view searched);
  ~ExpressionSearch();
  ExpressionSearch(const ExpressionSearch&) = delete;
  ExpressionSearch& operator=(const ExpressionSearch&) = delete;

  struct Match {
    int begin;
    int end;
  };
  std::optional<Match> next(int from);
  // What the groups of the expression have taken of the last match; empty for one that took no part.
  std::vector<std::wstring> groups() const;

 private:
  struct Engine;
  std::unique_ptr<Engine> engine_;
};

}  // namespace text
