#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// Names of files and folders, with "\" or "/" between their parts.

// The folder that the application was started from; false when it is not known.
bool kxutGetKstxAppDir(KxString& folder);
// Where the application keeps files of the user's own, or of the whole computer; false when it is not known.
bool kxutGetAppDataDir(KxString& folder, bool ofUser);
// Makes the folder with those above it; false when it still isn't there.
bool kxutEnsurePathExist(const wchar_t* folder);

// A name with a drive or a root of its own stands for itself, whatever the folder.
bool kxutCombinePath(const wchar_t* folder, const wchar_t* name, KxString& path);
bool kxutPathAppend(KxString& path, const wchar_t* name);
// The folder without a separator at its end, unless it is a root.
void kxutSplitPath(const wchar_t* path, KxString& folder, KxString& name);

// Whether the name has neither a drive nor a root.
bool kxutPathIsRelative(const wchar_t* path);

// With its dot; empty when the name has none.
KxString kxutPathFindExtension(const wchar_t* path);
// Adds the extension to a name that has none. An empty one takes the old one away.
void kxutPathRenameExtension(KxString& path, const wchar_t* extension);

// The parts between the separators, empty ones too.
KxArray<KxString> kxutSplitString(const wchar_t* text, wchar_t separator);

// Whether both name the same file, in whichever way.
bool kxutPathIsSame(const wchar_t* a, const wchar_t* b);
