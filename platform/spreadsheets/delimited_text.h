#pragma once

#include <climits>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// A text with a line for each row, and one character between the cells that it names in a first line such as
// "sep=;", or else shows. Rows and columns count from 0.
class DelimitedText {
 public:
  // Reads so many rows; the rest stays as it is. A separator that is known is taken where the text names
  // none. A cell longer than any sheet may have is an exception.
  explicit DelimitedText(std::wstring text, int rows = INT_MAX, wchar_t separator = 0);

  int rows() const { return static_cast<int>(rows_.size()); }
  int columns(int row) const { return static_cast<int>(rows_[static_cast<std::size_t>(row)].size()); }
  std::wstring cell(int row, int column) const;
  wchar_t separator() const { return separator_; }

  // The text with other cells, which may be encoded as the text is. What isn't among them is left letter for
  // letter.
  using Encode = std::function<std::wstring(const std::wstring&)>;
  std::wstring with(const std::map<std::pair<int, int>, std::wstring>& changes,
                    const Encode& encode = {}) const;

 private:
  // Where a cell stands, with its quotes.
  struct Span {
    std::size_t first, last;
  };
  using Row = std::vector<Span>;

  // Of a row that starts there; answers where the next one does.
  static std::size_t readRow(std::wstring_view text, std::size_t start, wchar_t separator, Row& row);

  const std::wstring text_;
  std::wstring lineEnd_;
  wchar_t separator_;
  std::vector<Row> rows_;
};

std::wstring delimited(const std::vector<std::vector<std::wstring>>& rows, wchar_t separator);
