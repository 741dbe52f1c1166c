#pragma once

#include <optional>
#include <string>
#include <vector>

#include "kxcore/toolbars.h"

class MenuGroups;

struct Toolbar {
  std::wstring group, name;
  bool isVisible = false;
  int side = kToolbarTop;  // where it is docked; 0 for one that floats
  int x = 0, y = 0;        // on the screen, or from the corner of its side
  int rows = 1;

  // As the profile has them: numbers with blanks between them.
  std::wstring place() const;
  void setPlace(const std::wstring& text);
};

// The profile alone knows where they stand, so that a group which is loaded again finds its own there.
class Toolbars : public CVrToolbars {
 public:
  explicit Toolbars(const MenuGroups& groups) : groups_(groups) {}

  int count() const override;
  KxString name(int index) const override;
  int find(const wchar_t* group, const wchar_t* name) const override;
  bool isVisible(int index) const override;
  void show(int index, bool visible) override;
  void floatAt(const wchar_t* name, int x, int y, int rows) override;
  void dock(int index, int side, int x, int y, int option) override;
  void commit() override {}

  std::vector<Toolbar> all() const;

 private:
  std::optional<Toolbar> at(int index) const;

  const MenuGroups& groups_;
};
