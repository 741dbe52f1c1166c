#include "clipboard/copy/copy_commands.h"
#include "clipboard/drop/drop_geometry.h"
#include "clipboard/ole/insert_object.h"
#include "clipboard/ole/ole_commands.h"
#include "clipboard/paste/paste_commands.h"
#include "fields/field_command.h"
#include "fields/update_fields.h"
#include "frame/command_record.h"
#include "kxcore/command_stack.h"
#include "maintenance/add_selected/add_selected.h"
#include "maintenance/comparison/ocmp.h"
#include "maintenance/layouts/chspace.h"
#include "maintenance/layouts/export_layout.h"
#include "maintenance/purge/purge.h"
#include "maintenance/references/refedit.h"
#include "options/options_commands.h"
#include "session/about/about.h"
#include "session/applications/appload.h"
#include "session/applications/netload.h"
#include "session/applications/qlx.h"
#include "session/audit.h"
#include "session/closing.h"
#include "session/display.h"
#include "session/documents.h"
#include "session/hatch_to_back.h"
#include "session/help.h"
#include "session/magnifier.h"
#include "session/scripts.h"
#include "session/security/security.h"
#include "session/text_window.h"
#include "session/undo.h"
#include "session/vba/vba_commands.h"
#include "session/web_links.h"
#include "session/windows.h"
#include "slide/slide_commands.h"
#include "text/commands/attribute_edit.h"
#include "text/commands/ddedit.h"
#include "text/commands/mtext_command.h"
#include "text/commands/text_command.h"
#include "utility/customisation/menu_commands.h"
#include "utility/explode_text.h"
#include "utility/nudge.h"
#include "utility/object_isolation.h"
#include "utility/select_all.h"
#include "utility/setvar/setvar.h"
#include "utility/toolbars/toolbar_commands.h"
#include "utility/tray/performance_settings.h"
#include "utility/undefine.h"
#include "view/dview/dview_command.h"
#include "view/orbit_commands.h"
#include "view/pan_command.h"
#include "view/realtime.h"
#include "view/view_cube.h"
#include "view/vports/vports_command.h"
#include "view/zoom.h"

