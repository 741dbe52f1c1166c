#include "access/resource_modules.h"

const HMODULE keywordResourceModule = LoadLibraryW(L"kstxkwlres");
const HMODULE messageResourceModule = LoadLibraryW(L"kstxres");
HMODULE resourceModuleInstance = nullptr;
