#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "kxdb/database.h"

class KxDbBlockTableRecord;

// The file of a drawing that others show, with what it held when it was read last.
class ExternalFile {
 public:
  ExternalFile(std::wstring path, KxDbDatabase& shownIn);

  const std::wstring& path() const { return path_; }
  // None when it couldn't be read.
  KxDbDatabase* drawing() const { return drawing_.get(); }
  bool hasChanged() const;
  bool isThere() const;
  // What was there stays when that fails.
  Kstx::ErrorStatus read();
  // The drawing was written to it.
  void noteWritten() { known_ = contents(); }

 private:
  // A sum over what the file holds now; 0 when it can't be read.
  std::size_t contents() const;

  std::wstring path_;
  KxDbDatabase& shownIn_;
  std::size_t known_;
  std::unique_ptr<KxDbDatabase> drawing_;
};

// How many times other drawings were read to be shown.
int externalReadings();

// By the names that only the disk knows, also those that are wanted inside others.
using ExternalFiles = std::map<std::string, std::unique_ptr<ExternalFile>>;

// Whether two names lead to one file, as the disk has it.
bool isSameFile(std::wstring_view a, std::wstring_view b);
// Where the file is that the block shows, or was; empty for a block with contents of its own.
std::wstring fileShownBy(const KxDbBlockTableRecord& block);

// What a block shows of another drawing.
struct ShownDrawing {
  enum State {
    Missing,    // nothing is known of it
    Read,       // also when its file is gone since
    StandsIn,   // another one is there to be looked at until it comes; nothing else may depend on that
    LeadsBack,  // to a drawing that shows it, and never itself
  };
  State state = Missing;
  std::wstring path;             // of the file that is looked at
  KxString awaited;              // the one in whose place
  ExternalFile* file = nullptr;  // none where there was none

  KxDbDatabase* drawing() const { return file ? file->drawing() : nullptr; }
};
ShownDrawing drawingShownBy(const KxDbBlockTableRecord& block);
// Those that were read, by where they should be: what is shown stays the same until it is reloaded.
using ReadDrawings = std::map<std::wstring, ShownDrawing>;
// Looks again for those whose places have a file.
void seekShownDrawings(KxDbDatabase& drawing);
// Whether one of the references on a path shows what only stands in for another drawing.
bool leadsThroughStandIn(const KxArray<KxDbObjectId>& path);
// Whether that file is the drawing's own, or that of the one which shows it.
bool isItself(const KxDbDatabase& drawing, std::wstring_view file);
