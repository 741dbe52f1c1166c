#include "host/frame/menu_groups.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "kxcore/paths.h"
#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/strings/text_encoding.h"
#include "strings/json.h"

namespace {

constexpr const wchar_t* kMenuSection = L"General Configuration";
constexpr const wchar_t* kMainFile = L"MenuFile";
constexpr const wchar_t* kOtherFiles = L"PartialMenuFiles";
constexpr wchar_t kSeparator = L'|';  // no name of a file holds it

std::wstring profileText(const wchar_t* key) {
  KxString text;
  Host::current().system.profileValues.readString(kMenuSection, key, text);
  return std::wstring(text.view());
}

bool isName(const text::Json& json) {
  return json.kind == text::Json::Text && !text::trim(json.text).empty();
}

}  // namespace

std::optional<MenuGroup> readMenuGroup(const std::wstring& path) {
  constexpr std::int64_t kMostBytes = 1'000'000;
  constexpr std::size_t kMostToolbars = 1000;
  Files& files = Host::current().machine.files;
  std::string bytes;
  if (path.empty() || files.size(path).value_or(0) > kMostBytes || files.read(path, bytes) != FileStatus::Ok)
    return std::nullopt;
  const auto json = text::parseJson(decodeText(bytes).text);
  const text::Json* name = json ? json->find(L"Group") : nullptr;
  if (!name || !isName(*name)) return std::nullopt;
  MenuGroup group{std::wstring(text::trim(name->text)), files.fullName(path)};
  const text::Json* toolbars = json->find(L"Toolbars");
  if (!toolbars) return group;
  if (toolbars->kind != text::Json::Array || toolbars->elements.size() > kMostToolbars ||
      !std::all_of(toolbars->elements.begin(), toolbars->elements.end(), isName))
    return std::nullopt;
  for (const text::Json& toolbar : toolbars->elements) group.toolbars.emplace_back(text::trim(toolbar.text));
  return group;
}

MenuGroups::MenuGroups() {
  if (auto main = readMenuGroup(profileText(kMainFile))) {
    groups_.push_back(std::move(*main));
    hasMain_ = true;
  }
  readOthers();
}

void MenuGroups::takeOthersOfProfile() {
  groups_.resize(hasMain_ ? 1 : 0);
  ++state_;
  readOthers();
}

void MenuGroups::readOthers() {
  for (const KxString& file : kxutSplitString(profileText(kOtherFiles).c_str(), kSeparator))
    if (auto group = readMenuGroup(std::wstring(file.view())); group && !find(group->name))
      groups_.push_back(std::move(*group));
}

std::wstring MenuGroups::load(const std::wstring& path, bool beside) {
  const auto group = readMenuGroup(path);
  if (!group || (beside && find(group->name))) {
    if (!path.empty()) kxutComplain(L"%s\n%s\n", path, problemOf(path));
    return {};
  }
  if (std::exchange(mainIsWanted_, false)) beside = false;
  if (!beside) {
    if (hasMain_) groups_.erase(groups_.begin());
    std::erase_if(groups_,
                  [&](const MenuGroup& other) { return text::equalNoCase(other.name, group->name); });
    hasMain_ = true;
  }
  groups_.insert(beside ? groups_.end() : groups_.begin(), *group);
  ++state_;
  keep();
  return group->name;
}

std::wstring MenuGroups::problemOf(const std::wstring& path) const {
  const auto group = readMenuGroup(path);
  if (!group) return L"It can't be read, or holds no customisation group.";
  const MenuGroup* loaded = find(group->name);
  return loaded ? text::format(L"The group %s is loaded already, from %s.", loaded->name, loaded->file) : L"";
}

bool MenuGroups::unload(std::wstring_view name) {
  const MenuGroup* group = find(name);
  if (!group) return false;
  if (hasMain_ && group == groups_.data()) {
    hasMain_ = false;
    mainIsWanted_ = true;
  }
  groups_.erase(groups_.begin() + (group - groups_.data()));
  ++state_;
  keep();
  return true;
}

const MenuGroup* MenuGroups::find(std::wstring_view name) const {
  const auto found = std::find_if(groups_.begin(), groups_.end(), [&](const MenuGroup& group) {
    return text::equalNoCase(group.name, name);
  });
  return found == groups_.end() ? nullptr : &*found;
}

const MenuGroup* MenuGroups::ofFile(std::wstring_view path) const {
  const std::wstring file = Host::current().machine.files.fullName(path);
  const auto found = std::find_if(groups_.begin(), groups_.end(), [&](const MenuGroup& group) {
    return text::equalNoCase(group.file, file);
  });
  return path.empty() || found == groups_.end() ? nullptr : &*found;
}

void MenuGroups::keep() const {
  ProfileValues& profile = Host::current().system.profileValues;
  std::wstring others;
  for (std::size_t i = hasMain_; i < groups_.size(); ++i)
    others += (others.empty() ? L"" : std::wstring(1, kSeparator)) + groups_[i].file;
  profile.writeString(kMenuSection, kMainFile, hasMain_ ? groups_[0].file.c_str() : L"");
  profile.writeString(kMenuSection, kOtherFiles, others.c_str());
}
