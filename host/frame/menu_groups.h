#pragma once

#include <optional>
#include <string>
#include <vector>

struct MenuGroup {
  std::wstring name;
  std::wstring file;  // with its folder
  std::vector<std::wstring> toolbars = {};
};

// A customisation file is a JSON text:
//
//   {"Group": "Office", "Toolbars": ["Draw", "Modify"]}
//
// Nothing when it can't be read, names no group, or has toolbars without names or more than anybody needs.
std::optional<MenuGroup> readMenuGroup(const std::wstring& path);

// The groups that are loaded. The profile keeps their files for the next session.
class MenuGroups {
 public:
  MenuGroups();

  // Answers the group's name, or nothing; then nothing has changed.
  std::wstring load(const std::wstring& path, bool beside);
  std::wstring problemOf(const std::wstring& path) const;
  bool unload(std::wstring_view name);
  // The groups beside the main one go, and those of the profile come.
  void takeOthersOfProfile();

  // The main one first, when there is one.
  const std::vector<MenuGroup>& all() const { return groups_; }
  // Another number after each change.
  int state() const { return state_; }
  const MenuGroup* find(std::wstring_view name) const;
  const MenuGroup* ofFile(std::wstring_view path) const;

 private:
  void readOthers();
  void keep() const;

  std::vector<MenuGroup> groups_;
  int state_ = 0;
  bool hasMain_ = false;
  bool mainIsWanted_ = false;  // the main one was unloaded, and the next takes its place
};
