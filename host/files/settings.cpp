/*
 * Moves the settings between the registry of the machine and one file. A missing file is no
 * failure at loading, and one that can't be read is moved aside, so that the session can start
 * without it. A SettingsTurn takes its turn at the file, brings in what is stored there, and saves
 * changes when it ends.
 */
#include "host/files/settings.h"

#include "host/frame/ui_manager.h"
#include "host/host.h"
#include "host/profiles/profile_manager.h"
#include "kxcore/print.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"

namespace {

constexpr const wchar_t* kFile = L"C:\\settings.txt";

FileStatus save(Machine& machine) { return machine.registry.save(machine.files, kFile); }

}  // namespace

void loadSettings() {
  Machine& machine = Host::current().machine;
  const FileStatus status = machine.registry.load(machine.files, kFile);
  // Comes after the loading, even a failed one, and before the interface, which takes its menus
  // from the profile.
  Host::current().part<ProfileManager>().useKeptProfile();
  Host::current().part<UiManager>();  // with the menus of the profile
  if (status == FileStatus::Ok || status == FileStatus::NotFound) return;
  std::wstring kept = machine.files.freeName(L"C:\\damaged settings.txt");
  // If it can't be moved, the message names the place where it still lies.
  if (machine.files.move(kFile, kept) != FileStatus::Ok) kept = kFile;
  kxedAlert(text::format(L"Your settings can't be read, and start afresh. The old ones are kept in %s.",
                         machine.files.shown(kept))
                .c_str());
}

void saveSettings() {
  Machine& machine = Host::current().machine;
  if (save(machine) != FileStatus::Ok)
    kxedAlert(text::format(L"Your settings can't be saved in %s.", machine.files.shown(kFile)).c_str());
}

void keepSettings() {
  Machine& machine = Host::current().machine;
  // Without changes the file isn't touched.
  if (machine.registry.isModified()) save(machine);
}

void takeStoredSettings() {
  Machine& machine = Host::current().machine;
  machine.registry.takeStored(machine.files, kFile);
}

// The turn is taken before the body runs, so nobody who takes turns can save between this reading
// and the saving at the end.
SettingsTurn::SettingsTurn() : turn_(Host::current().machine.files.real(kFile)) { takeStoredSettings(); }
