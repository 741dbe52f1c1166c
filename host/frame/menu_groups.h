#pragma once

#include <optional>
#include <string>
#include <vector>

enum class Letters;

struct MenuGroup {
  std::wstring name;
  std::wstring file;  // with its folder
  std::vector<std::wstring> toolbars = {};
  Letters letters = {};  // of the file
};

// A customisation file is a JSON text:
//
//   {"Group": "Office", "Toolbars": ["Draw", "Modify"]}
//
// Nothing when it can't be read, names no group, or has toolbars without names or more than anybody needs.
std::optional<MenuGroup> readMenuGroup(const std::wstring& path);

// The section of a profile for the files beside the main one. Each has a value of its own with its place
// among them, so that sessions beside each other lose none.
constexpr const wchar_t* kOtherMenuFiles = L"Menu Files";

// The groups that are loaded. The profile names their files, and those that can't be read for now: they stay
// there until the user unloads or replaces them.
class MenuGroups {
 public:
  MenuGroups() { takeProfile(); }

  // Answers the group's name, or nothing; then nothing has changed.
  std::wstring load(const std::wstring& path, bool beside);
  std::wstring problemOf(const std::wstring& path) const;
  // One that can't be read goes by its file, with the folder.
  bool unload(std::wstring_view name);
  bool has(std::wstring_view name) const;
  // Those that can't be read come last.
  std::vector<std::wstring> names() const;
  // All go, and those of the profile come.
  void takeProfile();

  // The main one first, when there is one.
  const std::vector<MenuGroup>& all() const { return groups_; }
  // Another number after each change.
  int state() const { return state_; }
  const MenuGroup* find(std::wstring_view name) const;
  const MenuGroup* ofFile(std::wstring_view path) const;

 private:
  void add(const std::wstring& file);

  std::vector<MenuGroup> groups_;
  std::vector<std::wstring> unread_;  // files
  int state_ = 0;
  bool hasMain_ = false;
};
