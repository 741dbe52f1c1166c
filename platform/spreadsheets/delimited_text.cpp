#include "platform/spreadsheets/delimited_text.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "platform/spreadsheets/longest_text.h"
#include "strings/characters.h"

namespace {

constexpr wchar_t kSeparators[] = {L',', L';', L'\t'};

bool isCellEnd(wchar_t c) {
  return c == L'\r' || c == L'\n' ||
         std::find(std::begin(kSeparators), std::end(kSeparators), c) != std::end(kSeparators);
}

bool isDigitAt(std::wstring_view text, std::size_t place) {
  return place < text.size() && text[place] >= L'0' && text[place] <= L'9';
}

bool isDecimalComma(std::wstring_view text, std::size_t place) {
  return text[place] == L',' && place > 0 && isDigitAt(text, place - 1) && isDigitAt(text, place + 1);
}

// Of a number, or within a sentence.
bool isPunctuation(std::wstring_view text, std::size_t place) {
  return isDecimalComma(text, place) || (place + 1 < text.size() && text[place + 1] == L' ');
}

// Each separator counts, so that nobody takes another for that of the file.
bool needsQuotes(const std::wstring& cell, wchar_t separator) {
  if (text::trim(cell).size() != cell.size() || cell.find_first_of(L"\";\t\r\n") != cell.npos) return true;
  for (std::size_t i = 0; i < cell.size(); ++i)
    if (cell[i] == separator || (cell[i] == L',' && !isDecimalComma(cell, i))) return true;
  return false;
}

std::wstring written(const std::wstring& cell, wchar_t separator) {
  if (cell.size() > kLongestText / 2) throw std::runtime_error("a text is too long for the file");
  if (!needsQuotes(cell, separator)) return cell;
  std::wstring inQuotes = L"\"";
  for (const wchar_t c : cell) inQuotes += c == L'"' ? L"\"\"" : std::wstring(1, c);
  return inQuotes + L'"';
}

// Where the quotes end that a cell begins with; none when they aren't closed before its end.
std::size_t endOfQuotes(std::wstring_view text, std::size_t start) {
  std::size_t end = text.find(L'"', start + 1);
  while (end != text.npos && text.substr(end + 1).starts_with(L'"')) end = text.find(L'"', end + 2);
  if (end == text.npos) return end;
  const std::size_t next = text.find_first_not_of(L' ', end + 1);
  return next == text.npos || isCellEnd(text[next]) ? end + 1 : text.npos;
}

// The first rows with a letter for each that stands in quotes, whichever separator is before them.
std::wstring withoutQuotes(std::wstring_view text) {
  constexpr std::size_t kEnough = 100'000;
  text = text.substr(0, kEnough);
  std::wstring plain;
  while (plain.size() < text.size()) {
    const std::size_t at = plain.size();
    const bool isStart = at == 0 || isCellEnd(text[at - 1]);
    const std::size_t end = isStart && text[at] == L'"' ? endOfQuotes(text, at) : text.npos;
    if (end == text.npos)
      plain += text[at];
    else
      plain.append(end - at, L'x');
  }
  return plain;
}

// How many of the first rows have the same number of cells, if they have several.
int alikeRows(std::wstring_view plain, wchar_t separator) {
  constexpr int kEnough = 50;
  std::map<std::ptrdiff_t, int> counts;
  for (int i = 0; i < kEnough && !plain.empty(); ++i) {
    const std::wstring_view row = plain.substr(0, plain.find_first_of(L"\r\n"));
    if (const auto separators = std::count(row.begin(), row.end(), separator)) ++counts[separators];
    plain.remove_prefix(row.size());
    plain.remove_prefix(plain.starts_with(L"\r\n") ? 2 : std::min<std::size_t>(plain.size(), 1));
  }
  int most = 0;
  for (const auto& [separators, rows] : counts) most = std::max(most, rows);
  return most;
}

wchar_t findSeparator(std::wstring_view text) {
  const std::wstring plain = withoutQuotes(text);
  const auto clearOnes = [&](wchar_t separator) {
    constexpr std::size_t kEnough = 10'000;
    int count = 0;
    for (std::size_t i = 0; i < std::min(plain.size(), kEnough); ++i)
      count += plain[i] == separator && !isPunctuation(plain, i);
    return count;
  };
  std::pair<int, int> best{0, 0};
  wchar_t found = kSeparators[0];
  for (const wchar_t separator : kSeparators) {
    const std::pair now(alikeRows(plain, separator), clearOnes(separator));
    if (now <= best) continue;
    best = now;
    found = separator;
  }
  // A single column of numbers below its title.
  const bool isTitled = plain.find(found) > plain.find_first_of(L"\r\n");
  return best.first > 0 && best.second == 0 && isTitled ? L';' : found;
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
    if (end - at > kLongestText) throw std::runtime_error("the file is damaged");
    row.push_back({at, end});
    if (end == text.size()) return end;
    at = end + 1;
    if (text[end] == separator) continue;
    return text[end] == L'\r' && at < text.size() && text[at] == L'\n' ? at + 1 : at;
  }
}

DelimitedText::DelimitedText(std::wstring text, int rows, wchar_t separator)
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
    separator_ = separator ? separator : findSeparator(text_);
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

std::wstring DelimitedText::with(const std::map<std::pair<int, int>, std::wstring>& changes,
                                 const Encode& encode) const {
  const auto newCell = [&](const std::wstring& cell) {
    const std::wstring whole = written(cell, separator_);
    return encode ? encode(whole) : whole;
  };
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
    line += newCell(cell);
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
      text += newCell(cell);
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

std::wstring delimited(const std::vector<std::vector<std::wstring>>& rows, wchar_t separator) {
  std::wstring text;
  for (const std::vector<std::wstring>& row : rows) {
    for (std::size_t i = 0; i < row.size(); ++i) {
      if (i > 0) text += separator;
      text += written(row[i], separator);
    }
    text += L'\n';
  }
  return text;
}
