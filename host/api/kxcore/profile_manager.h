#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// The user's sets of settings, by names that count in any case. An operation that answers false has changed
// nothing.
class CVrProfileManager {
 public:
  virtual ~CVrProfileManager();

  virtual void profiles(KxArray<KxString>& names) const = 0;
  virtual bool exportProfile(const wchar_t* name, const wchar_t* file) = 0;
  // In the place of a profile that has the name.
  virtual bool importProfile(const wchar_t* name, const wchar_t* file, const wchar_t* description,
                             bool option) = 0;
  virtual bool deleteProfile(const wchar_t* name) = 0;
  // Takes its values away, so that each setting is as the application brings it.
  virtual bool resetProfile(const wchar_t* name) = 0;
  virtual bool setCurrentProfile(const wchar_t* name) = 0;
  virtual bool copyProfile(const wchar_t* target, const wchar_t* source, const wchar_t* description) = 0;
  virtual bool renameProfile(const wchar_t* name, const wchar_t* oldName, const wchar_t* description) = 0;
};

// Writes the user's settings at once, not only at the end of the session.
void kxapSaveCurrentSettings();
