#pragma once

#include "kxbase/string.h"

class KxDbDatabase;
class KxDbDataLink;

// What a data link is connected with, its file named whole where that tells the way from the drawing.
KxString wholeConnection(const KxDbDataLink& link);
// The same as soon as there is such a file: it stays the one that is meant wherever the link goes.
KxString presentConnection(const KxDbDataLink& link);

// What the link names, and the file that was read in its place.
KxString sourceText(const KxDbDataLink& link);

// To be called when a drawing was read. Drawings are moved and copied together with the files that they use:
// a file that stands to the drawing as when that was saved is meant in place of the earlier one.
void followMovedFolder(KxDbDatabase& drawing);
// The folder of a file.
KxString folderOf(const KxString& file);

// Has a drawing say that it stands in this file's folder, for as long as it is written there.
class WrittenFolder {
 public:
  WrittenFolder(const KxDbDatabase& drawing, const KxString& file);
  ~WrittenFolder() { set(before_); }
  WrittenFolder(const WrittenFolder&) = delete;
  WrittenFolder& operator=(const WrittenFolder&) = delete;

 private:
  void set(const KxString& folder) const;

  const KxDbDatabase& drawing_;
  KxString before_;
};
