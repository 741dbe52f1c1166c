#include "host/frame/toolbars.h"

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

// One that stands as all do at first leaves nothing in the profile.
void keepPlace(const Toolbar& toolbar) {
  ProfileValues& profile = Host::current().system.profileValues;
  if (toolbar.place() == Toolbar().place())
    profile.remove(kToolbarSection, keyOf(toolbar).c_str());
  else
    profile.writeString(kToolbarSection, keyOf(toolbar).c_str(), toolbar.place().c_str());
}

}  // namespace

std::wstring Toolbar::place() const { return text::format(L"%d %d %d %d %d", isVisible, side, x, y, rows); }

void Toolbar::setPlace(const std::wstring& text) {
  std::wistringstream numbers(text);
  Toolbar read = *this;
  if (numbers >> read.isVisible >> read.side >> read.x >> read.y >> read.rows) *this = read;
}

std::vector<Toolbar> Toolbars::all() const {
  std::vector<Toolbar> all;
  for (const MenuGroup& group : groups_.all())
    for (const std::wstring& name : group.toolbars) all.push_back(readFromProfile(group.name, name));
  return all;
}

int Toolbars::count() const {
  std::size_t count = 0;
  for (const MenuGroup& group : groups_.all()) count += group.toolbars.size();
  return static_cast<int>(count);
}

std::optional<Toolbar> Toolbars::at(int index) const {
  if (index < 0) return std::nullopt;
  auto inGroup = static_cast<std::size_t>(index);
  for (const MenuGroup& group : groups_.all()) {
    if (inGroup < group.toolbars.size()) return readFromProfile(group.name, group.toolbars[inGroup]);
    inGroup -= group.toolbars.size();
  }
  return std::nullopt;
}

KxString Toolbars::name(int index) const {
  const auto toolbar = at(index);
  return toolbar ? toolbar->name : KxString();
}

int Toolbars::find(const wchar_t* group, const wchar_t* name) const {
  const bool isAnyGroup = !group || !*group;
  int index = 0;
  for (const MenuGroup& loaded : groups_.all())
    for (const std::wstring& toolbar : loaded.toolbars) {
      if (name && text::equalNoCase(toolbar, name) && (isAnyGroup || text::equalNoCase(loaded.name, group)))
        return index;
      ++index;
    }
  return -1;
}

bool Toolbars::isVisible(int index) const {
  const auto toolbar = at(index);
  return toolbar && toolbar->isVisible;
}

void Toolbars::show(int index, bool visible) {
  auto toolbar = at(index);
  if (!toolbar) return;
  toolbar->isVisible = visible;
  keepPlace(*toolbar);
}

void Toolbars::floatAt(const wchar_t* name, int x, int y, int rows) {
  if (const auto toolbar = at(find(nullptr, name)))
    keepPlace({toolbar->group, toolbar->name, true, 0, x, y, rows});
}

void Toolbars::dock(int index, int side, int x, int y, int) {
  if (const auto toolbar = at(index)) keepPlace({toolbar->group, toolbar->name, true, side, x, y, 1});
}
