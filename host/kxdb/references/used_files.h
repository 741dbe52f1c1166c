#pragma once

#include <string_view>

#include "host/kxdb/references/found_files.h"

class KxDbDatabase;
class KxDbDataLink;

// How much of a connection is the file's name. Each part of the file has an exclamation mark before it, and
// names may have some too: only one behind the name's ending ends it.
std::size_t lengthOfFile(std::wstring_view connection);

// What a data link is connected with, its file named whole where that tells the way from the drawing.
KxString wholeConnection(const KxDbDataLink& link);
// The same as soon as there is such a file: it stays the one that is meant wherever the link goes.
KxString presentConnection(const KxDbDataLink& link);

// The file that an object awaits while it uses this one; empty when this one is meant.
KxString awaitedFor(const KxString& file, const KxDbStandIn& standIn);
// The file that the link is to read, and the one that it stands in for.
KxDbStandIn fileOf(const KxDbDataLink& link);

// What the link names, and the file that was read in its place.
KxString sourceText(const KxDbDataLink& link);

// To be called when a drawing was read. Drawings are moved and copied together with the files that they use.
void followMovedFolder(KxDbDatabase& drawing);
// To be called when a drawing is about to be saved elsewhere. It finds its files there when its folder was
// moved since it was opened.
void followToNewPlace(KxDbDatabase& drawing);
// Tells the user which files of tables and linked objects stand in for others.
void tellOfStandIns(const KxDbDatabase& drawing);
// The same of one file.
void tellOfStandIn(const KxDbStandIn& used);
// The folder of a file.
KxString folderOf(const KxString& file);

// Has a drawing say that it stands in this file's folder, for as long as it is written there.
class WrittenFolder {
 public:
  WrittenFolder(const KxDbDatabase& drawing, const KxString& file);
  ~WrittenFolder();
  WrittenFolder(const WrittenFolder&) = delete;
  WrittenFolder& operator=(const WrittenFolder&) = delete;

 private:
  const KxDbDatabase& drawing_;
  FormerFolders before_;
};
