#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "platform/machine/modules.h"

// What users read in another language than that of the code: a folder of files with a text on each line,
// behind its id, or behind the text of the code where that has none, as captions of dialogs.
struct Texts {
  std::map<UINT, std::wstring> byId;
  std::map<std::wstring, std::wstring> captions;
};

// Throws and names the line when one can't be read, or names a text that another line has already.
Texts readTexts(const std::filesystem::path& folder);

// From now on the resource libraries and the dialogs have these. To be called before a module is loaded.
void speak(Modules& modules, const Texts& texts);
