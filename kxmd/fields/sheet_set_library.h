#pragma once

#include <memory>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "sheetset/tools.h"

// Null when the host has none.
SMTools* hostSheetSetTools();

// Sheet sets to read from: those that the user has open in the application, and others that are opened here
// and closed when this goes. Without the host's tools there are none.
class SheetSetLibrary {
 public:
  SheetSetLibrary();
  ~SheetSetLibrary();
  SheetSetLibrary(const SheetSetLibrary&) = delete;
  SheetSetLibrary& operator=(const SheetSetLibrary&) = delete;

  // Also one that the host has open already; null when the file can't be opened.
  SMDatabase* open(const KxString& file);
  // The one in which the user works; null when there is none.
  SMDatabase* current() const;

  SMTools* const tools;
  const KxArray<SMDatabase*>& databases() const { return databases_; }

 private:
  struct Release {
    void operator()(SMManager* manager) const { kxrxRelease(manager); }
  };

  SMDatabase* find(const KxString& file) const;

  std::unique_ptr<SMManager, Release> manager_;
  KxArray<SMDatabase*> databases_;
  int ofHost_ = 0;  // so many at the start
};