namespace {

using namespace KxCommandFlags;

constexpr std::uint32_t kNone = CommandRecord::kNoLocalName;
constexpr int kMost = kUsual | kUsualAlone;

// The host lists the commands in this order.
// clang-format off
CommandRecord commands[] = {
    {L"KSTX",          L"APPLOAD",                nullptr,         64639, cmdAppload,             kDoneOnce | kMost},
    {L"KSTX",          L"ABOUT",                  nullptr,         64501, cmdAbout,               kTransparent},
    {L"KSTX",          L"PRODUCTINFO",            nullptr,         64502, cmdProductinfo,         kTransparent | kDoneOnce},
    {L"KSTX",          L"ADDSELECTED",            nullptr,         64665, cmdAddSelected,         kTakesChoice | kKeepsChoice | kMost},
    {L"KSTX",          L"AUDIT",                  nullptr,         64503, cmdAudit,               kDoneOnce | kMost},
    {L"KSTX",          L"CLOSE",                  nullptr,         64504, cmdClose,               kDoneOnce | kMost},
    {L"KSTX",          L"drawingrecovery",        nullptr,         64505, cmdDrawingrecovery,     kDoneOnce | kMost},
    {L"KSTX",          L"drawingrecoveryhide",    nullptr,         64506, cmdDrawingrecoveryhide, kDoneOnce | kMost},
    {L"KSTX",          L"EXPORTLAYOUT",           nullptr,         64507, cmdExportLayout,        kOnlyInLayouts},
    {L"KSTX",          L"HELP",                   nullptr,         64508, cmdHelp,                kTransparent | kDoneOnce | kMost},
    {L"KSTX",          L"?",                      nullptr,         64509, cmdHelp,                kTransparent | kDoneOnce | kMost},
    {L"KSTX",          L"LAYOUT_CONTROL",         nullptr,         64510, cmdLayoutControl,       kDoneOnce | kNotInHistory | kUsual},
    {L"KSTX",          L"MULTIPLE",               nullptr,         64666, cmdMultiple,            kDoneOnce | kMost},
    {L"KSTX",          L"NETLOAD",                nullptr,         64648, cmdNetload,             0},
    {L"KSTX",          L"NEW",                    nullptr,         64511, cmdNew,                 kDoneOnce | kUsual},
    {L"KSTX",          L"QNEW",                   nullptr,         64512, cmdQnew,                kDoneOnce | kMost},
    {L"KSTX",          L"open",                   nullptr,         64513, cmdOpen,                kDoneOnce | kMost},
    {L"KSTX",          L"dxfin",                  nullptr,         64514, cmdDxfin,               kDoneOnce | kMost},
    {L"KSTX",          L"recover",                nullptr,         64515, cmdRecover,             kDoneOnce | kMost},
    {L"KSTX",          L"fileopen",               nullptr,         64695, cmdFileopen,            kDoneOnce | kOfProgram | kMost},
    {L"KSTX",          L"end",                    nullptr,         64696, cmdEnd,                 kDoneOnce | kMost},
    {L"KSTX",          L"PURGE",                  nullptr,         64516, cmdPurge,               kNotInBlockEditor | kMost},
    {L"KSTX",          L"-PURGE",                 nullptr,         64517, cmdPurgeCommandLine,    kNotInBlockEditor | kMost},
    {L"KSTX",          L"CLOSEALL",               nullptr,         64519, cmdCloseall,            kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"QUIT",                   nullptr,         64518, cmdQuit,                kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"CLOSEOTHERS",            nullptr,         64520, cmdCloseothers,         kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"REFEDIT",                nullptr,         64521, cmdRefEdit,             kTakesChoice | kKeepsChoice | kDoneOnce | kNotInBlockEditor},
    {L"KSTX",          L"-REFEDIT",               nullptr,         64522, cmdRefEditCommandLine,  kTakesChoice | kKeepsChoice | kDoneOnce | kNotInBlockEditor},
    {L"KSTX",          L"REFSET",                 nullptr,         64523, cmdRefSet,              kTakesChoice},
    {L"KSTX",          L"REFCLOSE",               nullptr,         64524, cmdRefClose,            kDoneOnce},
    {L"KSTX",          L"SAVE",                   nullptr,         64526, cmdSave,                kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"QSAVE",                  nullptr,         64527, cmdQsave,               kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"SAVEAS",                 nullptr,         64528, cmdSaveas,              kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"DXFOUT",                 nullptr,         64529, cmdDxfout,              kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"SAVEALL",                nullptr,         64663, cmdSaveall,             kDoneOnce | kNotInBlockEditor | kMost},
    {L"KSTX",          L"SCRIPT",                 nullptr,         64530, cmdScript,              kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"RSCRIPT",                nullptr,         64531, cmdRscript,             kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"DELAY",                  nullptr,         64532, cmdDelay,               kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"RESUME",                 nullptr,         64533, cmdResume,              kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"VRZSK",                  nullptr,         64669, cmdVrzsk,               kTransparent | kDoneOnce | kNotInHistory},
    {L"KSTX",          L"XOPEN",                  nullptr,         64535, cmdXopen,               kTakesChoice | kDoneOnce | kMost},
    {L"KSTX",          L"GRAPHICSCONFIG",         nullptr,         64697, cmdGraphicsconfig,      kDoneOnce},
    {L"KSTX",          L"QLX",                    nullptr,         64540, cmdQlx,                 kDoneOnce | kMost},
    {L"KSTX",          L"ARX",                    nullptr,         64541, cmdArx,                 kDoneOnce | kMost},
    {L"KSTX",          L"CHSPACE",                nullptr,         64542, cmdChspace,             kTakesChoice | kOnlyInLayouts},
    {L"KSTX",          L"DROPGEOM",               nullptr,         64543, cmdDropgeom,            kTakesChoice | kNotInHistory | kUsual},
    {L"KSTX",          L"EXPLODETEXT",            nullptr,         64544, cmdExplodeText,         kTakesChoice | kMost},
    {L"KSTX",          L"HATCHTOBACK",            nullptr,         64660, cmdHatchtoback,         kDoneOnce | kMost},
    {L"KSTX",          L"Magnifier",              nullptr,         64545, cmdMagnifier,           kTransparent | kNoOwnStep},
    {L"KSTX",          L"MENU",                   nullptr,         64546, cmdMenu,                0},
    {L"KSTX",          L"MENULOAD",               nullptr,         64547, cmdMenuLoad,            0},
    {L"KSTX",          L"MENUUNLOAD",             nullptr,         64548, cmdMenuUnload,          0},
    {L"KSTX",          L"CUILOAD",                nullptr,         64549, cmdMenuLoad,            0},
    {L"KSTX",          L"CUIUNLOAD",              nullptr,         64550, cmdMenuUnload,          0},
    {L"KSTX",          L"REINIT",                 nullptr,         64551, cmdReinit,              0},
    {L"KSTX",          L"AI_VIEWPORTS_ALERT",     nullptr,         64552, cmdAiViewportsAlert,    kTransparent},
    {L"KSTX",          L"K::MNLOAD",              nullptr,         64553, cmdMnLoad,              kTransparent | kNotInHistory},
    {L"KSTX",          L"NUDGE",                  nullptr,         64668, cmdNudge,               kTakesChoice | kKeepsChoice | kNoOwnStep | kNotInHistory | kMost},
    {L"KSTX",          L"INSERTOBJ",              nullptr,         64554, cmdInsertobj,           kDoneOnce | kMost},
    {L"KSTX",          L"OLESOPEN",               L"OLEOPEN",      64555, cmdOlesopen,            kTakesChoice | kKeepsChoice | kDoneOnce | kMost},
    {L"KSTX",          L"OLESCALE",               nullptr,         64556, cmdOlescale,            kTakesChoice | kKeepsChoice | kDoneOnce | kMost},
    {L"KSTX",          L"OLERESET",               nullptr,         64557, cmdOlereset,            kTakesChoice | kKeepsChoice | kDoneOnce | kMost},
    {L"KSTX",          L"OLECONVERT",             nullptr,         64558, cmdOleconvert,          kTakesChoice | kKeepsChoice | kDoneOnce | kMost},
    {L"KSTX",          L"OLELINKS",               nullptr,         64649, cmdOlelinks,            kTakesChoice | kDoneOnce | kMost},
    {L"KSTX",          L"PASTECLIP",              nullptr,         64559, cmdPasteclip,           kMost},
    {L"KSTX",          L"PASTEBLOCK",             nullptr,         64560, cmdPasteblock,          kMost},
    {L"KSTX",          L"PASTEORIG",              nullptr,         64561, cmdPasteorig,           kMost},
    {L"KSTX",          L"PASTESPEC",              nullptr,         64562, cmdPastespec,           kMost},
    {L"KSTX",          L"TEXTSCR",                nullptr,         64563, cmdTextscr,             kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"GRAPHSCR",               nullptr,         64564, cmdGraphscr,            kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"COPYHIST",               nullptr,         64565, cmdCopyhist,            kDoneOnce | kUsual},
    {L"KSTX",          L"LOGFILEON",              nullptr,         64566, cmdLogfileon,           kDoneOnce | kUsual},
    {L"KSTX",          L"LOGFILEOFF",             nullptr,         64567, cmdLogfileoff,          kDoneOnce | kUsual},
    {L"KSTX",          L"COMMANDLINE",            nullptr,         64568, cmdCommandline,         kDoneOnce | kUsual},
    {L"KSTX",          L"COMMANDLINEHIDE",        nullptr,         64569, cmdCommandlinehide,     kDoneOnce | kUsual},
    {L"KSTX",          L"COPYCLIP",               nullptr,         64570, cmdCopyclip,            kTakesChoice | kKeepsChoice | kMost},
    {L"KSTX",          L"CUTCLIP",                nullptr,         64571, cmdCutclip,             kTakesChoice | kMost},
    {L"KSTX",          L"COPYBASE",               nullptr,         64572, cmdCopybase,            kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"COPYLINK",               nullptr,         64573, cmdCopylink,            kNotInBlockEditor | kUsual},
    {L"KSTX",          L"OOPS",                   nullptr,         64574, cmdOops,                kDoneOnce | kMost},
    {L"KSTX",          L"UNDELETE",               nullptr,         64575, cmdOops,                kDoneOnce | kMost},
    {L"KSTX",          L"ai_selall",              nullptr,         64576, cmdAiSelAll,            kTakesChoice | kKeepsChoice | kDoneOnce | kMost},
    {L"KSTX",          L"SETVAR",                 nullptr,         64577, cmdSetvar,              kTransparent | kUsual},
    {L"KSTX",          L"UNDEFINE",               nullptr,         64578, cmdUndefine,            kDoneOnce | kMost},
    {L"KSTX",          L"REDEFINE",               nullptr,         64579, cmdRedefine,            kDoneOnce | kMost},
    {L"KSTX",          L"FIELD",                  nullptr,         64580, cmdField,               kMost},
    {L"KSTX",          L"UPDATEFIELD",            nullptr,         64581, cmdUpdatefield,         kTakesChoice | kMost},
    {L"KSTX",          L"DVIEW",                  nullptr,         63259, cmdDview,               kTakesChoice | kKeepsChoice | kNotOnPaper | kUsual},
    {L"KSTX",          L"NAVVCUBE",               nullptr,         64690, cmdNavVCube,            kTransparent | kUsual},
    {L"KSTX",          L"3DORBIT",                nullptr,         64583, cmd3dOrbit,             kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DFORBIT",               nullptr,         64584, cmd3dFOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DCORBIT",               nullptr,         64585, cmd3dCOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DXORBIT",               nullptr,         64586, cmd3dXOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DYORBIT",               nullptr,         64587, cmd3dYOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DZORBIT",               nullptr,         64588, cmd3dZOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"RTROT",                  nullptr,         64589, cmd3dOrbit,             kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"RTROTX",                 nullptr,         64590, cmd3dXOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"RTROTY",                 nullptr,         64591, cmd3dYOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"RTROTZ",                 nullptr,         64592, cmd3dZOrbit,            kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DORBITCTR",             nullptr,         64593, cmd3dOrbitCtr,          kTransparent | kTakesChoice | kKeepsChoice | kUsual},
    {L"KSTX",          L"3DORBITTRANSPARENT",     nullptr,         64594, cmd3dOrbitTransparent,  kTransparent | kTakesChoice | kKeepsChoice | kNotInHistory | kUsual},
    {L"KSTX",          L"PAN",                    nullptr,         64595, cmdPan,                 kTransparent | kUsual},
    {L"KSTX",          L"-PAN",                   nullptr,         64596, cmdPanCommandLine,      kTransparent | kUsual},
    {L"KSTX",          L"RTPAN",                  nullptr,         64597, cmdRtPan,               kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"REDRAW",                 nullptr,         64598, cmdRedraw,              kTransparent | kKeepsChoice | kUsual},
    {L"KSTX",          L"REDRAWALL",              nullptr,         64599, cmdRedrawall,           kTransparent | kKeepsChoice | kUsual},
    {L"KSTX",          L"REGEN",                  nullptr,         64600, cmdRegen,               kKeepsChoice | kDoneOnce | kUsual},
    {L"KSTX",          L"REGENALL",               nullptr,         64601, cmdRegenall,            kKeepsChoice | kDoneOnce | kUsual},
    {L"KSTX",          L"REGENAUTO",              nullptr,         64602, cmdRegenauto,           kTransparent | kUsual},
    {L"KSTX",          L"SHADE",                  nullptr,         64500, cmdShade,               kTransparent | kNotOnPaper | kNotInBlockEditor | kUsual},
    {L"KSTX",          L"ZOOM",                   nullptr,         64603, cmdZoom,                kTransparent | kTakesChoice | kUsual},
    {L"KSTX",          L"RTZOOM",                 nullptr,         64604, cmdRtZoom,              kTransparent | kDoneOnce | kUsual},
    {L"KSTX",          L"CLEANSCREENON",          nullptr,         64612, cmdCleanscreenon,       kDoneOnce | kMost},
    {L"KSTX",          L"CLEANSCREENOFF",         nullptr,         64613, cmdCleanscreenoff,      kDoneOnce | kMost},
    {L"KSTX",          L"FEATURES",               nullptr,         kNone, cmdFeatures,            kNoOwnStep | kOfProgram | kNotInBlockEditor | kUsual},
    {L"KXSELECTION",   L"ISOLATEOBJECTS",         nullptr,         64616, cmdIsolateObjects,      kTransparent | kTakesChoice | kNotInBlockEditor | kUsual},
    {L"KXSELECTION",   L"HIDEOBJECTS",            nullptr,         64617, cmdHideObjects,         kTransparent | kTakesChoice | kNotInBlockEditor | kUsual},
    {L"KXSELECTION",   L"UNISOLATEOBJECTS",       nullptr,         64618, cmdUnisolateObjects,    kTransparent | kTakesChoice | kNotInBlockEditor | kUsual},
    {L"KSTX",          L"MSLIDE",                 nullptr,         64619, cmdMslide,              kMost},
    {L"KSTX",          L"MSNAPSHOT",              nullptr,         64620, cmdMsnapshot,           kMost},
    {L"KSTX",          L"VSLIDE",                 nullptr,         64621, cmdVslide,              kMost},
    {L"KSTX",          L"VSNAPSHOT",              nullptr,         64622, cmdVsnapshot,           kMost},
    {L"KSTX",          L"SYSWINDOWS",             nullptr,         64623, cmdSyswindows,          kUsual},
    {L"KSTX",          L"WCASCADE",               nullptr,         64624, cmdWcascade,            kUsual},
    {L"KSTX",          L"WHTILE",                 nullptr,         64625, cmdWhtile,              kUsual},
    {L"KSTX",          L"WIARRANGE",              nullptr,         64626, cmdWiarrange,           kUsual},
    {L"KSTX",          L"WVTILE",                 nullptr,         64627, cmdWvtile,              kUsual},
    {L"KSTX",          L"-TOOLBAR",               nullptr,         64628, cmdToolbarCommandLine,  kDoneOnce | kMost},
    {L"KSTX",          L"TOOLBAR",                nullptr,         64629, cmdToolbar,             kDoneOnce | kMost},
    {L"KSTX",          L"TBCONFIG",               nullptr,         64630, cmdToolbar,             kDoneOnce | kMost},
    {L"KSTX",          L"TRAYSETTINGS",           nullptr,         64631, cmdTraysettings,        kDoneOnce | kMost},
    {L"KSTX",          L"WINDOWMANAGER",          nullptr,         64632, cmdWindowmanager,       kNoOwnStep | kOfProgram | kUsual},
    {L"KSTX",          L"MTEXT",                  nullptr,         64605, cmdMtext,               kTakesChoice | kMost},
    {L"KSTX",          L"-MTEXT",                 nullptr,         64606, cmdMtextCommandLine,    kTakesChoice | kMost},
    {L"KSTX",          L"TEXT",                   nullptr,         64607, cmdText,                kDoneOnce | kMost},
    {L"KSTX",          L"-TEXT",                  nullptr,         64608, cmdTextCommandLine,     kDoneOnce | kMost},
    {L"KSTX",          L"DTEXT",                  nullptr,         64661, cmdText,                kDoneOnce | kMost},
    {L"KSTX",          L"MTEDIT",                 nullptr,         64609, cmdMtedit,              kTakesChoice | kDoneOnce | kMost},
    {L"KSTX",          L"DDEDIT",                 nullptr,         64610, cmdDdedit,              kTakesChoice | kDoneOnce | kMost},
    {L"KSTX",          L"TEXTEDIT",               nullptr,         64611, cmdTextedit,            kTakesChoice | kDoneOnce | kMost},
    {L"KSTX",          L"ATTIPEDIT",              nullptr,         64680, cmdAttipedit,           kTakesChoice | kDoneOnce | kMost},
    {L"KSTX",          L"OCMP",                   nullptr,         64659, cmdOcmp,                kUsual},
    {L"KSTX",          L"OPTIONS",                nullptr,         64636, cmdOptions,             kDoneOnce | kUsual},
    {L"KSTX",          L"+OPTIONS",               nullptr,         64637, cmdOptionsTab,          kDoneOnce | kUsual},
    {L"KSTX",          L"CONFIG",                 nullptr,         64638, cmdConfig,              kDoneOnce | kUsual},
    {L"KSTX",          L"SECURITY",               nullptr,         64664, cmdSecurity,            kUsual},
    {L"KSTX",          L"MREDO",                  nullptr,         64536, cmdMredo,               kNoOwnStep | kMost},
    {L"KSTX",          L"REDO",                   nullptr,         64537, cmdRedo,                kNoOwnStep | kMost},
    {L"KSTX",          L"U",                      nullptr,         64538, cmdU,                   kNoOwnStep | kDoneOnce | kMost},
    {L"KSTX",          L"UNDO",                   nullptr,         64539, cmdUndo,                kNoOwnStep | kMost},
    {L"KSTXVBA",       L"_VBAMAN",                L"VBAMAN",       64640, cmdVbaman,              kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA",       L"_VBARUN",                L"VBARUN",       64641, cmdVbarun,              kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA",       L"-VBARUN",                nullptr,         64642, cmdVbarunCli,           kDoneOnce | kOfProgram | kMost},
    {L"KSTXVBA",       L"_VBALOAD",               L"VBALOAD",      64643, cmdVbaload,             kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA",       L"-VBALOAD",               nullptr,         64644, cmdVbaloadCli,          kDoneOnce | kOfProgram | kMost},
    {L"KSTXVBA",       L"_VBAIDE",                L"VBAIDE",       64645, cmdVbaide,              kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA",       L"_VBASTMT",               L"VBASTMT",      64646, cmdVbastmt,             kDoneOnce | kOfProgram | kMost},
    {L"KSTXVBA",       L"_VBAUNLOAD",             L"VBAUNLOAD",    64647, cmdVbaunload,           kDoneOnce | kMost},
    {L"KSTXVBA",       L"_VBANEW",                L"VBANEW",       64662, cmdVbanew,              kDoneOnce | kMost},
    {L"KSTXVBA_ALIAS", L"_VBAMAN",                L"VBAMAN",       kNone, cmdVbaman,              kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA_ALIAS", L"_VBARUN",                L"VBARUN",       kNone, cmdVbarun,              kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA_ALIAS", L"-VBARUN",                nullptr,         kNone, cmdVbarunCli,           kDoneOnce | kOfProgram | kMost},
    {L"KSTXVBA_ALIAS", L"_VBALOAD",               L"VBALOAD",      kNone, cmdVbaload,             kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA_ALIAS", L"-VBALOAD",               nullptr,         kNone, cmdVbaloadCli,          kDoneOnce | kOfProgram | kMost},
    {L"KSTXVBA_ALIAS", L"_VBAIDE",                L"VBAIDE",       kNone, cmdVbaide,              kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor},
    {L"KSTXVBA_ALIAS", L"_VBASTMT",               L"VBASTMT",      kNone, cmdVbastmt,             kDoneOnce | kOfProgram | kMost},
    {L"KSTXVBA_ALIAS", L"_VBAUNLOAD",             L"VBAUNLOAD",    kNone, cmdVbaunload,           kDoneOnce | kMost},
    {L"KSTXVBA_ALIAS", L"_VBANEW",                L"VBANEW",       kNone, cmdVbanew,              kDoneOnce | kMost},
    {L"KSTXVBA_ALIAS", L"_VBACOMPATIBLE",         L"VBACOMPATIBLE", kNone, cmdVbacompatible,      kDoneOnce | kMost},
    {L"KSTX",          L"-VPORTS",                nullptr,         64633, cmdVportsCommandLine,   kNotInBlockEditor | kMost},
    {L"KSTX",          L"VPORTS",                 nullptr,         64634, cmdVports,              kNotInBlockEditor | kMost},
    {L"KSTX",          L"+VPORTS",                nullptr,         64635, cmdVportsTab,           kNotInBlockEditor | kMost},
};
// clang-format on

}  // namespace
