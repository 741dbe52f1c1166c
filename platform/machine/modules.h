#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/dialogs/template.h"
#include "win/accelerators.h"
#include "win/gdi.h"
#include "win/modules.h"

struct HACCEL__ {
  std::vector<ACCEL> keys;
};

// The libraries that are loaded by name, and the texts that they carry.
class Modules {
 public:
  struct Module {
    int loads = 0;
    std::map<UINT, std::wstring> strings;
    std::map<UINT, HACCEL__> accelerators;
    std::map<UINT, DialogTemplate> dialogs;
    std::map<std::wstring, DialogTemplate> namedDialogs;
    std::map<UINT, std::pair<SIZE, COLORREF>> bitmaps;  // plain squares
    std::set<std::wstring> icons;
    std::map<std::uintptr_t, FARPROC> numbered;  // functions that are asked for by number
    void* library = nullptr;                     // what the system's loader gave for it, when it holds code
  };

  Modules();

  Module& operator[](std::wstring_view name);
  Module* find(HMODULE handle);
  // The first for which this holds.
  HMODULE findCarrier(const std::function<bool(const Module&)>& carries) const;
  // In whichever library carries it.
  const DialogTemplate* findDialog(UINT id) const;
  const DialogTemplate* findDialog(const std::wstring& name) const;

  // Texts of dialogs and boxes as the user reads them, by those of the code.
  std::map<std::wstring, std::wstring> captions;
  const wchar_t* caption(const wchar_t* ofCode) const;
  void translate(DialogTemplate& dialog) const;

 private:
  std::map<HMODULE, Module> modules_;
};

// Handles are constants of the process, so that code may take them before there is a machine.
HMODULE moduleHandle(std::wstring_view name);
