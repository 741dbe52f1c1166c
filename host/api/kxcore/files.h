#pragma once

#include "kxbase/string.h"

// What is on the disk.
bool kxutPathExists(const wchar_t* path);
// Where the user's own files are kept.
bool kxutGetUserDocumentDir(KxString& folder);
// Where names without a folder start; false when it is not known.
bool GetCurntWorkingDirectory(KxString& folder);
