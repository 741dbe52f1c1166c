#pragma once

#include <string>

#include "kxbase/string.h"

class KxDbDatabase;
class KxDbObject;

// Attached drawings, lists that feed tables, and linked objects of other programs are files that the user
// chose. The drawing remembers each by its full path and by its way from the drawing's folder, and looks for
// it whenever it is needed: by that way, by the full path, then by its name beside the drawing and along the
// support path.

// Where such a file was found.
struct FoundFile {
  std::wstring path;
  std::wstring missed;  // the place where it should be, when it isn't there

  // There to be looked at, and nothing is written into it.
  bool standsIn() const { return !missed.empty() && path != missed; }
};

// The file that an object uses. Its path is empty for one that uses none.
FoundFile findFileOf(const KxDbObject& object);
// The same of a path that an object names.
FoundFile findChosen(const KxDbDatabase& drawing, const KxString& path);
// Where it should be.
std::wstring placeOfFile(const KxDbObject& object);
// Has an object use another file, or the one that stood in, for good.
void chooseForGood(KxDbObject& object, const KxString& path);
// A copy in another drawing goes on with the same file.
void useSameFile(KxDbObject& copy, const KxDbObject& source);

// To be called when a drawing stands in another folder than before, and also where files may have come since.
void followFolder(const KxDbDatabase& drawing, const KxString& before);
// The folder in which the drawing's file was written, which is taken from it.
KxString takeNotedFolder(KxDbDatabase& drawing);

// Tells the user which files of tables and linked objects aren't where they should be.
void tellOfMissedFiles(const KxDbDatabase& drawing);
void tellOf(const FoundFile& missed);
