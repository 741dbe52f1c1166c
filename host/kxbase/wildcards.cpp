/*
 * Matches a name against a list of wildcard patterns by turning one after the other into a regular
 * expression. Each Translation eats its pattern and comma from the view that it shares with
 * kxutWcMatchEx(), whose loop ends when the view is empty or a pattern is met.
 */
#include "kxbase/wildcards.h"

#include <algorithm>
#include <string>
#include <string_view>

#include "kxbase/status.h"
#include "strings/expression.h"

namespace {

// One pattern of a list as a regular expression for whole names.
class Translation {
 public:
  // Goes on behind the pattern's comma.
  explicit Translation(std::wstring_view& patterns) : left_(patterns) {
    while (take(L' ')) {
    }
    excludes = take(L'~');
    while (!takeEnd()) translateNext();
    expression += L")\\z";
  }

  bool excludes = false;
  // The anchors demand the whole name, and (?s: lets a dot stand for a line break too. A* becomes
  // \A(?s:A.*)\z.
  std::wstring expression = L"\\A(?s:";

 private:
  bool take(wchar_t wanted) {
    if (left_.empty() || left_.front() != wanted) return false;
    left_.remove_prefix(1);
    return true;
  }

  // With blanks in front of it.
  bool takeEnd() {
    // Blanks count as the end only when a comma or nothing follows: those in "AB ,C" are dropped,
    // while the one in "A B" stays part of the pattern.
    const std::size_t next = std::min(left_.find_first_not_of(L' '), left_.size());
    const bool isEnd = next == left_.size() || left_[next] == L',';
    // The last pattern has no comma to pass over.
    if (isEnd) left_.remove_prefix(std::min(next + 1, left_.size()));
    return isEnd;
  }

  wchar_t next() {
    const wchar_t c = left_.front();
    left_.remove_prefix(1);
    return c;
  }

  void literal(wchar_t c) {
    // Escapes what has a meaning in a regular expression, in or outside a set.
    if (std::wstring_view(L"\\^$.|?*+()[]{}-&~#@").find(c) != std::wstring_view::npos) expression += L'\\';
    expression += c;
  }

  // A backquote takes the next character as it is, even a comma; as the last character it stands
  // for itself. So does a [ without a ] behind it.
  void translateNext() {
    const wchar_t c = next();
    if (c == L'`' && !left_.empty())
      literal(next());
    else if (c == L'*')
      expression += L".*";
    else if (c == L'?')
      expression += L".";
    else if (c == L'#')
      expression += L"\\d";
    else if (c == L'@')
      expression += L"\\p{L}";
    else if (c == L'.')
      expression += L"[^\\p{L}\\d]";
    else if (c == L'[' && left_.find(L']') != std::wstring_view::npos)
      translateSet();
    else
      literal(c);
  }

  // The caller has seen a ] ahead, so the loop ends and there is a character to read. Other
  // wildcards and the backquote stand for themselves in here.
  void translateSet() {
    expression += take(L'~') ? L"[^" : L"[";
    while (!take(L']')) {
      // A range as in [A-C], but a plain hyphen next to either bracket.
      if (take(L'-'))
        expression += expression.back() == L'[' || left_.front() == L']' ? L"\\-" : L"-";
      else
        literal(next());
    }
    expression += L']';
  }

  std::wstring_view& left_;
};

}  // namespace

int kxutWcMatch(const wchar_t* name, const wchar_t* pattern) { return kxutWcMatchEx(name, pattern, false); }

int kxutWcMatchEx(const wchar_t* name, const wchar_t* pattern, bool ignoreCase) {
  if (!name || !pattern) return RTERROR;
  std::wstring_view patterns = pattern;
  while (!patterns.empty()) {
    const Translation one(patterns);
    text::ExpressionSearch search(one.expression, ignoreCase ? text::Case::Ignore : text::Case::Match, name);
    // A plain pattern is met by a match, one with ~ by none. One met is enough: A1 fails ~A* but
    // passes the list ~A*,*1.
    if (search.next(0).has_value() != one.excludes) return RTNORM;
  }
  return RTERROR;
}
