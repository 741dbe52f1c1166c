#pragma once

#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "host/kxdb/fields/earlier_cells.h"
#include "host/kxdb/fields/field_evaluators.h"
#include "kxdb/cell_range.h"

class CountedCells;
class KxDbObject;

// Occasions on which fields are brought up to date, as FIELDEVAL names them.
constexpr int kAtOpening = 1, kRegenerating = 16, kOnDemand = 32;

// Which results of a drawing's fields may have changed. What a field reads is noted while it is worked out:
// objects, cells of tables, and values that have a name. Fields stand in texts and in tables, and what these
// show is read by others: a change spreads from object to object, and a field is old when something that it
// has read changed after that. Before an update works out the old ones, it spares the formulas of which no
// cell has changed.
//
// Results follow from the rest of the drawing, so that bringing them up to date is no change of it: no step
// of the history has it, and what steps bring back is looked at anew.
class FieldResults {
 public:
  // To be called before every change of an object, and after it for those that hold fields.
  void noteChange(const KxDbObject& object);
  // Since the last update.
  bool hasNews() const { return isStarted_ && !(changed_.empty() && due_.empty()); }
  // While texts take over what their fields say.
  bool areFollowed() const { return isKept_; }

  // Brings the fields up to date that may be worked out on the occasion, each after those that it reads.
  // Formulas always may, and dates never. With a whole look also those that read something of which nobody
  // tells.
  void update(KxDbDatabase& drawing, int occasion, bool isWholeLook);
  // Some fields with all that they hold, though nothing that they read may have changed.
  void renew(KxDbDatabase& drawing, const std::vector<KxDbObjectId>& fields);

  // What a field says now, after all that it reads.
  FieldResult workOut(const KxDbField& field, KxDbDatabase& drawing);
  // Whether the next update will work it out in any case.
  bool isDue(const KxDbField& field);

  // Whether a field may read some cells of a table: no only where it is known to read others.
  bool mayRead(const KxDbField& field, KxDbObjectId table,
               const std::function<bool(const KxCellRange&)>& areAmong) const;

  // --- for whoever works a field out

  // While a field is wanted that is read, the result doesn't matter. One that is circular follows from its
  // reader.
  enum class State { Ready, Wanted, Circular };
  State read(const KxDbField& field);
  void readCells(KxDbObjectId table, const KxCellRange& cells);
  // Of cells whose fields are ready, until something changes.
  CountedCells& countedCells(const KxDbTable& table);
  // With all that is looked up for it, when the object shows what its fields say.
  FieldResult readObject(KxDbObjectId id, const std::function<FieldResult()>& get);
  // A value, and how to find it again by its name.
  void readValue(const std::wstring& name, const KxValue& value, std::function<KxValue()> get);
  void readUntold() { now_.readsUntold = true; }

 private:
  friend class ResultsKept;
  class UnaffectedFormulas;

  struct CellsRead {
    KxDbObjectId table;
    KxCellRange cells;
  };
  struct Known {
    unsigned time = 0;
    bool readsUntold = false;
    std::vector<KxDbObjectId> sources = {};
    std::vector<CellsRead> cells = {};
  };
  struct Source {
    unsigned changed = 0;
    std::set<KxDbObjectId> readers = {};  // the objects in which their fields stand
  };
  // Of the field that is being worked out.
  struct Reading {
    KxDbObjectId reader;
    std::set<KxDbObjectId> reads = {};
    std::vector<CellsRead> cells = {};
    std::vector<KxDbObjectId> wanted = {};
    std::set<KxDbObjectId> circular = {};
    bool readsUntold = false;
  };
  struct NamedValue {
    KxDbObjectId id;  // of no object
    KxValue value;
    std::function<KxValue()> get;
  };

  void start(const KxDbDatabase& drawing);
  void lookAtValues(const KxDbDatabase& drawing);
  void lookAtUnits(const KxDbDatabase& drawing);
  void spread();
  bool isOld(const KxDbField& field) const;
  bool hasChanged(KxDbObjectId source, unsigned since) const;
  // By something else than cells.
  bool isOldBesideCells(const Known& known) const;
  bool mayFollow(const KxDbField& field) const;
  FieldResult attempt(const KxDbField& field, KxDbDatabase& drawing);
  void remember(const KxDbField& field);
  void bring(KxDbDatabase& drawing, std::vector<KxDbObjectId> wanted, std::set<KxDbObjectId> started = {});
  void take(KxDbField& field, const KxValue& value);
  void follow(KxDbObjectId text);
  bool updateFieldsOf(KxDbDatabase& drawing, KxDbObjectId id);

  bool isStarted_ = false;
  bool isKept_ = false;
  int occasion_ = 0;
  unsigned time_ = 1;
  unsigned units_ = 0, wholeLook_ = 0;  // when the units changed, and when all was looked at
  std::wstring unitsNow_;
  std::unordered_map<std::uint64_t, Known> known_;
  std::unordered_map<std::uint64_t, Source> sources_;
  std::map<std::wstring, NamedValue> values_;
  std::set<KxDbObjectId> changed_;  // whose readers don't know it yet
  std::set<KxDbObjectId> due_;      // whose fields may be old
  std::set<KxDbObjectId> waiting_;  // for another occasion
  std::set<KxDbObjectId> untold_;   // with fields that read something of which nobody tells
  std::set<KxDbObjectId> texts_;    // that may not show yet what their fields say

  unsigned updated_ = 0;                               // when all fields were brought up to date last
  std::set<KxDbObjectId> rewritten_;                   // fields that have changed themselves since
  std::map<KxDbObjectId, EarlierCells> earlierCells_;  // that formulas have read, as of then
  std::map<KxDbObjectId, std::shared_ptr<CountedCells>> countedCells_;

  Reading now_;
};

// Of an object's text, or of its cells; those within others come first.
std::vector<const KxDbField*> fieldsOf(const KxDbObject& object);

// Changes while it lives are those of results.
class ResultsKept {
 public:
  explicit ResultsKept(KxDbDatabase* drawing);
  ~ResultsKept();
  ResultsKept(const ResultsKept&) = delete;
  ResultsKept& operator=(const ResultsKept&) = delete;

 private:
  FieldResults* results_;
  const bool before_;
};

// At the end of a command, or of a cell's edit.
void bringFieldsUpToDate(KxDbDatabase& drawing) noexcept;
