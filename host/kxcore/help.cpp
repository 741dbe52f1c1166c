#include "kxcore/help.h"

#include "host/host.h"
#include "host/kxcore/commands.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"

namespace {

constexpr std::size_t kLineLength = 100;

constexpr const wchar_t* kHowTo =
    L"Answer a prompt with a value and Enter. <...> is what Enter alone gives, [...] are options.\n"
    L"  points       5,3   @5,3 from the last point   @5<30 a distance and an angle   !pick 5,3 on the "
    L"screen\n"
    L"  objects      all, last, or !pick and a point on the object; Enter when all are chosen\n"
    L"  give up      Esc or Ctrl+C; at \"Command:\" Enter repeats the last command\n"
    L"  mouse        !press 40,12 and !release 40,12 at points of the drawing, also !rpress for a menu, "
    L"!dblclick,\n"
    L"               !move and !drag 0,0 40,12; two numbers without a comma (!press 300 200) are pixels of "
    L"the "
    L"view\n"
    L"  viewports    MSPACE enters one of a layout, PSPACE leaves it; CVPORT and a number lead to another\n"
    L"  dialogs      type a name or a word that stands before a colon; !click NUMBER, !set NUMBER TEXT, "
    L"!close\n"
    L"  texts        type lines; Ctrl+D ends the text. On an empty input line, arrows, Home, End, Tab, "
    L"Backspace\n"
    L"               and Delete work in the text. Ctrl+D behind letters puts them there without Enter. In "
    L"files:\n"
    L"               !type LETTERS for that, !key left, !key shift+ctrl+right and the like, !key ctrl+enter "
    L"to end it\n"
    L"  take back    U, REDO\n"
    L"  leave        QUIT or Ctrl+D, which ask about drawings that aren't saved\n";

void listCommands() {
  std::wstring line;
  kxutPrintf(L"Commands:\n");
  for (const std::wstring& name : Host::current().commands.beginning(L"")) {
    if (line.size() + name.size() > kLineLength) kxutPrintf(L"%s\n", std::exchange(line, L""));
    line += L"  " + name;
  }
  kxutPrintf(L"%s\n", line);
}

}  // namespace

int kxedHelp(const wchar_t* file, const wchar_t* topic, int command) {
  Machine::current().calls.add(L"kxedHelp", L"%s, %s, %d", file, topic, command);
  return RTNORM;
}

int kxedFunHelp(const wchar_t* topic) {
  Machine& machine = Machine::current();
  machine.calls.add(L"kxedFunHelp", L"%s", topic);
  listCommands();
  machine.transcript.show(Channel::Print, kHowTo);
  kxutPrintf(L"Drawings without a folder of their own are in %s.\n",
             text::fromUtf8(machine.files.real(machine.files.currentFolder)));
  return RTNORM;
}
