#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// Lists of application files that the user's profile keeps from one session to the next.

constexpr const wchar_t* kStartupList = L"Startup";
constexpr const wchar_t* kHistoryList = L"History";

// Appends what the list below a dialog's key holds.
void readPathList(const wchar_t* dialogKey, const wchar_t* list, KxArray<KxString>& paths);
void writePathList(const wchar_t* dialogKey, const wchar_t* list, const KxArray<KxString>& paths);

bool containsPath(const KxArray<KxString>& paths, const KxString& path);

// The files that the host loads whenever it starts.
void readStartupSuite(KxArray<KxString>& paths);
