/*
 * Brings the module up in the host and takes it down again. initModule puts the language's
 * commands into the record list, registers the whole list, then installs the services and adds the
 * runtime classes. unloadModule works only after an initModule, and goes back in steps that depend
 * on their order.
 */
#include "frame/module.h"

#include "access/command_stack.h"
#include "access/interface_language.h"
#include "access/resource_modules.h"
#include "frame/command_record.h"
#include "frame/runtime_classes.h"
#include "frame/services.h"
#include "session/web_links.h"

namespace {

bool servicesInstalled = false;

// Commands for one language. Each is built at most once, and stays in the list then.
void addLanguageCommands() {
  using namespace KxCommandFlags;
  constexpr int kFlags = kTakesChoice | kKeepsChoice | kOfProgram | kNotInBlockEditor;
  // A static in a branch is built when control first reaches it, so the records exist only under a
  // Chinese interface.
  if (isChineseInterface()) static CommandRecord zixun(L"KSTX", L"ZIXUN", nullptr, 64534, cmdZixun, kFlags);
  if (isChineseInterface())
    static CommandRecord feedback(L"KSTX", L"FEEDBACK", nullptr, 64693, cmdFeedback, kFlags);
}

void loadLocalName(CommandRecord& record) {
  if (record.localNameId == CommandRecord::kNoLocalName) return;
  wchar_t text[1000];
  if (LoadStringW(keywordResourceModule, record.localNameId, text, 1000) > 0) record.localName = text;
  // Marks the name as done even when loading failed, so a second registration doesn't look it up
  // again.
  record.localNameId = CommandRecord::kNoLocalName;
}

void registerCommands() {
  for (CommandRecord* record = commandRecordList.head; record; record = record->next) {
    KxEdCommandStackShadow shadow(commandStack());
    loadLocalName(*record);
    shadow.addCommand(record->group, record->globalName, record->localName, record->flags, record->handler,
                      nullptr, nullptr, GetModuleHandleW(record->resourceModule));
  }
}

void removeCommands() {
  for (const CommandRecord* record = commandRecordList.head; record; record = record->next)
    if (KxEdCommandStack* stack = commandStack()) stack->removeCommand(record->group, record->globalName);
}

}  // namespace

void initModule() {
  addLanguageCommands();
  registerCommands();
  // Commands are registered on each call, but services only once until the next unload.
  if (!servicesInstalled) installServices();
  servicesInstalled = true;
  addRuntimeClasses();
}

void unloadModule() {
  if (!servicesInstalled) return;
  servicesInstalled = false;
  deleteRuntimeClasses();
  withdrawServices();
  // Sits between the two withdrawals, because what withdrawLastServices takes down must still be
  // there while commands exist.
  removeCommands();
  withdrawLastServices();
  stopOnlineServices();
}
