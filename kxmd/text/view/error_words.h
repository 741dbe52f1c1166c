#pragma once

#include <deque>
#include <set>
#include <string>
#include <unordered_map>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "text/view/spelled_words.h"
#include "text/view/transient_object.h"

class CMenu;
class CVrSpellChecker;
class TextEditorLine;

// Underlines the words that the host's spell checker refuses. It is asked for one word at a time, when the
// user does nothing, and for the rest when the text is drawn.
class InplaceErrorWords final : public TransientObject {
 public:
  explicit InplaceErrorWords(InplaceSession& session);
  ~InplaceErrorWords() override;
  Layer layerKind() const override { return kLineLayer; }

  // Begins anew with the whole text.
  void checkAll();
  // Takes the words at the caret before all others.
  void checkAroundCaret();

  // For the word at a point of the text, at the top of the editor's own menu.
  void addSuggestionItems(CMenu& menu, const KxGePoint3d& at);
  // For the word at the caret, with what else there is about spelling.
  void buildSpellingMenu(CMenu& menu);

  // --- with the word that the last menu was for
  // Null when there is no such suggestion, or when the text has other characters there by now.
  const KxString* suggestion(int index) const;
  const SpelledWord& currentWord() const { return current_; }
  void addToDictionary();
  // Everywhere in the text, until the edit ends.
  void ignoreAll();

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  enum class Verdict { Waiting, Good, Wrong };

  static void onIdle();
  static WordRules rules();
  bool isWrong(const std::wstring& word) const;
  void checkNext();
  void check(const std::wstring& word, bool withSuggestions);
  void accept(const std::wstring& word);

  void loadSuggestions(SpelledWord word);
  void addSuggestions(CMenu& menu, int first, int end) const;
  void addWordItems(CMenu& menu) const;

  void drawWordUnderline(KxGiViewportDraw& view, const SpelledWord& word);
  double levelOf(const TextEditorLocation& word);

  std::unordered_map<std::wstring, Verdict> verdicts_;
  std::deque<std::wstring> waiting_;  // may have words that were checked meanwhile
  std::set<std::wstring> ignored_;
  bool canAddWords_ = false;
  bool isDrawingOld_ = false;  // a wrong word isn't underlined yet

  SpelledWord current_;
  KxArray<KxString> suggestions_;

  const TextEditorLine* levelLine_ = nullptr;  // the last one that was drawn, with its underlines' height
  double level_ = 0;
};
