#include "host/frame/command_font.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"

namespace {
constexpr const wchar_t *kSection = L"Command Line Windows", *kName = L"FontName", *kHeight = L"FontHeight",
                        *kWeight = L"FontWeight", *kItalic = L"FontItalic";
}

LOGFONTW CommandFont::read() const {
  const CVrProfileValues& profile = Host::current().system.profileValues;
  KxString name = L"Consolas";
  int height = -13, weight = FW_NORMAL, italic = 0;
  profile.readString(kSection, kName, name);
  profile.readInt(kSection, kHeight, height);
  profile.readInt(kSection, kWeight, weight);
  profile.readInt(kSection, kItalic, italic);
  LOGFONTW font{.lfHeight = height, .lfWeight = weight, .lfItalic = italic != 0};
  const std::wstring_view shown = name.view().substr(0, std::size(font.lfFaceName) - 1);
  std::copy(shown.begin(), shown.end(), font.lfFaceName);
  return font;
}

void CommandFont::write(const LOGFONTW& font) const {
  CVrProfileValues& profile = Host::current().system.profileValues;
  profile.writeString(kSection, kName, font.lfFaceName);
  profile.writeInt(kSection, kHeight, font.lfHeight);
  profile.writeInt(kSection, kWeight, font.lfWeight);
  profile.writeInt(kSection, kItalic, font.lfItalic);
}
