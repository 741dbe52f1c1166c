#include "session/applications/qlx.h"

#include <map>

#include "access/command_stack.h"
#include "access/complain.h"
#include "access/keyword_prompt.h"
#include "access/local_message.h"
#include "access/owned.h"
#include "access/prompt_buffers.h"
#include "access/variables.h"
#include "kxbase/registry.h"
#include "kxbase/status.h"
#include "kxbase/wildcards.h"
#include "kxcore/applications.h"
#include "kxcore/file_dialog.h"
#include "kxcore/listing.h"
#include "kxcore/print.h"
#include "kxcore/system.h"

namespace {

void endList() { kxutPrintf(messageText(32218, L"\n列表结束。")); }

class PageMode {
 public:
  PageMode() { kxedSetPrintfPageMode(true); }
  ~PageMode() { kxedSetPrintfPageMode(false); }
  PageMode(const PageMode&) = delete;
  PageMode& operator=(const PageMode&) = delete;
};

void listFiles() {
  const ResultBuffers files(kxedQlxLoaded());
  if (!files) return;
  kxutPrintf(messageText(32207, L"\n已加载运行时扩展程序:"));
  const KxString line = messageText(32208, L"\n    %s");
  for (const KxResBuf* file = files.get(); file; file = file->next)
    if (file->type == RTSTR && file->text) kxutPrintf(line, file->text);
  endList();
}

void listGroups() {
  kxutPrintf(messageText(32209, L"\n已注册的命令组:"));
  const KxString line = messageText(32208, L"\n    %s");
  KxArray<KxString> listed;
  if (const KxEdCommandStack* stack = commandStack())
    for (const KxEdCommand* command : stack->commands())
      if (const KxString group = command->groupName(); !listed.contains(group)) {
        kxutPrintf(line, group);
        listed.append(group);
      }
  endList();
}

void listCommands() {
  wchar_t pattern[256];
  if (getStringBuf256(0, messageText(32203, L"\n输入要列出的命令 <*>: "), pattern) != RTNORM) return;
  const wchar_t* wanted = *pattern ? pattern : L"*";
  kxutPrintf(messageText(32211, L"\n由扩展程序注册的命令:"));
  if (const KxEdCommandStack* stack = commandStack()) {
    const PageMode pages;
    const KxString groupLine = messageText(32212, L"\n命令组 '%s'"),
                   line = messageText(32213, L"\n    %s,%s");
    KxString lastGroup;
    for (const KxEdCommand* command : stack->commands()) {
      if (kxedListCancelled()) break;
      const auto matches = [&](const wchar_t* name) { return kxutWcMatchEx(name, wanted, true) == RTNORM; };
      if (!matches(command->globalName()) && !matches(command->localName())) continue;
      if (lastGroup.compareNoCase(command->groupName()) != 0) {
        lastGroup = command->groupName();
        kxutPrintf(groupLine, lastGroup);
      }
      kxutPrintf(line, command->localName(), command->globalName());
    }
  }
  endList();
}

using ClassChildren = std::map<const KxRxClass*, std::vector<const KxRxClass*>>;

void listClass(const KxRxClass& record, const ClassChildren& children, const KxString& indent,
               const KxString& line) {
  kxutPrintf(line, indent, record.name());
  if (const auto found = children.find(&record); found != children.end())
    for (const KxRxClass* child : found->second) listClass(*child, children, indent + L"  ", line);
}

void listClasses() {
  ClassChildren children;
  for (const KxRxClass* record : kxrxClassDictionary())
    if (record->myParent()) children[record->myParent()].push_back(record);
  const KxRxClass& root = *KxRxObject::desc();
  kxutPrintf(messageText(32214, L"\nClass Hierarchy for: '%s'"), root.name());
  listClass(root, children, L"", messageText(32215, L"\n%s%s"));
  endList();
}

void listServices() {
  kxutPrintf(messageText(32216, L"\n输入到 kxrxServiceDictionary 的服务名:"));
  if (const KxRxDictionary* services = KxRxDictionary::cast(kxrxSysRegistry()->at(L"ServiceDictionary")))
    for (const auto& [name, service] : services->entries()) kxutPrintf(messageText(32217, L"\n    %s"), name);
  endList();
}

void chooseAndLoad(const wchar_t* proposed) {
  KxResBuf* chosen = nullptr;
  const int status = kxedGetFileD(messageText(32204, L"选择 QLX/DBX 文件"), proposed, L"qlx;dbx", 0, &chosen);
  const ResultBuffers file(chosen);
  if (status == RTNORM && file && file->text && *file->text) kxedQlxLoad(file->text);
}

void loadExtension() {
  constexpr int kNotByUser = 4 | 32 | 64;
  const auto dialogs = integerVariable(L"FILEDIA"), active = integerVariable(L"CMDACTIVE");
  if (!dialogs || !active) return;
  if (*dialogs != 0 && !(*active & kNotByUser)) return chooseAndLoad(L"");
  wchar_t name[256];
  if (getStringBuf256(1, messageText(32205, L"\n输入要加载的 QLX/DBX 文件名: "), name) != RTNORM || !*name)
    return;
  if (KxString(name) == L"~")
    chooseAndLoad(nullptr);
  else
    kxedQlxLoad(name);
}

void unloadExtension() {
  wchar_t name[256];
  if (getStringBuf256(1, messageText(32206, L"\n输入要卸载的 QLX/DBX 文件名: "), name) != RTNORM || !*name)
    return;
  const CVrApplications* applications = CVrSystem::instance()->vrApplications();
  if (kxedQlxUnload(name) == RTNORM || !applications) return;
  const CVrApplication* application = applications->findApp(name, false);
  if (!application)
    complain(messageText(32219, L"Cannot unload application%s，because it is not loaded.\n"), name);
  else if (application->isLocked())
    complain(messageText(32220, L"The application%s is locked，cannot be unloaded.\n"), name);
}

constexpr struct {
  const wchar_t* keyword;
  void (*run)();
} kOptions[] = {{L"Files", listFiles},       {L"?", listFiles},           {L"Groups", listGroups},
                {L"Group", listGroups},      {L"Commands", listCommands}, {L"CLasses", listClasses},
                {L"Services", listServices}, {L"Load", loadExtension},    {L"Unload", unloadExtension}};

}  // namespace

void cmdQlx() {
  auto option =
      askKeyword(keywordText(10205,
                             L"Files Groups Commands CLasses Services Load Unload Options ? "
                             L"_Files Groups Commands CLasses Services Load Unload Options ?"),
                 messageText(32201, L"\n输入选项 [文件(F)/组(G)/命令(C)/类(CL)/服务(S)/加载(L)/卸载(U)]: "));
  if (option == L"Options")
    option = askKeyword(keywordText(10206, L"Group CLasses Services _Group CLasses Services"),
                        messageText(32202, L"\n输入选项 [编组(G)/类(CL)/服务(S)]: "));
  for (const auto& known : kOptions)
    if (option == known.keyword) return known.run();
}

void cmdArx() { cmdQlx(); }
