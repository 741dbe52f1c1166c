/*
 * Answers HELP at the command line. With a name typed behind it, kxedFunHelp explains that
 * command, topic or system variable; without one it lists the known commands under their headings,
 * the commands of loaded programs, the ways to answer prompts, and the topics. The table of known
 * commands drives both: an entry without a name is a heading for the entries that follow it, so
 * their order matters. Whether a command is there at all is asked of the host's commands.
 */
#include "kxcore/help.h"

#include <optional>
#include <set>

#include "host/commands/known_commands.h"
#include "host/host.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/help_topics.h"
#include "host/kxcore/variables.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/variables.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/file_names.h"
#include "platform/user/user.h"

namespace {

// Shown as one text after the command list. It describes how typed input is read, so a change to
// prompts or to the ! steps has to be repeated here.
constexpr const wchar_t* kHowTo =
    L"Answer a prompt with a value and Enter. <...> is what Enter alone gives, [...] are options.\n"
    L"A blank is Enter too, except in texts and names: \"1 1/2\" answers two prompts.\n"
    L"  points       5,3   @5,3 from the last point   @5<30 a distance and an angle   !pick 5,3 on the "
    L"screen\n"
    L"  objects      all, last, or !pick and a point on the object; Enter when all are chosen\n"
    L"  give up      Esc or Ctrl+C; at \"Command:\" Enter repeats the last command, but an empty line in a\n"
    L"               file, a pipe or a script does nothing there\n"
    L"  mouse        !press 40,12 and !release 40,12 at points of the drawing, also !rpress for a menu, "
    L"!dblclick,\n"
    L"               !move and !drag 0,0 40,12; two numbers without a comma (!press 300 200) are pixels of "
    L"the "
    L"view\n"
    L"  viewports    MSPACE enters one of a layout, PSPACE leaves it; CVPORT and a number lead to another\n"
    L"  dialogs      type a name or a word that stands before a colon; numbers there need !click NUMBER or\n"
    L"               !set NUMBER TEXT; !close\n"
    L"  menus        type the text of an entry, or !click NUMBER\n"
    L"  texts        type lines; Ctrl+D ends the text. On an empty input line, arrows, Home, End, Tab,\n"
    L"               Backspace and Delete work in the text, Ctrl+Z takes back, Ctrl+Y right after it does\n"
    L"               again. Ctrl+D behind letters puts them there without Enter; Tab does so too, and in a\n"
    L"               cell also up and down. In files: !type LETTERS for that, !key left,\n"
    L"               !key shift+ctrl+right and the like, !key ctrl+enter to end it\n"
    L"               Text that would do something else is written by !text, as in !text !close\n"
    L"  take back    U, REDO\n"
    L"  leave        QUIT or Ctrl+D, which ask about drawings that aren't saved\n";

// The name as users type it, and what it does; empty for a command that isn't there or isn't for them.
std::wstring lineOf(const KnownCommand& known) {
  // An entry without a help text is treated like a command that isn't there, which keeps it out of
  // the list.
  const HostCommand* command = known.help ? Host::current().commands.find(known.name) : nullptr;
  return command ? text::format(L"  %-20s %s\n", text::upper(command->local), known.help) : L"";
}

// Those of loaded programs have only their names.
std::wstring otherCommands() {
  const Commands& commands = Host::current().commands;
  // Commands are compared by object and not by name, so a loaded name that leads to a known
  // command isn't listed a second time.
  std::set<const HostCommand*> ours;
  for (const KnownCommand& known : knownCommands())
    if (known.name) ours.insert(commands.find(known.name));
  std::wstring names;
  // Every name begins with the empty text, so this goes through all of them.
  for (const std::wstring& name : commands.beginning(L""))
    if (!ours.contains(commands.find(name))) names += L"  " + name;
  return names;
}

void listCommands() {
  // A heading waits here until a command below it is really shown. If none is, the next heading
  // overwrites it, and no heading stands over an empty group.
  std::wstring heading;
  for (const KnownCommand& known : knownCommands()) {
    if (!known.name) heading = text::format(L"%s\n", known.help);
    const std::wstring line = known.name ? lineOf(known) : L"";
    // The exchange empties the heading as it is printed, so it stands before the first line of its
    // group only.
    if (!line.empty()) kxutPrintf(L"%s%s", std::exchange(heading, L""), line);
  }
  if (const std::wstring others = otherCommands(); !others.empty())
    kxutPrintf(L"Of loaded programs\n%s\n", others);
}

void listTopics() {
  std::wstring topics;
  for (const std::wstring& topic : helpTopics()) topics += L"  HELP " + topic;
  // Without any topics, the introducing line is left out too.
  if (!topics.empty()) kxutPrintf(L"More is told by\n%s\n", topics);
}

// Whether there is something to tell.
bool explainKnown(const HostCommand* command) {
  if (!command) return false;
  // The topic of the latest heading, which holds for the commands below it unless an entry has its
  // own.
  const wchar_t* topic = nullptr;
  for (const KnownCommand& known : knownCommands()) {
    if (!known.name) topic = known.topic;
    // Headings only set the topic. The comparison is by object, so any name that finds the same
    // command gets the same explanation.
    if (!known.name || Host::current().commands.find(known.name) != command) continue;
    const std::wstring line = lineOf(known);
    // Known but without a help text: false lets explain go on to a topic or to the bare name.
    if (line.empty()) return false;
    kxutPrintf(L"%s", line);
    if (known.topic) topic = known.topic;
    if (topic) kxutPrintf(L"HELP %s tells more.\n", topic);
    return true;
  }
  return false;
}

void explain(const KxString& name) {
  // The first match wins: a known command, then a help topic, then a command with only a name,
  // then a system variable. A topic named like a known command is therefore not shown by its name
  // here.
  const HostCommand* command = Host::current().commands.find(name.view());
  if (explainKnown(command)) return;
  if (const auto topic = helpTopic(name.view()))
    return Machine::current().transcript.show(Channel::Print, *topic);
  if (command)
    kxutPrintf(L"Nothing is known of %s but its name.\n", name);
  else if (kxedHasVar(name))
    kxutPrintf(L"%s is a system variable. Typed as a command, it shows its value and asks for another.\n",
               name);
  else
    kxutPrintf(L"There is no command or topic %s. HELP lists them.\n", name);
}

// What stands behind HELP on its line.
std::optional<KxString> typedTopic() {
  const auto running = std::get<std::wstring>(*Host::current().variables.get(L"CMDNAMES"));
  // Only the end is compared, so HELP is also recognised when other names stand before it in
  // CMDNAMES.
  const bool isHelp = running.ends_with(L"HELP") || running.ends_with(L"?");
  KxString topic;
  // The order of these tests matters. The question is asked only when something is left on the
  // line, so HELP alone goes straight to the list and never stops at a prompt.
  if (!isHelp || !Machine::current().user.rest() ||
      kxedGetString(1, L"Enter name of command or topic: ", topic) != RTNORM || topic.isEmpty())
    return std::nullopt;
  return KxString(text::trim(topic.view()));
}

}  // namespace

// Opens nothing: the request is logged and reported as done.
int kxedHelp(const wchar_t* file, const wchar_t* topic, int command) {
  Machine::current().calls.add(L"kxedHelp", L"%s, %s, %d", file, topic, command);
  return RTNORM;
}

int kxedFunHelp(const wchar_t* topic) {
  Machine& machine = Machine::current();
  machine.calls.add(L"kxedFunHelp", L"%s", topic);
  // A typed topic replaces the whole list. The topic argument goes into the log only and doesn't
  // choose what is shown.
  if (const auto typed = typedTopic()) {
    explain(*typed);
    return RTNORM;
  }
  listCommands();
  machine.transcript.show(Channel::Print, kHowTo);
  // The machine's own folder name is converted to the real one, which the user can find outside
  // the program.
  kxutPrintf(L"Drawings without a folder of their own are in %s.\n",
             text::fromFileName(machine.files.real(machine.files.currentFolder)));
  listTopics();
  return RTNORM;
}
