#include "utility/setvar/variable_kinds.h"

#include <algorithm>

#include "strings/one_of.h"

namespace {

constexpr const wchar_t* kAngles[] = {L"ANGBASE",  L"DIMJOGANG", L"FACETERDEVNORMAL", L"GFANG",
                                      L"HPANG",    L"LASTANGLE", L"LOFTANG1",         L"LOFTANG2",
                                      L"POLARANG", L"TEXTANGLE", L"VIEWTWIST"};
constexpr const wchar_t* kOrientations[] = {L"CHAMFERD", L"NORTHDIRECTION", L"SNAPANG", L"UCSAXISANG"};
constexpr const wchar_t* kSwitches[] = {L"DIMALT",
                                        L"DIMASO",
                                        L"DIMFXLON",
                                        L"DIMLIM",
                                        L"DIMSAH",
                                        L"DIMSD1",
                                        L"DIMSD2",
                                        L"DIMSE1",
                                        L"DIMSE2",
                                        L"DIMSHO",
                                        L"DIMSOXD",
                                        L"DIMTIH",
                                        L"DIMTIX",
                                        L"DIMTOFL",
                                        L"DIMTOH",
                                        L"DIMTOL",
                                        L"DIMUPT",
                                        L"HIDETEXT",
                                        L"INTERSECTIONDISPLAY",
                                        L"LWDISPLAY",
                                        L"WMFBKGND",
                                        L"WMFFOREGND",
                                        L"HANDLES",
                                        L"BLIPMODE",
                                        L"MTEXTAUTOSTACK"};
constexpr const wchar_t* kBlocks[] = {L"DIMBLK", L"DIMBLK1", L"DIMBLK2", L"DIMLDRBLK"};
constexpr const wchar_t* kFixed[] = {L"DIMTVP", L"DIMTFAC", L"DIMLFAC", L"DIMALTF"};
constexpr const wchar_t* kKeepDot[] = {L"DIMLTEX1", L"DIMLTEX2", L"DIMLTYPE", L"PUCSBASE"};
constexpr const wchar_t* kDotIsNone[] = {L"ACTRECPATH",    L"DCTCUST",     L"DCTMAIN",     L"DIMAPOST",
                                         L"DIMPOST",       L"DRAGVS",      L"FONTALT",     L"FONTMAP",
                                         L"HYPERLINKBASE", L"INSNAME",     L"LOGFILEPATH", L"MODEMACRO",
                                         L"MTEXTED",       L"MTJIGSTRING", L"POLARADDANG", L"PROJECTNAME",
                                         L"SAVEFILEPATH",  L"SHPNAME",     L"XLOADPATH"};

constexpr KnownRange kRanges[] = {
    {L"PSQUALITY", -32768, 32767}, {L"LOFTPARAM", 0, 15}, {L"LIGHTGLYPHDISPLAY", 0, 1}, {L"FRAME", 0, 3}};

}  // namespace

bool isAngleVariable(std::wstring_view name) { return text::isOneOf(name, kAngles); }
bool isOrientationVariable(std::wstring_view name) { return text::isOneOf(name, kOrientations); }
bool isSwitchVariable(std::wstring_view name) { return text::isOneOf(name, kSwitches); }
bool isBlockVariable(std::wstring_view name) { return text::isOneOf(name, kBlocks); }
bool hasFixedPrecision(std::wstring_view name) { return text::isOneOf(name, kFixed); }
bool takesDotForNone(std::wstring_view name) { return text::isOneOf(name, kDotIsNone) || keepsDot(name); }
bool keepsDot(std::wstring_view name) { return text::isOneOf(name, kKeepDot); }

const KnownRange* knownIntRange(std::wstring_view name) {
  const auto* found = std::find_if(std::begin(kRanges), std::end(kRanges), [&](const KnownRange& range) {
    return text::equalNoCase(range.name, name);
  });
  return found == std::end(kRanges) ? nullptr : found;
}
