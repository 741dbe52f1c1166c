#pragma once

#include <vector>

class TextEditor;
class TextStreamReader;
class TextStreamWriter;

// The lists that the paragraphs of a text were in when some of them were copied. No other text has lists with
// the same numbers.
class ListOrigins {
 public:
  ListOrigins() = default;
  ListOrigins(const TextEditor& editor, int first, int end);

  // That of a copied paragraph, counted from the first.
  int listOf(int copied) const;
  // False when it isn't known.
  bool beganBefore(int list, int other) const;
  // Whether whole ones were cut from there, and nothing has changed since.
  bool haveLeft(const TextEditor& editor, int paragraph) const;

  void writeToStream(TextStreamWriter& stream) const;
  void readFromStream(TextStreamReader& stream);

 private:
  std::vector<int> lists_;
  int first_ = 0;
  int end_ = 0;
  bool areWhole_ = false;
};
