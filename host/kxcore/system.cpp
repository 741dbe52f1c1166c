/*
 * Leads programs from CVrSystem::instance to the services of the host. HostSystem owns few of
 * them: managers, applications and loaders are parts of Host, whose addresses it returns. Editors
 * and named objects come from outside; they are held as bare pointers and booked in the ledger
 * while they are in place.
 */
#include "host/kxcore/system.h"

#include "host/applications/applications.h"
#include "host/frame/ui_manager.h"
#include "host/host.h"
#include "host/kxdb/layout_manager.h"
#include "host/profiles/profile_manager.h"
#include "host/text/fonts.h"
#include "kxcore/slide_service.h"
#include "kxcore/table_editor.h"
#include "kxcore/text_editor.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

COLORREF HostUi::interfaceColor(int number) const {
  constexpr int kTipBackground = 83;
  // Only the background of tips has a colour of its own, a light yellow; every other number gives
  // black.
  return number == kTipBackground ? RGB(255, 255, 225) : RGB(0, 0, 0);
}

void HostUi::setAccelerated(bool on) {
  Machine::current().calls.add(L"setAccelerated", L"%d", on);
  accelerated = on;
}
void HostUi::setAccelerationAtStart(int value) {
  // Only recorded: unlike its neighbours, this setter changes no state here.
  Machine::current().calls.add(L"setAccelerationAtStart", L"%d", value);
}
void HostUi::setDrawsFinely(bool on) {
  Machine::current().calls.add(L"setDrawsFinely", L"%d", on);
  fine = on;
}

CVrUnknown::~CVrUnknown() = default;
CVrAppInfo::~CVrAppInfo() = default;
CVrNamedObjects::~CVrNamedObjects() = default;
CVrNamedCallbacks::~CVrNamedCallbacks() = default;
CVrFontServices::~CVrFontServices() = default;
CVrHostUi::~CVrHostUi() = default;
CVrTextEditor::~CVrTextEditor() = default;
CVrSlide::~CVrSlide() = default;
CVrSystem::~CVrSystem() = default;

// A setting of the user's; without it he does.
bool AppInfo::allowsAdvertisements() const {
  int allows = 1;
  ProfileValues().readInt(L"General", L"AllowAdvertisements", allows);
  return allows != 0;
}

CVrSystem* CVrSystem::instance() {
  Host* host = Host::find();
  // Callers must expect null, both when there is no host and when its system is marked as missing.
  return host && !host->system.missing ? &host->system : nullptr;
}

namespace {
constexpr const wchar_t* kNamedObject = L"named object";
}

void NamedObjects::add(const wchar_t* name, CVrUnknown* object) {
  // Gives back an object that already has this name; if it were just overwritten, its ledger entry
  // would stay open.
  remove(name);
  Machine::current().ledger.take(kNamedObject, object);
  objects_[name] = object;
}

CVrUnknown* NamedObjects::get(const wchar_t* name) const {
  const auto found = objects_.find(name);
  return found == objects_.end() ? nullptr : found->second;
}

void NamedObjects::remove(const wchar_t* name) {
  // extract hands over the entry itself, so the object is still known for the ledger after it has
  // left the map. An unknown name gives an empty node and nothing happens.
  if (const auto object = objects_.extract(name))
    Machine::current().ledger.give(kNamedObject, object.mapped());
}

namespace {

// Swaps the editor in place and keeps the ledger in step. Null takes the editor away: the old one
// is given back and nothing is taken. Setting the same editor again gives it back first and then
// takes it anew.
template <typename Editor>
void install(Editor*& place, Editor* editor, const wchar_t* kind) {
  if (place) Machine::current().ledger.give(kind, place);
  if (editor) Machine::current().ledger.take(kind, editor);
  place = editor;
}

}  // namespace

void HostSystem::setTextEditor(CVrTextEditor* editor) { install(textEditor_, editor, L"text editor"); }
void HostSystem::setTableEditor(CVrTableEditor* editor) { install(tableEditor_, editor, L"table editor"); }

// The table belongs to Host, so the caller mustn't delete it.
KxGiFontTable* FontServices::fontTable() { return &Host::current().fonts; }

CVrProfileManager* HostSystem::vrProfileManager() { return &Host::current().part<ProfileManager>(); }
CVrUiManager* HostSystem::vrUiManager() { return &Host::current().part<UiManager>(); }
KxDbLayoutManager* HostSystem::vrLayoutManager() { return &Host::current().part<LayoutManager>(); }
CVrApplications* HostSystem::vrApplications() { return &Host::current().applications; }
// Host keeps a pointer here, which is passed on as it is, null included.
CVrLispEngine* HostSystem::vrLispEngine() { return Host::current().lispEngine; }
CVrStartupLoaders* HostSystem::vrStartupLoaders() { return &Host::current().startupLoaders; }
