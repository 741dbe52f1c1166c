/*
 * Reads customisation files and keeps the list of loaded menu groups in step with the profile,
 * from which a later session can rebuild it. takeProfile fills the list from the profile; load and
 * unload then change both together. A file that can't be read is remembered by its path in
 * unread_, and its profile value stays. While hasMain_ is set, the main group is the first of
 * groups_, an order that load and unload rely on.
 */
#include "host/frame/menu_groups.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/complain.h"
#include "host/kxcore/foreign_letters.h"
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
constexpr const wchar_t* kOldOthers = L"PartialMenuFiles";  // all of them in one value
constexpr wchar_t kSeparator = L'|';                        // no name of a file holds it

ProfileValues& profile() { return Host::current().system.profileValues; }

std::wstring profileText(const wchar_t* key) {
  KxString text;
  profile().readString(kMenuSection, key, text);
  return std::wstring(text.view());
}

// Orders the files by the place stored with each. Two sessions can give out the same place; the
// stable sort then keeps such files in the profile's order.
std::vector<std::wstring> otherFiles() {
  std::vector<std::pair<int, std::wstring>> files;
  for (const std::wstring& file : profile().names(kOtherMenuFiles)) {
    int place = 0;
    profile().readInt(kOtherMenuFiles, file.c_str(), place);
    files.emplace_back(place, file);
  }
  std::stable_sort(files.begin(), files.end(),
                   [](const auto& one, const auto& other) { return one.first < other.first; });
  std::vector<std::wstring> sorted;
  for (auto& [place, file] : files) sorted.push_back(std::move(file));
  return sorted;
}

// A file that is listed already keeps its place, whatever the case of its letters. A new one goes
// behind the highest: with places 1 and 4 it gets 5, so gaps aren't filled and the order holds.
void keepOther(const std::wstring& file) {
  int last = 0;
  for (const std::wstring& other : profile().names(kOtherMenuFiles)) {
    int place = 0;
    if (text::equalNoCase(other, file)) return;
    profile().readInt(kOtherMenuFiles, other.c_str(), place);
    last = std::max(last, place);
  }
  profile().writeInt(kOtherMenuFiles, file.c_str(), last + 1);
}

// Turns the one joined value into a value for each file, in the same order. Emptying the old value
// at the end makes later calls return at once, so files unloaded since then don't come back.
void takeOverOldList() {
  const std::wstring old = profileText(kOldOthers);
  if (old.empty()) return;
  for (const KxString& file : kxutSplitString(old.c_str(), kSeparator))
    if (!file.isEmpty()) keepOther(std::wstring(file.view()));
  profile().writeString(kMenuSection, kOldOthers, L"");
}

// The main value is emptied only when it names this very file, so forgetting another file leaves
// it alone.
void forget(const std::wstring& file) {
  profile().remove(kOtherMenuFiles, file.c_str());
  if (text::equalNoCase(profileText(kMainFile), file)) profile().writeString(kMenuSection, kMainFile, L"");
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
  // The size is checked before reading, so that a huge file never gets into memory; exactly
  // 1,000,000 bytes still pass. An unknown size counts as 0 and leaves the decision to the read.
  if (path.empty() || files.size(path).value_or(0) > kMostBytes || files.read(path, bytes) != FileStatus::Ok)
    return std::nullopt;
  const DecodedText decoded = decodeText(bytes);
  const auto json = text::parseJson(decoded.text);
  const text::Json* name = json ? json->find(L"Group") : nullptr;
  if (!name || !isName(*name)) return std::nullopt;
  MenuGroup group{std::wstring(text::trim(name->text)), files.fullName(path), {}, decoded.letters};
  const text::Json* toolbars = json->find(L"Toolbars");
  // Toolbars may be missing altogether, but a faulty list rejects the whole file and not just the
  // list.
  if (!toolbars) return group;
  if (toolbars->kind != text::Json::Array || toolbars->elements.size() > kMostToolbars ||
      !std::all_of(toolbars->elements.begin(), toolbars->elements.end(), isName))
    return std::nullopt;
  for (const text::Json& toolbar : toolbars->elements) group.toolbars.emplace_back(text::trim(toolbar.text));
  return group;
}

void MenuGroups::takeProfile() {
  groups_.clear();
  unread_.clear();
  ++state_;
  // Has to run before otherFiles below, which reads only the new section.
  takeOverOldList();
  const std::wstring main = profileText(kMainFile);
  if (!main.empty()) add(main);
  profile().remove(kOtherMenuFiles, main.c_str());  // a session beside this one may have made it the main one
  // Only the main file has been tried so far, so a group in the list means that it was read. After
  // the loop this test would take another file's group for the main one.
  hasMain_ = !groups_.empty();
  for (const std::wstring& file : otherFiles()) add(file);
}

