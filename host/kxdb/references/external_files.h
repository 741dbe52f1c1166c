#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "kxdb/database.h"
#include "strings/characters.h"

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

// By their names, also those that are wanted inside others.
using ExternalFiles = std::map<std::wstring, std::unique_ptr<ExternalFile>, text::LessNoCase>;

// Where the file is that the block shows, or was; empty for a block with contents of its own.
std::wstring fileShownBy(const KxDbBlockTableRecord& block);
// That file; null when there is none.
ExternalFile* externalFileOf(const KxDbBlockTableRecord& block);
// Whether a drawing was read from that file, which may be gone now, to be shown there.
bool isHeld(const KxDbDatabase& shownIn, std::wstring_view file);
// Whether that file is the drawing's own, or that of the one which shows it.
bool isItself(const KxDbDatabase& drawing, std::wstring_view file);
// Tells the user of all that a drawing misses, and of others that are shown in place of it.
void tellOfMissingFiles(const KxDbDatabase& drawing);
// The same for some of its blocks.
void tellOfMissingFiles(const std::vector<KxDbObjectId>& blocks);
// The drawing in whose place that file is shown, directly or inside another one; empty for any other file.
KxString awaitedInPlaceOf(const KxDbDatabase& drawing, std::wstring_view file);
// The drawing that the block should show, where another one stands in for it.
KxString awaitedDrawing(const KxDbBlockTableRecord& block);
// The drawing's blocks that stand for others, also those that nothing shows.
std::vector<KxDbObjectId> attachedBlocks(const KxDbDatabase& drawing);
// Those that something shows.
std::vector<KxDbObjectId> externalBlocks(const KxDbDatabase& drawing);
// Lets go of the others, whose references can't come back any more.
void dropUnshownDrawings(KxDbDatabase& drawing);
// Whether a drawing shows that file, itself or inside another one.
bool showsFile(const KxDbDatabase& drawing, std::wstring_view path);
