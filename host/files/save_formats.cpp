/*
 * Answers which formats a drawing can be saved in, by looking their codes up in one table. A code
 * that isn't in the table gives an empty description or extension, and no error. The default
 * format goes into the profile and isn't compared with the table.
 */
#include "host/files/save_formats.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"

KxApSaveFormats::~KxApSaveFormats() = default;

KxApSaveFormats& kxapSaveFormats() { return Host::current().part<SaveFormats>(); }

void SaveFormats::formats(KxArray<std::uint32_t>& codes) const {
  for (const Format& format : all) codes.append(format.code);
}

const SaveFormats::Format* SaveFormats::find(std::uint32_t code) const {
  const auto found =
      std::find_if(all.begin(), all.end(), [&](const Format& format) { return format.code == code; });
  // Points into the vector, so it holds only until the table changes.
  return found == all.end() ? nullptr : &*found;
}

KxString SaveFormats::description(std::uint32_t code) const {
  const Format* format = find(code);
  // Only the description passes through the modules' captions; the extension is given as it
  // stands.
  return format ? Machine::current().modules.caption(format->description.c_str()) : L"";
}

KxString SaveFormats::extension(std::uint32_t code) const {
  const Format* format = find(code);
  return format ? format->extension : KxString();
}

void SaveFormats::setDefaultFormat(std::uint32_t code) {
  Host::current().system.profileValues.writeInt(L"General", L"DefaultFormatForSave", static_cast<int>(code));
}
