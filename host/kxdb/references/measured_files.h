#pragma once

class KxDbDatabase;

// Brings dimensions and leaders that measure what other drawings' files hold to where that is now; also those
// in the files that the drawing shows.
void followFiles(KxDbDatabase& drawing);
// The same as a part of what happened before: nothing to undo or to save.
void followFilesUnnoticed(KxDbDatabase& drawing);
