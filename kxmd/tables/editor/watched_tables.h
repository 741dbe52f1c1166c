#pragma once

#include <map>
#include <memory>
#include <vector>

#include "kxbase/array.h"
#include "kxdb/reactor.h"

// Posted to the drawing view when tables are to be brought up to date.
constexpr unsigned kRegenerateTablesMessage = 2024;

// Keeps the fields of some tables up to date while the tables change outside of their editor.
class WatchedTables {
 public:
  WatchedTables();
  ~WatchedTables();
  WatchedTables(const WatchedTables&) = delete;
  WatchedTables& operator=(const WatchedTables&) = delete;

  void watch(KxDbObjectId table);
  // Also while the table tells that it was erased.
  void release(const KxDbObject& table);
  void releaseAll();
  void deleteReleased();

  void regenerateQueued();

 private:
  class Reactor;

  std::map<KxDbObjectId, std::unique_ptr<Reactor>> reactors_;
  std::vector<std::unique_ptr<Reactor>> released_;  // a table may still be telling them something
  KxArray<KxDbObjectId> queue_;
  bool isUpdating_ = false;  // what changes now is the doing of this object
};
