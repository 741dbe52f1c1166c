/*
 * Carries the font of the command line between the profile and a LOGFONTW, as a name, a height, a
 * weight and a slant in one section. Other members of the font aren't kept, and are zero after
 * reading.
 */
#include "host/frame/command_font.h"

#include <algorithm>

#include "host/host.h"
#include "host/kxcore/system.h"

namespace {
constexpr const wchar_t *kFontSection = L"Command Line Windows", *kName = L"FontName",
                        *kHeight = L"FontHeight", *kWeight = L"FontWeight", *kItalic = L"FontItalic";
}

LOGFONTW CommandFont::read() const {
  const CVrProfileValues& profile = Host::current().system.profileValues;
  KxString name = L"Consolas";
  // These stand for what the profile lacks. A negative height measures the letters, without the
  // space above them.
  int height = -13, weight = FW_NORMAL, italic = 0;
  profile.readString(kFontSection, kName, name);
  profile.readInt(kFontSection, kHeight, height);
  profile.readInt(kFontSection, kWeight, weight);
  profile.readInt(kFontSection, kItalic, italic);
  // Members not named here become zero, which also ends the name copied in below.
  LOGFONTW font{.lfHeight = height, .lfWeight = weight, .lfItalic = italic != 0};
  // The array has 32 places, so a longer name is cut to 31 letters and the last place stays zero.
  const std::wstring_view shown = name.view().substr(0, std::size(font.lfFaceName) - 1);
  std::copy(shown.begin(), shown.end(), font.lfFaceName);
  return font;
}

void CommandFont::write(const LOGFONTW& font) const {
  CVrProfileValues& profile = Host::current().system.profileValues;
  profile.writeString(kFontSection, kName, font.lfFaceName);
  profile.writeInt(kFontSection, kHeight, font.lfHeight);
  profile.writeInt(kFontSection, kWeight, font.lfWeight);
  profile.writeInt(kFontSection, kItalic, font.lfItalic);
}
