#include "fields/formula_text.h"

#include <algorithm>
#include <cwchar>
#include <set>

#include "access/working_drawing.h"
#include "fields/field_code.h"
#include "kxdb/database.h"
#include "kxdb/object_list.h"
#include "kxdb/table.h"

namespace {

constexpr auto kNowhere = std::wstring_view::npos;
constexpr std::wstring_view kTable = L"TABLE(";

bool isDigit(wchar_t c) { return c >= L'0' && c <= L'9'; }
bool isLetter(wchar_t c) { return (c >= L'A' && c <= L'Z') || (c >= L'a' && c <= L'z'); }

bool startsNoCase(std::wstring_view text, std::wstring_view start) {
  return text::equalNoCase(text.substr(0, start.size()), start);
}

// How many characters at the start are of a kind.
std::size_t countLeading(std::wstring_view text, bool (*is)(wchar_t)) {
  return static_cast<std::size_t>(std::find_if_not(text.begin(), text.end(), is) - text.begin());
}

bool isCell(std::wstring_view text) {
  const std::size_t letters = countLeading(text, isLetter);
  const std::size_t digits = countLeading(text.substr(letters), isDigit);
  return letters > 0 && digits > 0 && letters + digits == text.size();
}

// The parenthesis that closes what was open before the text.
std::size_t closingParenthesis(std::wstring_view text) {
  int depth = 0;
  for (std::size_t i = 0; i < text.size(); ++i) {
    if (text[i] == L'(') ++depth;
    if (text[i] == L')' && depth-- == 0) return i;
  }
  return kNowhere;
}

bool isBalanced(std::wstring_view text) {
  return std::count(text.begin(), text.end(), L'(') == std::count(text.begin(), text.end(), L')') &&
         (text.find(L'(') == kNowhere ||
          (text.find(L'(') < text.find(L')') && text.rfind(L'(') < text.rfind(L')')));
}

std::wstring qualified(std::wstring_view token, const std::wstring& table) {
  if (token.size() < 2 || text::upper(token).find(L"TABLE") != kNowhere) return std::wstring(token);
  for (const std::wstring_view function : {L"Sum", L"Average", L"Count"}) {
    if (token.size() <= function.size() || !startsNoCase(token, function)) continue;
    const bool isCall = token[function.size()] == L'(' && token.ends_with(L')');
    return isCall ? table + L".Evaluate(" + std::wstring(token) + L")" : std::wstring(token);
  }
  return isCell(token) ? table + L"." + std::wstring(token) : std::wstring(token);
}

}  // namespace

std::wstring tableReference(KxDbObjectId table) { return L"Table(" + std::to_wstring(table.number()) + L")"; }

std::wstring_view withinParentheses(std::wstring_view formula) {
  if (!formula.starts_with(L'(')) return formula;
  const std::wstring_view inside = formula.substr(1);
  const std::size_t end = closingParenthesis(inside);
  return end != kNowhere && end + 1 == inside.size() ? inside.substr(0, end) : formula;
}

void addNamedTables(const KxString& formula, KxArray<KxDbObjectId>& tables) {
  const std::wstring upper = text::upper(formula.view());
  std::set<std::uint64_t> typed;
  for (std::size_t at = upper.find(kTable); at != kNowhere; at = upper.find(kTable, at + 1))
    typed.insert(std::wcstoull(upper.c_str() + at + kTable.size(), nullptr, 10));
  if (typed.empty()) return;
  // A number may be no object's, so it is only compared.
  for (const KxDbObjectId& id : kxdbObjectsOf(*workingDrawing()))
    if (typed.contains(id.number()) && !id.isErased() && id.objectClass()->isDerivedFrom(KxDbTable::desc()) &&
        !tables.contains(id))
      tables.append(id);
}

KxString rewriteTableReferences(const KxString& formula, const KxArray<KxDbObjectId>& known,
                                KxArray<KxDbObjectId>& used) {
  if (known.isEmpty()) return formula;
  const std::wstring_view text = formula.view();
  const std::wstring upper = text::upper(text);
  std::wstring result;
  std::size_t done = 0;
  for (std::size_t at = upper.find(kTable); at != kNowhere; at = upper.find(kTable, done)) {
    const std::wstring_view inside = text.substr(at + kTable.size());
    const std::size_t digits = countLeading(inside, isDigit), end = closingParenthesis(inside);
    if (digits == 0 || end == kNowhere) {
      used.removeAll();
      return formula;
    }
    const std::wstring number(inside.substr(0, digits));
    const auto table = std::find_if(known.begin(), known.end(), [&](const KxDbObjectId& id) {
      return std::to_wstring(id.number()) == number;
    });
    used.append(table == known.end() ? KxDbObjectId() : *table);
    result += text.substr(done, at + kTable.size() - done);
    result += L"%<\\_ObjId " + number + L">%)";
    done = at + kTable.size() + end + 1;
  }
  result += text.substr(done);
  return result;
}

std::vector<std::wstring_view> tokenizeFormula(std::wstring_view formula) {
  constexpr std::wstring_view kSeparators = L"+-/*^ ";
  std::vector<std::wstring_view> tokens;
  std::size_t start = 0;  // of the operand
  int depth = 0;          // within the operand
  const auto endOperand = [&](std::size_t at, bool withCharacter) {
    if (at > start) tokens.push_back(formula.substr(start, at - start));
    if (withCharacter) tokens.push_back(formula.substr(at, 1));
    start = at + 1;
  };
  for (std::size_t i = 0; i < formula.size(); ++i) {
    const bool isGroup = depth == 0 && ((formula[i] == L'(' && i == start) || formula[i] == L')');
    if (isGroup || (depth == 0 && kSeparators.find(formula[i]) != kNowhere))
      endOperand(i, true);
    else
      depth += (formula[i] == L'(') - (formula[i] == L')');
  }
  endOperand(formula.size(), false);
  return tokens;
}

KxString qualifyTableReferences(const KxString& formula, KxDbObjectId table) {
  const std::wstring_view text = text::trim(formula.view(), L" ");
  if (text.empty() || !table.isValid() || !isBalanced(text)) return formula;
  std::wstring result;
  for (const std::wstring_view token : tokenizeFormula(text))
    result += qualified(token, tableReference(table));
  return result;
}

KxString bareTableReference(const KxString& formula, KxDbObjectId table) {
  std::wstring_view text = text::trim(formula.view(), L" ");
  const std::wstring name = tableReference(table) + L".";
  if (!table.isValid() || !isBalanced(text) || !startsNoCase(text, name)) return formula;
  text.remove_prefix(name.size());
  const std::size_t word = countLeading(text, [](wchar_t c) { return isDigit(c) || isLetter(c); });
  if (word > 0 && word == text.size()) return text;
  const std::wstring_view call = text.substr(word), arguments = withinParentheses(call);
  if (word == 0 || arguments.size() == call.size()) return formula;
  return text::equalNoCase(text.substr(0, word), L"Evaluate") ? arguments : text;
}
