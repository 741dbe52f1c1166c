#include "clipboard/copy/copy_commands.h"
#include "clipboard/drop/drop_geometry.h"
#include "clipboard/ole/insert_object.h"
#include "clipboard/ole/ole_commands.h"
#include "clipboard/paste/paste_commands.h"
#include "fields/field_command.h"
#include "fields/update_fields.h"
#include "frame/command_record.h"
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

constexpr std::uint32_t kNone = CommandRecord::kNoLocalName;

// The host lists the commands in this order.
// clang-format off
CommandRecord commands[] = {
    {L"KSTX",          L"APPLOAD",                nullptr,         64639, 0x410010,  cmdAppload},
    {L"KSTX",          L"ABOUT",                  nullptr,         64501, 0x1,       cmdAbout},
    {L"KSTX",          L"PRODUCTINFO",            nullptr,         64502, 0x11,      cmdProductinfo},
    {L"KSTX",          L"ADDSELECTED",            nullptr,         64665, 0x410006,  cmdAddSelected},
    {L"KSTX",          L"AUDIT",                  nullptr,         64503, 0x410010,  cmdAudit},
    {L"KSTX",          L"CLOSE",                  nullptr,         64504, 0x410010,  cmdClose},
    {L"KSTX",          L"drawingrecovery",        nullptr,         64505, 0x410010,  cmdDrawingrecovery},
    {L"KSTX",          L"drawingrecoveryhide",    nullptr,         64506, 0x410010,  cmdDrawingrecoveryhide},
    {L"KSTX",          L"EXPORTLAYOUT",           nullptr,         64507, 0x20,      cmdExportLayout},
    {L"KSTX",          L"HELP",                   nullptr,         64508, 0x410011,  cmdHelp},
    {L"KSTX",          L"?",                      nullptr,         64509, 0x410011,  cmdHelp},
    {L"KSTX",          L"LAYOUT_CONTROL",         nullptr,         64510, 0x810010,  cmdLayoutControl},
    {L"KSTX",          L"MULTIPLE",               nullptr,         64666, 0x410010,  cmdMultiple},
    {L"KSTX",          L"NETLOAD",                nullptr,         64648, 0x0,       cmdNetload},
    {L"KSTX",          L"NEW",                    nullptr,         64511, 0x10010,   cmdNew},
    {L"KSTX",          L"QNEW",                   nullptr,         64512, 0x410010,  cmdQnew},
    {L"KSTX",          L"open",                   nullptr,         64513, 0x410010,  cmdOpen},
    {L"KSTX",          L"dxfin",                  nullptr,         64514, 0x410010,  cmdDxfin},
    {L"KSTX",          L"recover",                nullptr,         64515, 0x410010,  cmdRecover},
    {L"KSTX",          L"fileopen",               nullptr,         64695, 0x610010,  cmdFileopen},
    {L"KSTX",          L"end",                    nullptr,         64696, 0x410010,  cmdEnd},
    {L"KSTX",          L"PURGE",                  nullptr,         64516, 0x2410000, cmdPurge},
    {L"KSTX",          L"-PURGE",                 nullptr,         64517, 0x2410000, cmdPurgeCommandLine},
    {L"KSTX",          L"CLOSEALL",               nullptr,         64519, 0x2410010, cmdCloseall},
    {L"KSTX",          L"QUIT",                   nullptr,         64518, 0x2410010, cmdQuit},
    {L"KSTX",          L"CLOSEOTHERS",            nullptr,         64520, 0x2410010, cmdCloseothers},
    {L"KSTX",          L"REFEDIT",                nullptr,         64521, 0x2000016, cmdRefEdit},
    {L"KSTX",          L"-REFEDIT",               nullptr,         64522, 0x2000016, cmdRefEditCommandLine},
    {L"KSTX",          L"REFSET",                 nullptr,         64523, 0x2,       cmdRefSet},
    {L"KSTX",          L"REFCLOSE",               nullptr,         64524, 0x10,      cmdRefClose},
    {L"KSTX",          L"SAVE",                   nullptr,         64526, 0x2410010, cmdSave},
    {L"KSTX",          L"QSAVE",                  nullptr,         64527, 0x2410010, cmdQsave},
    {L"KSTX",          L"SAVEAS",                 nullptr,         64528, 0x2410010, cmdSaveas},
    {L"KSTX",          L"DXFOUT",                 nullptr,         64529, 0x2410010, cmdDxfout},
    {L"KSTX",          L"SAVEALL",                nullptr,         64663, 0x2410010, cmdSaveall},
    {L"KSTX",          L"SCRIPT",                 nullptr,         64530, 0x10011,   cmdScript},
    {L"KSTX",          L"RSCRIPT",                nullptr,         64531, 0x10011,   cmdRscript},
    {L"KSTX",          L"DELAY",                  nullptr,         64532, 0x10011,   cmdDelay},
    {L"KSTX",          L"RESUME",                 nullptr,         64533, 0x10011,   cmdResume},
    {L"KSTX",          L"VRZSK",                  nullptr,         64669, 0x800011,  cmdVrzsk},
    {L"KSTX",          L"XOPEN",                  nullptr,         64535, 0x410012,  cmdXopen},
    {L"KSTX",          L"GRAPHICSCONFIG",         nullptr,         64697, 0x10,      cmdGraphicsconfig},
    {L"KSTX",          L"QLX",                    nullptr,         64540, 0x410010,  cmdQlx},
    {L"KSTX",          L"ARX",                    nullptr,         64541, 0x410010,  cmdArx},
    {L"KSTX",          L"CHSPACE",                nullptr,         64542, 0x22,      cmdChspace},
    {L"KSTX",          L"DROPGEOM",               nullptr,         64543, 0x810002,  cmdDropgeom},
    {L"KSTX",          L"EXPLODETEXT",            nullptr,         64544, 0x410002,  cmdExplodeText},
    {L"KSTX",          L"HATCHTOBACK",            nullptr,         64660, 0x410010,  cmdHatchtoback},
    {L"KSTX",          L"Magnifier",              nullptr,         64545, 0x1000001, cmdMagnifier},
    {L"KSTX",          L"MENU",                   nullptr,         64546, 0x0,       cmdMenu},
    {L"KSTX",          L"MENULOAD",               nullptr,         64547, 0x0,       cmdMenuLoad},
    {L"KSTX",          L"MENUUNLOAD",             nullptr,         64548, 0x0,       cmdMenuUnload},
    {L"KSTX",          L"CUILOAD",                nullptr,         64549, 0x0,       cmdMenuLoad},
    {L"KSTX",          L"CUIUNLOAD",              nullptr,         64550, 0x0,       cmdMenuUnload},
    {L"KSTX",          L"REINIT",                 nullptr,         64551, 0x0,       cmdReinit},
    {L"KSTX",          L"AI_VIEWPORTS_ALERT",     nullptr,         64552, 0x1,       cmdAiViewportsAlert},
    {L"KSTX",          L"K::MNLOAD",              nullptr,         64553, 0x800001,  cmdMnLoad},
    {L"KSTX",          L"NUDGE",                  nullptr,         64668, 0x1c10006, cmdNudge},
    {L"KSTX",          L"INSERTOBJ",              nullptr,         64554, 0x410010,  cmdInsertobj},
    {L"KSTX",          L"OLESOPEN",               L"OLEOPEN",      64555, 0x410016,  cmdOlesopen},
    {L"KSTX",          L"OLESCALE",               nullptr,         64556, 0x410016,  cmdOlescale},
    {L"KSTX",          L"OLERESET",               nullptr,         64557, 0x410016,  cmdOlereset},
    {L"KSTX",          L"OLECONVERT",             nullptr,         64558, 0x410016,  cmdOleconvert},
    {L"KSTX",          L"OLELINKS",               nullptr,         64649, 0x410012,  cmdOlelinks},
    {L"KSTX",          L"PASTECLIP",              nullptr,         64559, 0x410000,  cmdPasteclip},
    {L"KSTX",          L"PASTEBLOCK",             nullptr,         64560, 0x410000,  cmdPasteblock},
    {L"KSTX",          L"PASTEORIG",              nullptr,         64561, 0x410000,  cmdPasteorig},
    {L"KSTX",          L"PASTESPEC",              nullptr,         64562, 0x410000,  cmdPastespec},
    {L"KSTX",          L"TEXTSCR",                nullptr,         64563, 0x10011,   cmdTextscr},
    {L"KSTX",          L"GRAPHSCR",               nullptr,         64564, 0x10011,   cmdGraphscr},
    {L"KSTX",          L"COPYHIST",               nullptr,         64565, 0x10010,   cmdCopyhist},
    {L"KSTX",          L"LOGFILEON",              nullptr,         64566, 0x10010,   cmdLogfileon},
    {L"KSTX",          L"LOGFILEOFF",             nullptr,         64567, 0x10010,   cmdLogfileoff},
    {L"KSTX",          L"COMMANDLINE",            nullptr,         64568, 0x10010,   cmdCommandline},
    {L"KSTX",          L"COMMANDLINEHIDE",        nullptr,         64569, 0x10010,   cmdCommandlinehide},
    {L"KSTX",          L"COPYCLIP",               nullptr,         64570, 0x410006,  cmdCopyclip},
    {L"KSTX",          L"CUTCLIP",                nullptr,         64571, 0x410002,  cmdCutclip},
    {L"KSTX",          L"COPYBASE",               nullptr,         64572, 0x10006,   cmdCopybase},
    {L"KSTX",          L"COPYLINK",               nullptr,         64573, 0x2010000, cmdCopylink},
    {L"KSTX",          L"OOPS",                   nullptr,         64574, 0x410010,  cmdOops},
    {L"KSTX",          L"UNDELETE",               nullptr,         64575, 0x410010,  cmdOops},
    {L"KSTX",          L"ai_selall",              nullptr,         64576, 0x410016,  cmdAiSelAll},
    {L"KSTX",          L"SETVAR",                 nullptr,         64577, 0x10001,   cmdSetvar},
    {L"KSTX",          L"UNDEFINE",               nullptr,         64578, 0x410010,  cmdUndefine},
    {L"KSTX",          L"REDEFINE",               nullptr,         64579, 0x410010,  cmdRedefine},
    {L"KSTX",          L"FIELD",                  nullptr,         64580, 0x410000,  cmdField},
    {L"KSTX",          L"UPDATEFIELD",            nullptr,         64581, 0x410002,  cmdUpdatefield},
    {L"KSTX",          L"DVIEW",                  nullptr,         63259, 0x10046,   cmdDview},
    {L"KSTX",          L"NAVVCUBE",               nullptr,         64690, 0x10001,   cmdNavVCube},
    {L"KSTX",          L"3DORBIT",                nullptr,         64583, 0x10007,   cmd3dOrbit},
    {L"KSTX",          L"3DFORBIT",               nullptr,         64584, 0x10007,   cmd3dFOrbit},
    {L"KSTX",          L"3DCORBIT",               nullptr,         64585, 0x10007,   cmd3dCOrbit},
    {L"KSTX",          L"3DXORBIT",               nullptr,         64586, 0x10007,   cmd3dXOrbit},
    {L"KSTX",          L"3DYORBIT",               nullptr,         64587, 0x10007,   cmd3dYOrbit},
    {L"KSTX",          L"3DZORBIT",               nullptr,         64588, 0x10007,   cmd3dZOrbit},
    {L"KSTX",          L"RTROT",                  nullptr,         64589, 0x10007,   cmd3dOrbit},
    {L"KSTX",          L"RTROTX",                 nullptr,         64590, 0x10007,   cmd3dXOrbit},
    {L"KSTX",          L"RTROTY",                 nullptr,         64591, 0x10007,   cmd3dYOrbit},
    {L"KSTX",          L"RTROTZ",                 nullptr,         64592, 0x10007,   cmd3dZOrbit},
    {L"KSTX",          L"3DORBITCTR",             nullptr,         64593, 0x10007,   cmd3dOrbitCtr},
    {L"KSTX",          L"3DORBITTRANSPARENT",     nullptr,         64594, 0x810007,  cmd3dOrbitTransparent},
    {L"KSTX",          L"PAN",                    nullptr,         64595, 0x10001,   cmdPan},
    {L"KSTX",          L"-PAN",                   nullptr,         64596, 0x10001,   cmdPanCommandLine},
    {L"KSTX",          L"RTPAN",                  nullptr,         64597, 0x10011,   cmdRtPan},
    {L"KSTX",          L"REDRAW",                 nullptr,         64598, 0x10005,   cmdRedraw},
    {L"KSTX",          L"REDRAWALL",              nullptr,         64599, 0x10005,   cmdRedrawall},
    {L"KSTX",          L"REGEN",                  nullptr,         64600, 0x10014,   cmdRegen},
    {L"KSTX",          L"REGENALL",               nullptr,         64601, 0x10014,   cmdRegenall},
    {L"KSTX",          L"REGENAUTO",              nullptr,         64602, 0x10001,   cmdRegenauto},
    {L"KSTX",          L"SHADE",                  nullptr,         64500, 0x2010041, cmdShade},
    {L"KSTX",          L"ZOOM",                   nullptr,         64603, 0x10003,   cmdZoom},
    {L"KSTX",          L"RTZOOM",                 nullptr,         64604, 0x10011,   cmdRtZoom},
    {L"KSTX",          L"CLEANSCREENON",          nullptr,         64612, 0x410010,  cmdCleanscreenon},
    {L"KSTX",          L"CLEANSCREENOFF",         nullptr,         64613, 0x410010,  cmdCleanscreenoff},
    {L"KSTX",          L"FEATURES",               nullptr,         kNone, 0x3210000, cmdFeatures},
    {L"KXSELECTION",   L"ISOLATEOBJECTS",         nullptr,         64616, 0x2010003, cmdIsolateObjects},
    {L"KXSELECTION",   L"HIDEOBJECTS",            nullptr,         64617, 0x2010003, cmdHideObjects},
    {L"KXSELECTION",   L"UNISOLATEOBJECTS",       nullptr,         64618, 0x2010003, cmdUnisolateObjects},
    {L"KSTX",          L"MSLIDE",                 nullptr,         64619, 0x410000,  cmdMslide},
    {L"KSTX",          L"MSNAPSHOT",              nullptr,         64620, 0x410000,  cmdMsnapshot},
    {L"KSTX",          L"VSLIDE",                 nullptr,         64621, 0x410000,  cmdVslide},
    {L"KSTX",          L"VSNAPSHOT",              nullptr,         64622, 0x410000,  cmdVsnapshot},
    {L"KSTX",          L"SYSWINDOWS",             nullptr,         64623, 0x10000,   cmdSyswindows},
    {L"KSTX",          L"WCASCADE",               nullptr,         64624, 0x10000,   cmdWcascade},
    {L"KSTX",          L"WHTILE",                 nullptr,         64625, 0x10000,   cmdWhtile},
    {L"KSTX",          L"WIARRANGE",              nullptr,         64626, 0x10000,   cmdWiarrange},
    {L"KSTX",          L"WVTILE",                 nullptr,         64627, 0x10000,   cmdWvtile},
    {L"KSTX",          L"-TOOLBAR",               nullptr,         64628, 0x410010,  cmdToolbarCommandLine},
    {L"KSTX",          L"TOOLBAR",                nullptr,         64629, 0x410010,  cmdToolbar},
    {L"KSTX",          L"TBCONFIG",               nullptr,         64630, 0x410010,  cmdToolbar},
    {L"KSTX",          L"TRAYSETTINGS",           nullptr,         64631, 0x410010,  cmdTraysettings},
    {L"KSTX",          L"WINDOWMANAGER",          nullptr,         64632, 0x1210000, cmdWindowmanager},
    {L"KSTX",          L"MTEXT",                  nullptr,         64605, 0x410002,  cmdMtext},
    {L"KSTX",          L"-MTEXT",                 nullptr,         64606, 0x410002,  cmdMtextCommandLine},
    {L"KSTX",          L"TEXT",                   nullptr,         64607, 0x410010,  cmdText},
    {L"KSTX",          L"-TEXT",                  nullptr,         64608, 0x410010,  cmdTextCommandLine},
    {L"KSTX",          L"DTEXT",                  nullptr,         64661, 0x410010,  cmdText},
    {L"KSTX",          L"MTEDIT",                 nullptr,         64609, 0x410012,  cmdMtedit},
    {L"KSTX",          L"DDEDIT",                 nullptr,         64610, 0x410012,  cmdDdedit},
    {L"KSTX",          L"TEXTEDIT",               nullptr,         64611, 0x410012,  cmdTextedit},
    {L"KSTX",          L"ATTIPEDIT",              nullptr,         64680, 0x410012,  cmdAttipedit},
    {L"KSTX",          L"OCMP",                   nullptr,         64659, 0x10000,   cmdOcmp},
    {L"KSTX",          L"OPTIONS",                nullptr,         64636, 0x10010,   cmdOptions},
    {L"KSTX",          L"+OPTIONS",               nullptr,         64637, 0x10010,   cmdOptionsTab},
    {L"KSTX",          L"CONFIG",                 nullptr,         64638, 0x10010,   cmdConfig},
    {L"KSTX",          L"SECURITY",               nullptr,         64664, 0x10000,   cmdSecurity},
    {L"KSTX",          L"MREDO",                  nullptr,         64536, 0x1410000, cmdMredo},
    {L"KSTX",          L"REDO",                   nullptr,         64537, 0x1410000, cmdRedo},
    {L"KSTX",          L"U",                      nullptr,         64538, 0x1410010, cmdU},
    {L"KSTX",          L"UNDO",                   nullptr,         64539, 0x1410000, cmdUndo},
    {L"KSTXVBA",       L"_VBAMAN",                L"VBAMAN",       64640, 0x2200006, cmdVbaman},
    {L"KSTXVBA",       L"_VBARUN",                L"VBARUN",       64641, 0x2200006, cmdVbarun},
    {L"KSTXVBA",       L"-VBARUN",                nullptr,         64642, 0x610010,  cmdVbarunCli},
    {L"KSTXVBA",       L"_VBALOAD",               L"VBALOAD",      64643, 0x2200006, cmdVbaload},
    {L"KSTXVBA",       L"-VBALOAD",               nullptr,         64644, 0x610010,  cmdVbaloadCli},
    {L"KSTXVBA",       L"_VBAIDE",                L"VBAIDE",       64645, 0x2200006, cmdVbaide},
    {L"KSTXVBA",       L"_VBASTMT",               L"VBASTMT",      64646, 0x610010,  cmdVbastmt},
    {L"KSTXVBA",       L"_VBAUNLOAD",             L"VBAUNLOAD",    64647, 0x410010,  cmdVbaunload},
    {L"KSTXVBA",       L"_VBANEW",                L"VBANEW",       64662, 0x410010,  cmdVbanew},
    {L"KSTXVBA_ALIAS", L"_VBAMAN",                L"VBAMAN",       kNone, 0x2200006, cmdVbaman},
    {L"KSTXVBA_ALIAS", L"_VBARUN",                L"VBARUN",       kNone, 0x2200006, cmdVbarun},
    {L"KSTXVBA_ALIAS", L"-VBARUN",                nullptr,         kNone, 0x610010,  cmdVbarunCli},
    {L"KSTXVBA_ALIAS", L"_VBALOAD",               L"VBALOAD",      kNone, 0x2200006, cmdVbaload},
    {L"KSTXVBA_ALIAS", L"-VBALOAD",               nullptr,         kNone, 0x610010,  cmdVbaloadCli},
    {L"KSTXVBA_ALIAS", L"_VBAIDE",                L"VBAIDE",       kNone, 0x2200006, cmdVbaide},
    {L"KSTXVBA_ALIAS", L"_VBASTMT",               L"VBASTMT",      kNone, 0x610010,  cmdVbastmt},
    {L"KSTXVBA_ALIAS", L"_VBAUNLOAD",             L"VBAUNLOAD",    kNone, 0x410010,  cmdVbaunload},
    {L"KSTXVBA_ALIAS", L"_VBANEW",                L"VBANEW",       kNone, 0x410010,  cmdVbanew},
    {L"KSTXVBA_ALIAS", L"_VBACOMPATIBLE",         L"VBACOMPATIBLE", kNone, 0x410010,  cmdVbacompatible},
    {L"KSTX",          L"-VPORTS",                nullptr,         64633, 0x2410000, cmdVportsCommandLine},
    {L"KSTX",          L"VPORTS",                 nullptr,         64634, 0x2410000, cmdVports},
    {L"KSTX",          L"+VPORTS",                nullptr,         64635, 0x2410000, cmdVportsTab},
};
// clang-format on

}  // namespace
