#include "platform/spreadsheets/delimited_text.h"

#include <algorithm>
#include <utility>

#include "strings/characters.h"

namespace {

constexpr wchar_t kSeparators[] = {L',', L';', L'\t'};

bool isDigitAt(std::wstring_view text, std::size_t place) {
  return place < text.size() && text[place] >= L'0' && text[place] <= L'9';
}

// Of a number, or within a sentence.
bool isPunctuation(std::wstring_view text, std::size_t place) {
  return (text[place] == L',' && place > 0 && isDigitAt(text, place - 1) && isDigitAt(text, place + 1)) ||
         (place + 1 < text.size() && text[place + 1] == L' ');
}

// Each separator counts, so that nobody takes another for that of the file.
bool needsQuotes(const std::wstring& cell, wchar_t separator) {
  if (text::trim(cell).size() != cell.size() || cell.find_first_of(L"\"\r\n") != cell.npos) return true;
  for (std::size_t i = 0; i < cell.size(); ++i)
    if (cell[i] == separator ||
        (std::find(std::begin(kSeparators), std::end(kSeparators), cell[i]) != std::end(kSeparators) &&
         !isPunctuation(cell, i)))
      return true;
  return false;
}

std::wstring written(const std::wstring& cell, wchar_t separator) {
  if (!needsQuotes(cell, separator)) return cell;
  std::wstring inQuotes = L"\"";
  for (const wchar_t c : cell) inQuotes += c == L'"' ? L"\"\"" : std::wstring(1, c);
  return inQuotes + L'"';
}

}  // namespace

std::size_t DelimitedText::readRow(std::wstring_view text, std::size_t start, wchar_t separator, Row& row) {
  const std::wstring ends = std::wstring(L"\r\n") + separator;
  for (std::size_t at = start;;) {
    std::size_t end = at;
    if (at < text.size() && text[at] == L'"')
      for (end = text.find(L'"', at + 1); end < text.size(); end = text.find(L'"', end + 1))
        if (++end >= text.size() || text[end] != L'"') break;
    end = std::min(text.find_first_of(ends, std::min(end, text.size())), text.size());
    row.push_back({at, end});
    if (end == text.size()) return end;
    at = end + 1;
    if (text[end] == separator) continue;
    return text[end] == L'\r' && at < text.size() && text[at] == L'\n' ? at + 1 : at;
  }
}

// How many of the first rows have the same number of cells.
int DelimitedText::alikeRows(std::wstring_view text, wchar_t separator) {
  constexpr int kEnough = 50;
  std::map<std::size_t, int> counts;
  std::size_t at = 0;
  for (int i = 0; i < kEnough && at < text.size(); ++i) {
    Row row;
    at = readRow(text, at, separator, row);
    if (row.size() > 1) ++counts[row.size()];
  }
  int most = 0;
  for (const auto& [cells, rows] : counts) most = std::max(most, rows);
  return most;
}

wchar_t DelimitedText::findSeparator(std::wstring_view text) {
  const auto clearOnes = [&](wchar_t separator) {
    constexpr std::size_t kEnough = 10'000;
    int count = 0;
    for (std::size_t i = 0; i < std::min(text.size(), kEnough); ++i)
      count += text[i] == separator && !isPunctuation(text, i);
    return count;
  };
  std::pair<int, int> best{0, 0};
  wchar_t found = kSeparators[0];
  for (const wchar_t separator : kSeparators) {
    const std::pair now(alikeRows(text, separator), clearOnes(separator));
    if (now <= best) continue;
    best = now;
    found = separator;
  }
  // A single column of numbers below its title.
  Row title;
  readRow(text, 0, found, title);
  return best.first > 0 && best.second == 0 && title.size() == 1 ? L';' : found;
}

DelimitedText::DelimitedText(std::wstring text, int rows)
    : text_(std::move(text)), lineEnd_(text_.find(L"\r\n") == text_.npos ? L"\n" : L"\r\n") {
  constexpr std::wstring_view kNamed = L"sep=";
  std::size_t at = 0;
  const bool isNamed = text::equalNoCase(std::wstring_view(text_).substr(0, kNamed.size()), kNamed) &&
                       text_.size() > kNamed.size() + 1 && text_.find_first_of(L"\r\n") == kNamed.size() + 1;
  if (isNamed) {
    Row named;
    separator_ = text_[kNamed.size()];
    at = readRow(text_, 0, L'\n', named);
  } else {
    separator_ = findSeparator(text_);
  }
  while (at < text_.size() && rows-- > 0) at = readRow(text_, at, separator_, rows_.emplace_back());
}

std::wstring DelimitedText::cell(int row, int column) const {
  const Span& span = rows_[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
  bool isQuoted = text_[span.first] == L'"' && span.last > span.first;
  std::wstring cell;
  for (std::size_t i = span.first + (isQuoted ? 1 : 0); i < span.last; ++i) {
    const bool isDouble = i + 1 < span.last && text_[i + 1] == text_[i];
    if (isQuoted && text_[i] == L'"' && !isDouble) {
      isQuoted = false;
    } else if (text_[i] == L'\r') {
      if (i + 1 >= span.last || text_[i + 1] != L'\n') cell += L'\n';
    } else {
      cell += text_[i];
      if (isQuoted && text_[i] == L'"') ++i;
    }
  }
  return cell;
}

std::wstring DelimitedText::with(const std::map<std::pair<int, int>, std::wstring>& changes) const {
  std::wstring text;
  std::size_t copied = 0;
  const auto copyTo = [&](std::size_t end) {
    text.append(text_, copied, end - copied);
    copied = end;
  };
  const auto addBehind = [&](std::wstring& line, int& column, const std::pair<int, int>& place,
                             const std::wstring& cell) {
    line.append(static_cast<std::size_t>(place.second - column), separator_);
    column = place.second;
    line += written(cell, separator_);
  };
  const auto firstNew = changes.lower_bound({rows(), 0});
  int row = -1, column = 0;
  for (auto change = changes.begin(); change != firstNew; ++change) {
    const auto& [place, cell] = *change;
    const Row& cells = rows_[static_cast<std::size_t>(place.first)];
    if (std::exchange(row, place.first) != place.first) column = columns(row) - 1;
    if (place.second < columns(row)) {
      const Span& span = cells[static_cast<std::size_t>(place.second)];
      copyTo(span.first);
      text += written(cell, separator_);
      copied = span.last;
    } else if (!cell.empty()) {
      copyTo(cells.back().last);
      addBehind(text, column, place, cell);
    }
  }
  copyTo(text_.size());

  std::wstring added;
  row = rows();
  column = 0;
  for (auto change = firstNew; change != changes.end(); ++change) {
    const auto& [place, cell] = *change;
    if (cell.empty()) continue;
    for (; row < place.first; ++row, column = 0) added += lineEnd_;
    addBehind(added, column, place, cell);
  }
  if (added.empty()) return text;
  if (!text.empty() && text.back() != L'\n') text += lineEnd_;
  return text + added + lineEnd_;
}

std::wstring commaSeparated(const std::vector<std::vector<std::wstring>>& rows) {
  std::wstring text;
  for (const std::vector<std::wstring>& row : rows) {
    for (std::size_t i = 0; i < row.size(); ++i) {
      if (i > 0) text += L',';
      text += written(row[i], L',');
    }
    text += L'\n';
  }
  return text;
}
