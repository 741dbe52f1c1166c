/*
 * Keeps a dictionary file in memory and answers which words are in it, what known words are near
 * an unknown one, and adds new words to memory and file. Loading and adding both go through learn,
 * which fills the two sets that knows() looks in. One static checker is filled by start and
 * registered with the current host under a fixed name.
 */
#include "host/text/spell_checker.h"

#include <numeric>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/system.h"
#include "platform/machine/call_log.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/capitals.h"
#include "platform/strings/text_encoding.h"

namespace {

// How many letters have to be changed, added or left out.
int distance(std::wstring_view a, std::wstring_view b) {
  // One row of the edit distance table, overwritten for each letter of a. For "cat" and "cut" it
  // goes from 0 1 2 3 over 1 0 1 2 and 2 1 1 2 to 3 2 2 1, so the distance is 1.
  std::vector<int> row(b.size() + 1);
  std::iota(row.begin(), row.end(), 0);
  for (std::size_t i = 0; i < a.size(); ++i) {
    int before = std::exchange(row[0], static_cast<int>(i) + 1);
    for (std::size_t j = 0; j < b.size(); ++j) {
      // Here before is still the value up and to the left, which row[j] no longer holds.
      const int changed = before + (a[i] != b[j]);
      before = row[j + 1];
      row[j + 1] = std::min({changed, before + 1, row[j] + 1});
    }
  }
  return row.back();
}

}  // namespace

void SpellChecker::start(const wchar_t* file) {
  static SpellChecker checker;
  std::string bytes;
  NamedObjects& services = Host::current().system.namedObjects;
  // Without the file the name is taken away, and the checker's earlier words stay untouched.
  if (Host::current().machine.files.read(file, bytes) != FileStatus::Ok)
    return services.remove(kSpellCheckerName);
  const std::wstring words = decodeText(bytes).text;
  checker.ignored.removeAll();
  checker.currentMode = 0;
  checker.file_ = file;
  checker.words_.clear();
  checker.capitals_.clear();
  for (std::wstring_view rest = words; !rest.empty();) {
    const std::size_t end = std::min(rest.find(L'\n'), rest.size());
    if (const std::wstring_view word = text::trim(rest.substr(0, end)); !word.empty()) checker.learn(word);
    // The last line may lack its line end, so the step past it is cut to what is left.
    rest.remove_prefix(std::min(end + 1, rest.size()));
  }
  services.add(kSpellCheckerName, &checker);
}

std::int64_t SpellChecker::checkWords(const KxArray<KxString>& words, KxArray<KxString>& good,
                                      Misspelt& misspelt, int withSuggestions) {
  for (const KxString& word : words)
    if (knows(word))
      good.append(word);
    else
      misspelt[std::wstring(word.view())] = withSuggestions ? suggestionsFor(word) : KxArray<KxString>();
  return 1;
}

// The nearest ones first.
KxArray<KxString> SpellChecker::suggestionsFor(const KxString& word) const {
  constexpr int kFarthest = 2;
  const std::wstring wanted = text::lower(text::composed(word.view()));
  KxArray<KxString> found[kFarthest + 1];
  for (const std::wstring& known : words_) {
    // Lengths that differ by more than the limit can't come within it, which spares the costly
    // comparison.
    if (std::abs(static_cast<int>(known.size()) - static_cast<int>(wanted.size())) > kFarthest) continue;
    if (const int away = distance(wanted, text::lower(known)); away <= kFarthest) found[away].append(known);
  }
  return found[1].append(found[2]);
}

bool SpellChecker::addToDictionary(const KxString& word) {
  Files& files = Host::current().machine.files;
  // Held until the return, so that reading and replacing fall into one turn.
  const FileTurn turn(files.real(file_));
  std::string bytes;
  if (files.read(file_, bytes) != FileStatus::Ok) return false;
  std::wstring contents = decodeText(bytes).text;
  // Otherwise the new word would be glued to a last line without a line end.
  if (!contents.empty() && contents.back() != L'\n') contents += L'\n';
  contents += word.view();
  const auto changed = changedText(bytes, contents + L'\n');
  if (!changed)
    kxutComplain(L"%s is in another country's encoding. Save it as UTF-8, and add the word again.\n",
                 files.shown(file_));
  if (!changed || files.replace(file_, *changed) != FileStatus::Ok) return false;
  // Comes after the file was replaced, so a failed write leaves the word unknown in memory too.
  learn(word.view());
  return true;
}

void SpellChecker::learn(std::wstring_view word) {
  const std::wstring& known = *words_.insert(text::composed(word)).first;
  // Comparing without case goes letter by letter and misses capitals of another length, such as
  // "STRASSE" for "straße", so these are kept apart.
  if (const std::wstring title = text::capitals(known); title.size() != known.size()) capitals_.insert(title);
}

void SpellChecker::showOptions(bool settings) {
  Machine::current().calls.add(L"SpellChecker.showOptions", L"%s", settings ? L"settings" : L"dictionaries");
}
