/*
 * Keeps a verdict by the text of a word, so that a word standing in many places is checked once,
 * and draws a red line under those that are wrong. checkAll and checkAroundCaret put words into a
 * queue, and onIdle takes them from its front, at most one check at a time. Drawing doesn't wait
 * for the queue: it checks on the spot what has no verdict yet. The menu's actions work on the
 * word that loadSuggestions stored last, and what they accept is marked good and drawn anew.
 */
#include "text/view/error_words.h"

#include "kxcore/idle.h"
#include "kxcore/spell_checker.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/view/shapes.h"

namespace {
constexpr KxCmEntityColor kRed = rgbColor(0xFF0000);
}  // namespace

InplaceErrorWords::InplaceErrorWords(InplaceSession& edit) : TransientObject(edit) {
  // The callback is static and knows no object, so onIdle looks for the words of the running
  // session itself. The destructor takes it off again.
  kxedRegisterOnIdleWinMsg(onIdle);
}
InplaceErrorWords::~InplaceErrorWords() { kxedRemoveOnIdleWinMsg(onIdle); }

// All readers of words here use these same rules. With different ones a word could end elsewhere
// in the menu than in the drawing, and its verdict wouldn't be found. Without a checker the flag
// is false.
WordRules InplaceErrorWords::rules() {
  CVrSpellChecker* checker = spellChecker();
  return {checker && checker->mode() == CVrSpellChecker::kTakesAnyCharacter};
}

// Looks without operator[], so that asking doesn't add a word. One that is unknown or still
// waiting doesn't count as wrong.
bool InplaceErrorWords::isWrong(const std::wstring& word) const {
  const auto found = verdicts_.find(word);
  return found != verdicts_.end() && found->second == Verdict::Wrong;
}

void InplaceErrorWords::checkAll() {
  CVrSpellChecker* checker = spellChecker();
  if (!checker) return;
  checker->beginFullCheck();
  verdicts_.clear();
  waiting_.clear();
  // The ignored words, the user's and then the checker's, must have their verdicts before the text
  // is read. try_emplace below then fails for them and they stay out of the queue. It fails for
  // repetitions too: a word that occurs three times waits once.
  for (const std::wstring& word : ignored_) verdicts_[word] = Verdict::Good;
  KxArray<KxString> ignored;
  checker->ignoredWords(ignored);
  for (const KxString& word : ignored) verdicts_[std::wstring(word.view())] = Verdict::Good;
  for (const SpelledWord& word : spelledWords(*session.model, rules()))
    if (word.isChecked() && verdicts_.try_emplace(word.text, Verdict::Waiting).second)
      waiting_.push_back(word.text);
}

void InplaceErrorWords::checkAroundCaret() {
  if (!spellChecker()) return;
  const TextEditorLocation caret = std::min(session.model->anchor(), session.model->active());
  if (!caret.isInsideText()) return;
  // The place before the caret counts too, as the caret may stand just behind a word. It comes
  // second and goes to the front, so it is checked first.
  for (const TextEditorLocation& at : {caret, caret.previous(LineEnds::Skip)}) {
    const SpelledWord word = spelledWordAt(at, rules());
    if (!word.isChecked()) continue;
    const auto [verdict, isNew] = verdicts_.try_emplace(word.text, Verdict::Waiting);
    // When both places lie in one word, the second finds it at the front already. A word may still
    // stand a second time further back; checkNext drops that one once there is a verdict.
    if (verdict->second == Verdict::Waiting && (waiting_.empty() || waiting_.front() != word.text))
      waiting_.push_front(word.text);
  }
}

void InplaceErrorWords::onIdle() {
  InplaceErrorWords* words = errorWordsOf(KxEdInplaceTextEditor::instance().session());
  if (!words) return;
  words->checkNext();
  // Redraws once, when the queue has run empty, and not for each word. The flag is cleared only
  // then, since && leaves the exchange out while words are waiting.
  if (words->waiting_.empty() && std::exchange(words->isDrawingOld_, false)) words->session.redraw(false);
}

void InplaceErrorWords::checkNext() {
  while (!waiting_.empty()) {
    const std::wstring word = std::move(waiting_.front());
    waiting_.pop_front();
    // Drawing or a menu may have checked the word meanwhile. Such entries are passed over in the
    // same call, so that an idle turn isn't spent on them.
    if (verdicts_[word] != Verdict::Waiting) continue;
    return check(word, false);
  }
}

void InplaceErrorWords::check(const std::wstring& word, bool withSuggestions) {
  CVrSpellChecker* checker = spellChecker();
  if (!checker) return;
  KxArray<KxString> good;
  CVrSpellChecker::Misspelt misspelt;
  canAddWords_ = checker->checkWords({word}, good, misspelt, withSuggestions) != 0;
  const auto found = misspelt.find(word);
  Verdict& verdict = verdicts_[word];
  const Verdict before = std::exchange(verdict, found == misspelt.end() ? Verdict::Good : Verdict::Wrong);
  // Only a change to or from Wrong alters the picture: from Waiting to Good nothing needs drawing,
  // from Waiting to Wrong a line is missing. An earlier change that isn't drawn yet stays noted.
  isDrawingOld_ = isDrawingOld_ || (verdict == Verdict::Wrong) != (before == Verdict::Wrong);
  if (withSuggestions && verdict == Verdict::Wrong) suggestions_ = found->second;
}

