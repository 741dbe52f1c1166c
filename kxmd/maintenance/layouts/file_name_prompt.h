#pragma once

#include "kxbase/string.h"

// A file that the user is to name.
struct FileNameRequest {
  bool creatingFile = false;
  const wchar_t* prompt = nullptr;
  const wchar_t* extension = L"";
  const wchar_t* filterDescription = L"";
  const wchar_t* initialFile = nullptr;  // the drawing's own name without one
  const wchar_t* caption = nullptr;      // the prompt without one
  const wchar_t* dialogName = L"";
};

// In a dialog or on the command line. False when the user gave up.
bool promptForFileName(const FileNameRequest& request, KxString& path);
