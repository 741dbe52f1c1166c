/*
 * Loads the module into a simulated host and watches from the host's side what appears while it is
 * in, and whether it is gone afterwards. The lifetime of a LoadedModule marks that span: a test
 * looks at the command list, the classes or the layout of a text inside the scope, and some look
 * again once it has closed. Other tests send messages straight to the loaded module, where 1 sets
 * it up and 2 takes it down while the library itself stays in memory.
 */
#include <dlfcn.h>

#include <algorithm>
#include <cstdio>
#include <memory>
#include <set>

#include "host/kxbase/rx.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "kxdb/mtext.h"
#include "kxgi/drawable.h"
#include "platform/machine/call_log.h"
#include "platform/machine/extensions.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "tests/support/host_test.h"
#include "tests/support/module.h"

namespace {

// RTLD_NOLOAD makes dlopen hand out a handle only if the library is already in the process. That
// handle counts as a reference too, so it is closed at once; kept, it would hold the library in
// memory and spoil the next check.
bool isResident() {
  void* library = dlopen(kModulePath, RTLD_NOLOAD | RTLD_NOW);
  if (library) dlclose(library);
  return library != nullptr;
}

class Module : public HostTest {
 protected:
  const HostCommand* command(std::wstring_view group, std::wstring_view global) const {
    for (const auto& c : host.commands.all())
      if (c->group == group && c->global == global) return c.get();
    return nullptr;
  }
};

TEST_F(Module, ExportsItsInterfaceAndNothingElse) {
  const std::string list = std::string("nm -D --defined-only --format=posix ") + kModulePath;
  const std::unique_ptr<FILE, int (*)(FILE*)> output(popen(list.c_str(), "r"), pclose);
  std::set<std::string> names;
  // The format takes a symbol's name, at most 255 characters to leave room for the closing zero,
  // and skips the rest of the line.
  char name[256];
  while (std::fscanf(output.get(), "%255s%*[^\n]", name) == 1) names.insert(name);
  EXPECT_EQ(names, (std::set<std::string>{"DllMain", "batPurgeAll", "kxmdZoomRealtime", "kxrxEntryPoint",
                                          "kxrxGetApiVersion", "purgeAll"}));
}

TEST_F(Module, LeavesNothingBehindHoweverOftenItIsLoaded) {
  const auto commandsBefore = host.commands.all().size();
  // The count to compare with is taken once, before the loop, so anything a round leaves behind
  // shows at its end. The inner scope unloads the module before that check.
  for (int i = 0; i < 3; ++i) {
    {
      LoadedModule module(host, kModulePath);
      EXPECT_EQ(host.commands.all().size(), commandsBefore + 172);
      EXPECT_EQ(host.machine.extensions.chain.size(), 2u);
    }
    EXPECT_EQ(host.commands.all().size(), commandsBefore);
    EXPECT_FALSE(isResident());
  }
}

TEST_F(Module, AddsItsDrawablesToTheHostsClasses) {
  {
    LoadedModule module(host, kModulePath);
    const KxRxClass* slide = kxrxFindKxRxClass(L"CGrSlide");
    ASSERT_TRUE(slide);
    EXPECT_EQ(slide->myParent(), KxGiDrawable::desc());
    EXPECT_TRUE(host.system.namedObjects.get(L"CVrSlide"));
    // This class is made while the module is set up and lives on through the message 2 below, so
    // the two tries with message 1 differ only in that unloading between them.
    KxRxClass* other = newKxRxClass(L"CGrSlide", L"KxGiDrawable", 0, nullptr, nullptr, nullptr);
    EXPECT_THROW(module.send(1), HostAborted) << "a class of another library has taken the name";
    module.send(2);
    EXPECT_NO_THROW(module.send(1)) << "it was unloaded before";
    module.send(2);
    deleteKxRxClass(other);
  }
  EXPECT_FALSE(kxrxFindKxRxClass(L"CGrSlide"));
}

TEST_F(Module, TakesRepeatedAndUnknownMessages) {
  LoadedModule module(host, kModulePath);
  // Counted after loading, so what the module holds while set up is already included. The messages
  // end with 1, which brings it back to that same state before the comparison.
  const auto held = host.machine.ledger.counts();
  for (const int message : {1, 3, 0, 2, 2, 1}) EXPECT_EQ(module.send(message), 0);
  EXPECT_EQ(host.machine.ledger.heldSince(held), L"");
}

TEST_F(Module, AddsTwoCommandsToAChineseInterface) {
  host.system.appInfo.language = L"zh-CN";
  LoadedModule module(host, kModulePath);
  module.send(2);
  module.send(1);
  EXPECT_TRUE(command(L"KSTX", L"ZIXUN"));
  EXPECT_TRUE(command(L"KSTX", L"FEEDBACK"));
  EXPECT_EQ(host.commands.all().back()->global, L"FEEDBACK");
}

TEST_F(Module, NamesItsCommandsInTheLanguageOfTheHost) {
  auto& names = host.machine.modules[L"kstxkwlres"].strings;
  names[64511] = L"NEU";
  LoadedModule module(host, kModulePath);
  const struct {
    const wchar_t *group, *global, *local;
  } expected[] = {{L"KSTX", L"NEW", L"NEU"},
                  {L"KSTX", L"OLESOPEN", L"OLEOPEN"},
                  {L"KSTX", L"drawingrecovery", L"drawingrecovery"},
                  {L"KSTXVBA_ALIAS", L"_VBAMAN", L"VBAMAN"},
                  {L"KXSELECTION", L"HIDEOBJECTS", L"HIDEOBJECTS"}};
  for (const auto& e : expected) {
    ASSERT_TRUE(command(e.group, e.global)) << e.global;
    EXPECT_EQ(command(e.group, e.global)->local, e.local);
  }
  // The table changes while the module is set up, and no 2 comes before this 1. The command keeps
  // its first name, so a repeated message does not name it anew.
  names[64511] = L"NOUVEAU";
  module.send(1);
  EXPECT_EQ(command(L"KSTX", L"NEW")->local, L"NEU") << "loaded a second time";
}

TEST_F(Module, RefusesToLoadWithoutItsPlaceInTheClassLibrary) {
  // An answer of 0 means failure here. The constructor throws, so no destructor of LoadedModule
  // runs, and the library has to be let go on the way out.
  host.machine.calls.setAnswer(L"AfxInitExtensionModule", 0);
  EXPECT_THROW(LoadedModule(host, kModulePath), std::runtime_error);
  EXPECT_FALSE(isResident());
}

TEST_F(Module, AnswersWithTheHostsOwnVersion) {
  LoadedModule module(host, kModulePath);
  const auto version = reinterpret_cast<int (*)()>(module.symbol("kxrxGetApiVersion"));
  EXPECT_EQ(version(), 27);
}

TEST_F(Module, LetsLinesBreakBetweenIdeographs) {
  host.documents.create();
  // Four ideographs without a space, 1 high, in a width of 2.5. Unbroken they are one line, 1
  // high; broken between characters they need at least two lines and come out higher than 2.
  const auto lineHeight = [] {
    KxDbMText text;
    text.setTextHeight(1);
    text.setWidth(2.5);
    text.setContents(L"\u6587\u5B57\u6837\u5F0F");
    return text.actualHeight();
  };
  EXPECT_EQ(lineHeight(), 1);
  {
    LoadedModule module(host, kModulePath);
    EXPECT_GT(lineHeight(), 2);
  }
  EXPECT_EQ(lineHeight(), 1);
}

}  // namespace
