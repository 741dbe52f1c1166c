#pragma once

#include "kxbase/string.h"

constexpr int kToolbarTop = 2, kToolbarBottom = 3, kToolbarLeft = 4, kToolbarRight = 5;

// The toolbars of all groups that are loaded, counted from 0. An index without a toolbar is passed over.
class CVrToolbars {
 public:
  virtual ~CVrToolbars();

  virtual int count() const = 0;
  virtual KxString name(int index) const = 0;
  // Any group will do when none is given; -1 when there is no such toolbar.
  virtual int find(const wchar_t* group, const wchar_t* name) const = 0;

  virtual bool isVisible(int index) const = 0;
  virtual void show(int index, bool visible) = 0;
  // Both show it too. The first of those that have the name floats.
  virtual void floatAt(const wchar_t* name, int x, int y, int rows) = 0;
  virtual void dock(int index, int side, int x, int y, int option) = 0;

  // Keeps them for the next session.
  virtual void commit() = 0;
};
