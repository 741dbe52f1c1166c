#include "host/commands/without_drawing.h"

#include <algorithm>
#include <iterator>

#include "host/kxcore/commands.h"
#include "strings/characters.h"

namespace {

constexpr const wchar_t* kCommands[] = {
    // drawings
    L"NEW", L"QNEW", L"OPEN", L"FILEOPEN", L"DXFIN", L"RECOVER", L"DRAWINGRECOVERY", L"DRAWINGRECOVERYHIDE",
    L"QUIT",
    // the session
    L"SCRIPT", L"RSCRIPT", L"RESUME", L"DELAY", L"SETVAR", L"UNDEFINE", L"REDEFINE", L"LOGFILEON",
    L"LOGFILEOFF",
    // the application and its windows
    L"WINDOWMANAGER", L"CLEANSCREENON", L"CLEANSCREENOFF", L"COMMANDLINE", L"COMMANDLINEHIDE", L"TEXTSCR",
    L"GRAPHSCR", L"COPYHIST", L"TRAYSETTINGS", L"TOOLBAR", L"-TOOLBAR", L"TBCONFIG", L"MENU", L"MENULOAD",
    L"MENUUNLOAD", L"CUILOAD", L"CUIUNLOAD", L"REINIT", L"K::MNLOAD", L"OPTIONS", L"+OPTIONS", L"CONFIG",
    L"SECURITY", L"GRAPHICSCONFIG",
    // help
    L"HELP", L"?", L"FEATURES", L"ABOUT", L"PRODUCTINFO", L"FEEDBACK", L"VRZSK", L"ZIXUN",
    // programs
    L"APPLOAD", L"NETLOAD", L"ARX", L"QLX", L"_VBAMAN", L"_VBARUN", L"-VBARUN", L"_VBALOAD", L"-VBALOAD",
    L"_VBAIDE", L"_VBASTMT", L"_VBAUNLOAD", L"_VBANEW", L"_VBACOMPATIBLE"};

}  // namespace

bool worksWithoutDrawing(const HostCommand& command) {
  return std::any_of(std::begin(kCommands), std::end(kCommands),
                     [&](const wchar_t* name) { return text::equalNoCase(command.global, name); });
}
