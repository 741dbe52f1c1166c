#pragma once

#include "text/model/lists/numbering_attributes.h"

enum ListNumberingType : unsigned {
  kNotNumbered = 0,
  kBullet = 1,
  kDecimal = 2,
  kLowerLetters = 3,
  kUpperLetters = 4,
  kWideDecimal = 5,  // the same three in full-width characters
  kWideLowerLetters = 6,
  kWideUpperLetters = 7
};

constexpr wchar_t kMiddleDot = 0xB7;

// How one level of a list label is written.
struct ListLevelFormat {
  // Leaves the attributes, but a bullet's font.
  void reset();
  // The font of a bullet doesn't stay with a label that becomes a number.
  void setNumberingType(unsigned type);
  // Takes over what is written, not how it looks.
  void takeCharacters(const ListLevelFormat& other);
  bool hasSameCharacters(const ListLevelFormat& other) const;
  // The first half of what is around a number, as in "(1)", which isn't the mark of a line.
  bool isOpeningBracket() const;
  // Label characters for text that looks like this.
  TextEditorCharAttributes labelAttributes(const TextEditorCharAttributes& text) const;

  unsigned numberingType = kNotNumbered;
  wchar_t bullet = kMiddleDot;
  wchar_t separator = L'.';  // after a number
  TextEditorNumberingAttributes attributes;
};

constexpr int kMostListLevels = 10;

// The levels of a label. Copies share them until one is changed: most paragraphs have none, and an edit keeps
// the states of all for each of its steps.
class ListLevels {
 public:
  using Formats = std::array<ListLevelFormat, kMostListLevels>;

  const ListLevelFormat& operator[](int level) const;
  ListLevelFormat& operator[](int level) { return own()[static_cast<std::size_t>(level)]; }
  auto begin() { return own().begin(); }
  auto end() { return own().end(); }
  // Leaves the attributes of the labels, but a bullet's font.
  void reset();

 private:
  Formats& own();

  std::shared_ptr<Formats> formats_;  // none when all are as they begin
};

// A paragraph's place in a list: its label has a number and a format for each level, such as "2.1.".
struct ListNumberingState {
  static constexpr int kMaxDepth = kMostListLevels;
  static constexpr int kNoList = -1;

  // Leaves the attributes of the labels, but a bullet's font, and where the paragraph comes from.
  void reset();
  KxString labelText(int level) const;
  KxString labelText() const;  // of all levels
  bool isInList() const { return depth > 0; }
  // Labels keep what differs from the text's attributes.
  void refreshFollowFlags(const TextEditorCharAttributes& text);

  void writeToStream(TextStreamWriter& stream, double defaultHeight, bool withListState) const;
  void readFromStream(TextStreamReader& stream, double defaultHeight);

  // New levels are written like the deepest one and start at 1.
  void setDepth(int newDepth);
  // The levels below the outermost one move up.
  void removeOutermostLevel();
  // Only while the paragraph is in a list.
  ListLevelFormat& deepestLevel() { return levels[depth - 1]; }
  unsigned& deepestCounter() { return counters[depth - 1]; }
  // None for a paragraph without a list.
  unsigned type() const { return isInList() ? levels[depth - 1].numberingType : kNotNumbered; }
  // On all of its levels.
  bool isFirst() const;
  void restart();  // with the first of each level

  // Counters aside.
  bool hasSameFormat(const ListNumberingState& other) const;
  // Whether the two can be in one list: levels that both have are of the same type.
  bool fitsInListOf(const ListNumberingState& other) const;
  // The same, and these levels are written with the same characters.
  bool isWrittenLike(const ListNumberingState& other) const;

  // Takes the number, and the characters, of the item that comes after that one in its list.
  void follow(const ListNumberingState& before);
  // Whether it says already what it would say there.
  bool follows(const ListNumberingState& before) const;
  // Whether it is one level below that item, with any number there.
  bool isBelow(const ListNumberingState& item) const;

  int depth = 0;
  std::array<unsigned, kMaxDepth> counters{};
  ListLevels levels;
  int labelLength = 0;        // in fragments, with the tab at its end
  int list = kNoList;         // of those in its text; all items of one have the same
  bool isDividedOff = false;  // the paragraph, from another one in this edit
};

// The characters that numbers of a type are written with.
struct ListDigits {
  unsigned base;  // 0 for types without numbers
  wchar_t first;
};
ListDigits listDigitsOf(unsigned type);
KxString formatListNumber(unsigned value, unsigned type);