// When two files hold a group of the same name, the first one added wins and the second is passed
// over without a message. takeProfile adds the main file first, so that one has precedence.
void MenuGroups::add(const std::wstring& file) {
  auto group = readMenuGroup(file);
  if (!group) {
    unread_.push_back(file);
    kxutPrintf(
        L"The menus of \"%s\" can't be read for now. They stay in the profile until MENUUNLOAD takes "
        L"that name.\n",
        file);
  } else if (!find(group->name)) {
    tellOfForeign(group->letters, file);
    groups_.push_back(std::move(*group));
  }
}

std::wstring MenuGroups::load(const std::wstring& path, bool beside) {
  const auto group = readMenuGroup(path);
  // Beside the main one, a group whose name is loaded is refused; as the main one it replaces that
  // group further down.
  if (!group || (beside && find(group->name))) {
    if (!path.empty()) kxutComplain(L"%s\n%s\n", path, problemOf(path));
    return {};
  }
  tellOfForeign(group->letters, path);
  std::erase_if(unread_, [&](const std::wstring& file) { return text::equalNoCase(file, group->file); });
  // The main one may have been away.
  beside = beside && !text::equalNoCase(profileText(kMainFile), group->file);
  if (beside) {
    keepOther(group->file);
  } else {
    // The old main group goes first, so the search below can only meet one of the others.
    if (hasMain_) groups_.erase(groups_.begin());
    if (const MenuGroup* same = find(group->name)) {
      // Must come before the erase, after which same no longer points to this group.
      forget(same->file);
      groups_.erase(groups_.begin() + (same - groups_.data()));
    }
    // Read before it is overwritten: a main file that couldn't be read stands in unread_ under
    // this path and is replaced along with the value.
    const std::wstring before = profileText(kMainFile);
    std::erase_if(unread_, [&](const std::wstring& file) { return text::equalNoCase(file, before); });
    profile().remove(kOtherMenuFiles, group->file.c_str());
    profile().writeString(kMenuSection, kMainFile, group->file.c_str());
    hasMain_ = true;
  }
  groups_.insert(beside ? groups_.end() : groups_.begin(), *group);
  ++state_;
  return group->name;
}

// Reads the file afresh and compares it with what is loaded now. An empty answer means that
// neither problem was found.
std::wstring MenuGroups::problemOf(const std::wstring& path) const {
  const auto group = readMenuGroup(path);
  if (!group) return L"It can't be read, or holds no customisation group.";
  const MenuGroup* loaded = find(group->name);
  return loaded ? text::format(L"The group %s is loaded already, from %s.", loaded->name, loaded->file) : L"";
}

bool MenuGroups::has(std::wstring_view name) const {
  const auto isMeant = [&](const std::wstring& file) { return text::equalNoCase(file, name); };
  return find(name) || std::any_of(unread_.begin(), unread_.end(), isMeant);
}

std::vector<std::wstring> MenuGroups::names() const {
  std::vector<std::wstring> names;
  for (const MenuGroup& group : groups_) names.push_back(group.name);
  names.insert(names.end(), unread_.begin(), unread_.end());
  return names;
}

bool MenuGroups::unload(std::wstring_view name) {
  if (!has(name)) return false;
  ++state_;
  if (const MenuGroup* group = find(name)) {
    // group points into groups_, so its file has to be used before the erase.
    forget(group->file);
    // If the flag stayed set, the next load of a main file would erase whichever group had moved
    // to the front.
    if (group == groups_.data()) hasMain_ = false;
    groups_.erase(groups_.begin() + (group - groups_.data()));
    return true;
  }
  forget(std::wstring(name));
  std::erase_if(unread_, [&](const std::wstring& file) { return text::equalNoCase(file, name); });
  return true;
}

// The pointer leads into groups_ and holds only until the next load, unload or takeProfile.
const MenuGroup* MenuGroups::find(std::wstring_view name) const {
  const auto found = std::find_if(groups_.begin(), groups_.end(), [&](const MenuGroup& group) {
    return text::equalNoCase(group.name, name);
  });
  return found == groups_.end() ? nullptr : &*found;
}

const MenuGroup* MenuGroups::ofFile(std::wstring_view path) const {
  // Groups keep the full name that readMenuGroup got the same way, so a relative path finds its
  // group too.
  const std::wstring file = Host::current().machine.files.fullName(path);
  const auto found = std::find_if(groups_.begin(), groups_.end(), [&](const MenuGroup& group) {
    return text::equalNoCase(group.file, file);
  });
  return path.empty() || found == groups_.end() ? nullptr : &*found;
}
