#pragma once

#include <map>
#include <vector>

#include "host/kxdb/entities/earlier_rows.h"

// Knows that all rows of a table had room for their texts, so that only those are measured again that have
// changed since.
class FittingRows {
 public:
  // For each row whether it may lack room by now.
  std::vector<bool> findUnsure(const KxDbTable& table);
  // When all of these have grown.
  void keep(const KxDbTable& table);

 private:
  using FieldTexts = std::map<int, std::vector<KxString>>;  // by rows

  static FieldTexts fieldTexts(const KxDbTable& table);

  EarlierRows rows_;
  FieldTexts fieldTexts_, textsNow_;  // as they were kept, and when unsure rows were looked for last
  unsigned looks_ = 0;  // the drawing's
};
