#pragma once

#include <optional>
#include <string>
#include <vector>

#include "kxbase/string.h"
#include "text/model/location.h"

class InplaceSession;

// Finding text in an edit, with the options of text/model/search_pattern.h. A search goes round the whole
// text once, from the selection that it began with.
class InplaceFindReplace {
 public:
  explicit InplaceFindReplace(InplaceSession& session) : session_(session) {}

  // Ends the search, since the selection is another one.
  void reset();
  bool isSearching() const { return marks_.has_value(); }

  // Selects the next hit. At the end of its round the search is over.
  void findNext(unsigned options, const KxString& find);
  // The selected hit, then finds the next one. Tells the user when the round is over.
  void replaceCurrent(unsigned options, const KxString& find, const KxString& replacement);
  // Tells the user how many there were.
  void replaceAll(unsigned options, const KxString& find, const KxString& replacement);
  void tellOfEnd();

 private:
  // Where the search began: the ends of the selection of then.
  struct Marks {
    TextEditorLocation start;
    TextEditorLocation end;
  };
  class MarksGuard;
  struct Replacing {
    unsigned options;
    KxString find;
    std::wstring replacement;
  };

  // False when no hit is selected.
  bool replaceSelection(unsigned options, const KxString& find, const KxString& replacement);
  int replaceOneByOne(unsigned options, const KxString& find, const KxString& replacement);
  // The text is laid out only once, but undoing takes back one hit at a time.
  void replaceTogether(const Replacing& replacing, const std::vector<TextEditorRange>& hits);
  // The next one is selected then. Behind the last one comes the caret.
  void replaceFirst(std::size_t count, const std::vector<TextEditorRange>& hits,
                    std::wstring_view replacement);
  void select(const TextEditorLocation& start, const TextEditorLocation& end);
  void tell(const KxString& message);

  InplaceSession& session_;
  std::optional<Marks> marks_;
  bool isLastHitSelected_ = false;  // of a search that is over
};
