#pragma once

#include "kxbase/resbuf.h"

constexpr int kFileToCreate = 1;  // without it, the file must be there
constexpr int kFolderToChoose = 2048;

// Lets the user choose one file. Extensions are separated by ";". Answers 5100 with the path in a chain of
// the caller's, or -5002.
int kxedGetFileD(const wchar_t* title, const wchar_t* proposed, const wchar_t* extensions, int flags,
                 KxResBuf** result);
int kxedGetFileNavDialog(const wchar_t* title, const wchar_t* proposed, const wchar_t* extensions,
                         const wchar_t* dialogName, int flags, KxResBuf** result);
