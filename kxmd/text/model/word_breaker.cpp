/*
 * Finds where lines may break in a text and offers this to the host as a service. Uniscribe first
 * divides the text into items of one script each. In scripts that need word breaking its own soft
 * breaks count, in others the break classes that SignRule compares. getBreaks then turns the
 * positions into the lengths of the pieces between them.
 */
#include "text/model/word_breaker.h"

#include <unicode/uchar.h>

#include <vector>

#include "kxbase/registry.h"
#include "kxbase/rx_object_impl.h"
#include "text/model/break_classes.h"
#include "win/script_analysis.h"

namespace {

constexpr int kWordBreakerService = 110;

// Whether a line may break before characters, asked for one after the other.
class SignRule {
 public:
  explicit SignRule(std::wstring_view text) : text_(text) {}

  // Needs a position of at least 1, and positions in rising order, since known_ never goes back.
  bool allows(int position) {
    for (; known_ < position; ++known_) rememberLetter(at(known_));
    const BreakClass after = breakClassOf(at(position));
    // If the signs directly before forbid the break, the last letter or digit is tried in their
    // place, provided that its class breaks across signs.
    return isBreakAllowed(breakClassOf(at(position - 1)), after) ||
           (breaksAcrossSigns(letter_) && isBreakAllowed(letter_, after));
  }

 private:
  wchar_t at(int i) const { return text_[static_cast<std::size_t>(i)]; }

  void rememberLetter(wchar_t character) {
    if (character > 0xFFFF || !u_isalnum(character)) return;
    const BreakClass found = breakClassOf(character);
    if (found != BreakClass::CJ) letter_ = found;
  }

  std::wstring_view text_;
  BreakClass letter_ = breakClassOf(0);  // of the last letter before the position
  int known_ = 0;
};

// Answers false when the text can't be analysed. The positions include the ends of the text.
bool uniscribeBreakText(std::wstring_view text, KxArray<int>& positions) {
  const int length = static_cast<int>(text.size());
  if (length < 1) return false;
  std::vector<SCRIPT_ITEM> items(text.size() + 1);
  std::vector<SCRIPT_LOGATTR> attributes(text.size() + 1);
  const SCRIPT_PROPERTIES* properties = nullptr;
  int propertyCount = 0, itemCount = 0;
  if (ScriptGetProperties(&properties, &propertyCount) != 0 ||
      ScriptItemize(text.data(), length, length + 1, items.data(), &itemCount) != 0)
    return false;

  positions.append(0);
  SignRule signs(text);
  for (int item = 0; item < itemCount; ++item) {
    const auto& [begin, analysis] = items[static_cast<std::size_t>(item)];
    // Uniscribe adds a closing item behind the last one, so the next item exists even for the
    // last.
    const int end = items[static_cast<std::size_t>(item) + 1].iCharPos;
    // An item that fails gets no breaks, and the others keep theirs.
    if (ScriptBreak(text.data() + begin, end - begin, &analysis, attributes.data()) != 0) continue;
    const bool breaksByWords = properties[analysis.eScript].fNeedsWordBreaking;
    for (int i = std::max(begin, 1); i < end; ++i) {
      const SCRIPT_LOGATTR& attribute = attributes[static_cast<std::size_t>(i - begin)];
      // A character stop is required in either case, so that no break falls inside a cluster.
      if (attribute.fCharStop && (breaksByWords ? attribute.fSoftBreak : signs.allows(i)))
        positions.append(i);
    }
  }
  positions.append(length);
  return true;
}

}  // namespace

bool KxMTextWordBreakerUniscript::canBreakBetween(wchar_t before, wchar_t after) {
  return isBreakAllowed(breakClassOf(before), breakClassOf(after));
}

KxArray<int> KxMTextWordBreakerUniscript::getBreaks(const KxString& text) {
  KxArray<int> positions;
  uniscribeBreakText(text.view(), positions);
  KxArray<int> lengths;
  // Positions 0, 3 and 5 give the lengths 3 and 2. A text that can't be analysed has no positions
  // and gives an empty list.
  for (int i = 1; i < positions.length(); ++i) lengths.append(positions[i] - positions[i - 1]);
  return lengths;
}

void installWordBreaker() {
  kxrxSetService(kWordBreakerService, new KxRxObjectImpl<KxMTextWordBreakerUniscript>);
}

void withdrawWordBreaker() {
  KxRxObject* breaker = kxrxGetService(kWordBreakerService);
  // Taken out of the registry before it is deleted, so that the service never names a dead object.
  kxrxSetService(kWordBreakerService, nullptr);
  delete breaker;
}
