#pragma once

#include "kxbase/string.h"

class KxDbDatabase;

// Writes a drawing, also in place of a file that is there already.
struct ReplacingSave {
  bool isSaved = false;
  // Where the earlier file stands now when it couldn't get its name back.
  KxString leftBackup;
};
// Names the backup when there is one.
void tellOfBackup(const ReplacingSave& save);
ReplacingSave saveReplacing(KxDbDatabase& drawing, const KxString& path);
