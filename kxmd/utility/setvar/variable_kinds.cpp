#include "utility/setvar/variable_kinds.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

constexpr const wchar_t* kAngles[] = {L"ANGBASE",  L"DIMJOGANG", L"FACETERDEVNORMAL", L"GFANG",
                                      L"HPANG",    L"LASTANGLE", L"LOFTANG1",         L"LOFTANG2",
                                      L"POLARANG", L"TEXTANGLE", L"VIEWTWIST"};
constexpr const wchar_t* kOrientations[] = {L"CHAMFERD", L"NORTHDIRECTION", L"SNAPANG", L"UCSAXISANG"};
// Fields have a shorter list of their own.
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

template <typename Names>
bool has(const Names& names, std::wstring_view name) {
  return std::any_of(std::begin(names), std::end(names),
                     [&](const wchar_t* known) { return text::equalNoCase(known, name); });
}

}  // namespace

bool isAngleVariable(std::wstring_view name) { return has(kAngles, name); }
bool isOrientationVariable(std::wstring_view name) { return has(kOrientations, name); }
bool isSwitchVariable(std::wstring_view name) { return has(kSwitches, name); }
bool isBlockVariable(std::wstring_view name) { return has(kBlocks, name); }
bool hasFixedPrecision(std::wstring_view name) { return has(kFixed, name); }
bool takesDotForNone(std::wstring_view name) { return has(kDotIsNone, name) || keepsDot(name); }
bool keepsDot(std::wstring_view name) { return has(kKeepDot, name); }

const KnownRange* knownIntRange(std::wstring_view name) {
  const auto* found = std::find_if(std::begin(kRanges), std::end(kRanges), [&](const KnownRange& range) {
    return text::equalNoCase(range.name, name);
  });
  return found == std::end(kRanges) ? nullptr : found;
}
