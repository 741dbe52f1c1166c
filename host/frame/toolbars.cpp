#include "host/frame/toolbars.h"

#include <algorithm>
#include <map>
#include <sstream>

#include "host/frame/menu_groups.h"
#include "host/host.h"
#include "host/kxcore/system.h"

CVrToolbars::~CVrToolbars() = default;

namespace {

constexpr const wchar_t* kToolbarSection = L"Toolbars";

std::wstring keyOf(const Toolbar& toolbar) { return toolbar.group + L"." + toolbar.name; }

Toolbar readFromProfile(const std::wstring& group, const std::wstring& name) {
  Toolbar toolbar{.group = group, .name = name};
  KxString place;
  if (Host::current().system.profileValues.readString(kToolbarSection, keyOf(toolbar).c_str(), place))
    toolbar.setPlace(std::wstring(place.view()));
  return toolbar;
}

}  // namespace

std::wstring Toolbar::place() const { return text::format(L"%d %d %d %d %d", isVisible, side, x, y, rows); }

void Toolbar::setPlace(const std::wstring& text) {
  std::wistringstream numbers(text);
  Toolbar read = *this;
  if (numbers >> read.isVisible >> read.side >> read.x >> read.y >> read.rows) *this = read;
}

const std::vector<Toolbar>& Toolbars::all() const {
  const std::wstring& profile = Host::current().system.appInfo.profile;
  const bool isSameProfile = std::exchange(profile_, profile) == profile;
  if (std::exchange(state_, groups_.state()) == groups_.state() && isSameProfile) return all_;
  if (!isSameProfile) all_.clear();
  std::map<std::pair<std::wstring, std::wstring>, Toolbar> known;
  for (const Toolbar& toolbar : all_) known.emplace(std::pair(toolbar.group, toolbar.name), toolbar);
  std::vector<Toolbar> now;
  for (const MenuGroup& group : groups_.all())
    for (const std::wstring& name : group.toolbars) {
      const auto before = known.find({group.name, name});
      now.push_back(before == known.end() ? readFromProfile(group.name, name) : before->second);
    }
  all_ = std::move(now);
  return all_;
}

Toolbar* Toolbars::at(int index) const {
  return index >= 0 && index < count() ? &all_[static_cast<std::size_t>(index)] : nullptr;
}

KxString Toolbars::name(int index) const {
  const Toolbar* toolbar = at(index);
  return toolbar ? toolbar->name : KxString();
}

int Toolbars::find(const wchar_t* group, const wchar_t* name) const {
  const bool isAnyGroup = !group || !*group;
  const auto& toolbars = all();
  const auto found = std::find_if(toolbars.begin(), toolbars.end(), [&](const Toolbar& toolbar) {
    return name && text::equalNoCase(toolbar.name, name) &&
           (isAnyGroup || text::equalNoCase(toolbar.group, group));
  });
  return found == toolbars.end() ? -1 : static_cast<int>(found - toolbars.begin());
}

bool Toolbars::isVisible(int index) const {
  const Toolbar* toolbar = at(index);
  return toolbar && toolbar->isVisible;
}

void Toolbars::show(int index, bool visible) {
  if (Toolbar* toolbar = at(index)) toolbar->isVisible = visible;
}

void Toolbars::floatAt(const wchar_t* name, int x, int y, int rows) {
  Toolbar* toolbar = at(find(nullptr, name));
  if (!toolbar) return;
  *toolbar = {toolbar->group, toolbar->name, true, 0, x, y, rows};
}

void Toolbars::dock(int index, int side, int x, int y, int) {
  Toolbar* toolbar = at(index);
  if (!toolbar) return;
  *toolbar = {toolbar->group, toolbar->name, true, side, x, y, 1};
}

void Toolbars::commit() {
  for (const Toolbar& toolbar : all())
    Host::current().system.profileValues.writeString(kToolbarSection, keyOf(toolbar).c_str(),
                                                     toolbar.place().c_str());
}
