#pragma once

#include <map>
#include <vector>

#include "host/kxdb/entities/earlier_rows.h"

// Knows that all rows of a table had room for their texts, so that only those are measured again that have
// changed since.
class FittingRows {
  using FieldTexts = std::map<int, std::map<int, std::vector<KxString>>>;  // by rows and columns

 public:
  // What is known of all rows.
  struct Known {
    std::vector<bool> unsure;  // none when all of them had room
    FieldTexts fieldTexts;
    unsigned fieldLooks = 0;  // the drawing's at that time; 0 when the texts have to be compared
  };

  // For each row whether it may lack room by now.
  std::vector<bool> findUnsure(const KxDbTable& table);
  // When all of these have grown.
  void keep(const KxDbTable& table);

  // What will be known once so many columns are put in at a place, or taken out there, which a negative count
  // says: only merged cells get other room by that. To be kept then.
  Known knownAfter(const KxDbTable& table, int column, int count) const;
  void keep(const KxDbTable& table, Known known);

 private:
  struct Look {
    EarlierRows rows;
    Known known;
    unsigned drawing = 0;  // the number of its looks
  };

  // Only of some rows, when these are given.
  static FieldTexts fieldTexts(const KxDbTable& table, const std::vector<bool>* rows = nullptr);
  static std::vector<int> sureRows(const KxDbTable& table, const Look& look);
  static std::vector<bool> unsureRows(const std::vector<int>& earlier, const FieldTexts& known,
                                      const FieldTexts& now);
  // The one of a time when the table had its present columns.
  static auto& lookLike(auto& rows, const KxDbTable& table) {
    return rows.last_.rows.isLaidOutLike(table) ? rows.last_ : rows.before_;
  }

  Look last_;
  Look before_;  // with other columns, which undo may bring back
  Known now_;    // since unsure rows were looked for
};