// The old suggestions go first, so that a word that isn't wrong has none. The second check is
// needed because the earlier ones didn't ask for suggestions.
void InplaceErrorWords::loadSuggestions(SpelledWord word) {
  current_ = std::move(word);
  suggestions_.removeAll();
  if (isWrong(current_.text)) check(current_.text, true);
}

const KxString* InplaceErrorWords::suggestion(int index) const {
  if (index >= suggestions_.length()) return nullptr;
  // Reads the word at the old start again and compares its text and both ends, since the text may
  // have been edited after the menu was filled.
  const SpelledWord now = spelledWordAt(current_.start, rules());
  const bool isThere = now.text == current_.text && now.start == current_.start && now.end == current_.end;
  return isThere ? &suggestions_[index] : nullptr;
}

void InplaceErrorWords::accept(const std::wstring& word) {
  verdicts_[word] = Verdict::Good;
  session.redraw(false);
}

void InplaceErrorWords::addToDictionary() {
  CVrSpellChecker* checker = spellChecker();
  if (isWrong(current_.text) && checker && checker->addToDictionary(current_.text)) accept(current_.text);
}

void InplaceErrorWords::ignoreAll() {
  if (!isWrong(current_.text)) return;
  // checkAll clears the verdicts and sets them again from this set; without it the word would be
  // underlined after the next full check.
  ignored_.insert(current_.text);
  accept(current_.text);
}

// No word is passed over, however it came into the text.
void InplaceErrorWords::draw(KxGiViewportDraw& view) {
  if (session.editor.options.spellingDisabled || (!spellChecker() && verdicts_.empty())) return;
  view.subEntityTraits().setTrueColor(kRed);
  levelLine_ = nullptr;
  for (const SpelledWord& word : spelledWords(*session.model, rules())) {
    if (!word.isChecked()) continue;
    // This refers to the entry in the map that check writes to, so the next line sees the new
    // verdict. Without a checker it stays Waiting and nothing is drawn.
    const Verdict& verdict = verdicts_.try_emplace(word.text, Verdict::Waiting).first->second;
    if (verdict == Verdict::Waiting) check(word.text, false);
    if (verdict == Verdict::Wrong) drawWordUnderline(view, word);
  }
  // Checks made in this pass may have set the flag, but their underlines are drawn by now.
  isDrawingOld_ = false;
}

// One that is broken over two lines has a part on each.
void InplaceErrorWords::drawWordUnderline(KxGiViewportDraw& view, const SpelledWord& word) {
  const double z = session.model->columns().column(0)->frame.origin.z;
  TextEditorLocation start = word.start;
  for (TextEditorLocation at = word.start; at < word.end;) {
    const TextEditorLocation next = at.next(LineEnds::Skip);
    // A part ends with the last character of the word or of the line. A word of ten characters
    // with six on the first line gives a line under 1 to 6 and one under 7 to 10, each at its own
    // level.
    if (next >= word.end || next.line != at.line) {
      const TextEditorFragment &first = *start.getFragment(), &last = *at.getFragment();
      const double y = levelOf(start);
      drawLine(view.geometry(), {first.x(), y, z}, {last.x() + last.advance(), y, z});
      start = next;
    }
    at = next;
  }
}

// Below the letters of the word's line, the same for all its words.
double InplaceErrorWords::levelOf(const TextEditorLocation& word) {
  const TextEditorLine& line = *word.getLine();
  // Words come in the order of the text, so keeping one line is enough. draw forgets it at the
  // start, as lines may have moved since the last drawing.
  if (std::exchange(levelLine_, &line) == &line) return level_;
  double tallest = 0;
  for (const auto& fragment : line.fragments) tallest = std::max(tallest, fragment->height());
  // With a top of 10, a tallest fragment of 3 and a text height of 3, the reach is 5, the depth (5
  // + 3) / 2 = 4, and the underline lies at 6 if the line doesn't begin with a stack.
  double reach = tallest * 5 / 3, top = line.top();
  if (session.kind != InplaceSession::SingleLine) {
    reach = std::max(line.textHeight(), reach);
  } else if (word.paragraph == 0 && word.line == 0) {
    top = std::max(top, std::max(tallest, line.peakRise()) + line.peakBase());
    reach = std::max(top - line.textTop() + reach, reach);
  }
  const double depth = (reach + line.textHeight()) / 2;
  level_ = (line.fragmentAt(0)->stack() ? line.textTop() : top) - depth;
  return level_;
}
