#pragma once

#include "kxbase/string.h"

class CKdUiDialog;
class CVrColorScheme;
class CVrToolbars;

// The menus that the user sees now.
class CVrMenu {
 public:
  virtual ~CVrMenu();
  virtual void reload() = 0;
};

// What belongs to the interface as a whole.
class CVrUiManager {
 public:
  virtual ~CVrUiManager();

  virtual CVrColorScheme* colorScheme() = 0;
  virtual void registerDialog(const wchar_t* name, CKdUiDialog* dialog) = 0;
  virtual void refresh() = 0;
  virtual void refreshToolbars() = 0;
  // Before a profile is written to a file, and without a name before another one is taken.
  virtual void keepLayoutOf(const wchar_t* profile) = 0;

  virtual int menuGroupCount() const = 0;
  virtual KxString menuGroupName(int index) const = 0;
  virtual KxString menuGroupFile(int index) const = 0;
  // The group that was loaded from a file, or would be if that could be read; empty when there is none.
  virtual KxString menuGroupOf(const wchar_t* file) const = 0;

  virtual CVrToolbars* toolbars() = 0;
  virtual CVrMenu* currentMenu() = 0;
  // The short names of commands, from their file.
  virtual void reloadAliases() = 0;
};
