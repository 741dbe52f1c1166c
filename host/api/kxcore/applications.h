#pragma once

#include "kxbase/array.h"
#include "kxbase/resbuf.h"
#include "kxbase/string.h"

// A module that the host has, or had, in memory.
class CVrApplication {
 public:
  virtual ~CVrApplication();
  virtual void path(KxString& path) const = 0;
  virtual bool isLoaded() const = 0;
  virtual bool isHidden() const = 0;  // from lists for the user
  virtual bool isLocked() const = 0;  // it can't be unloaded
};

class CVrApplications {
 public:
  virtual ~CVrApplications();
  virtual void loadedAppNames(KxArray<KxString>& names) const = 0;
  // By its path, or with the flag also by its file's name alone. Null when there is none.
  virtual CVrApplication* findApp(const wchar_t* name, bool byPath) const = 0;
  // Further modules, which nobody may unload.
  virtual void otherLoadedNames(KxArray<KxString>& names) const = 0;
  // What a module for .NET needs: 0 when it is there, 1 when it isn't installed, 2 when it doesn't start.
  virtual int prepareManagedLoad(const wchar_t* path) = 0;
};

// The host's lisp interpreter.
class CVrLispEngine {
 public:
  virtual ~CVrLispEngine();
  virtual int loadedFileCount() const = 0;
  virtual void loadedFileName(int index, KxString& name) const = 0;
  virtual void setStartupEntry(const wchar_t* entry) = 0;
};

// Functions that the host calls when it starts, phase by phase.
class CVrStartupLoaders {
 public:
  using Loader = void (*)();

  virtual ~CVrStartupLoaders();
  virtual void add(Loader binaries, Loader scripts, int phase) = 0;
  virtual void clear() = 0;
};

// Runtime extensions by name. Both answer RTNORM when it is done.
int kxedQlxLoad(const wchar_t* name);
int kxedQlxUnload(const wchar_t* name);
// The files of those that are loaded; null when there are none. The chain is the caller's.
KxResBuf* kxedQlxLoaded();
bool kxrxLoadModule(const wchar_t* path, bool printsErrors, bool asCommand);
