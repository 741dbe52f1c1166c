#pragma once

#include <memory>
#include <string>
#include <vector>

#include "kxdb/mtext.h"

// The contents of an edited text at one moment, with their fields. Moments in a row share all that stays, so
// that each takes the room of what has changed.
struct KeptContents {
  struct Piece {
    std::wstring text;                  // with a mark for each field
    std::unique_ptr<KxDbMText> fields;  // holds them; null when there are none
  };
  struct Part {
    std::shared_ptr<const Piece> piece;
    std::size_t begin, end;
    int firstField;

    std::size_t length() const { return end - begin; }
  };

  std::vector<Part> parts;
};

// Keeps moments of one text after the other.
class ContentsKeeper {
 public:
  KeptContents keep(const KxDbMText& text);
  void restore(const KeptContents& contents, KxDbMText& text);
  // To be called before a field of the text changes: from then on it is another one.
  void forget(KxDbObjectId field);

 private:
  // A text with marks, and the fields that these stand for.
  struct Marked {
    explicit Marked(const KxDbMText& text);
    Marked() = default;

    std::wstring text;
    std::vector<KxDbObjectId> fields;
  };

  Marked last_;
  KeptContents kept_;  // the same
};
