#pragma once

#include <vector>

struct TextEditorTabStop {
  double position = 0;
  unsigned type = 0;  // 0 left, 1 centre, 2 right, 3 to 5 at the decimal point, comma or blank

  friend bool operator==(const TextEditorTabStop& a, const TextEditorTabStop& b);
};

// Tab stops by position, at most one at each.
class TextEditorTabStops {
 public:
  int count() const { return static_cast<int>(stops_.size()); }
  const TextEditorTabStop& operator[](int index) const { return stops_[index]; }
  auto begin() const { return stops_.begin(); }
  auto end() const { return stops_.end(); }

  bool add(double position, unsigned type);
  // Moves a stop or changes its type. False when nothing changed or another stop has the position.
  bool set(int index, double position, unsigned type);
  void clear() { stops_.clear(); }

  friend bool operator==(const TextEditorTabStops&, const TextEditorTabStops&) = default;

 private:
  int find(double position) const;
  void insert(const TextEditorTabStop& stop);

  std::vector<TextEditorTabStop> stops_;
};

struct TextEditorLineSpacing {
  int style = 0;  // 0 the text's, 1 exactly, 2 at least, 3 multiple
  double factor = 1;

  friend bool operator==(const TextEditorLineSpacing& a, const TextEditorLineSpacing& b);
};

struct TextEditorParagraphFormat {
  int alignment = 0;  // 0 default, 1 left, 2 centre, 3 right, 4 justified, 5 distributed
  double firstIndent = 0;
  double leftIndent = 0;
  double rightIndent = 0;
  TextEditorLineSpacing lineSpacing;
  double spaceBefore = 0;
  double spaceAfter = 0;
  TextEditorTabStops tabStops;
};
