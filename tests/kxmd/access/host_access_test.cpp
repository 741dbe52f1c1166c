/*
 * Checks the helpers that ask the host for its contexts, its command state and its texts, and the
 * two watchers that react to changed system variables. The tests alter the simulated host step by
 * step and look at the answer after each change, so the order of the statements matters.
 */
#include "access/host_access.h"
#include "frame/reactors.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "kxcore/documents.h"
#include "kxcore/variables.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

class HostAccess : public HostTest {};

TEST_F(HostAccess, FindsTheContextOfTheDocumentOrTheApplication) {
  EXPECT_EQ(documentViewContext(), nullptr);
  EXPECT_EQ(currentViewContext(), defaultViewContext());
  EXPECT_EQ(vrDocumentServices(), kxDocManagerPtr());
  EXPECT_NE(defaultViewChild(), nullptr);

  Document& document = host.documents.create();
  EXPECT_EQ(documentViewContext(), document.documentViewContextOf());
  EXPECT_EQ(currentViewContext(), documentViewContext());
  // A document without this part is treated as if there were none, and the default context steps
  // in.
  document.contextPart = nullptr;
  EXPECT_EQ(currentViewContext(), defaultViewContext());

  host.system.missing = true;
  EXPECT_EQ(currentViewContext(), nullptr);
  EXPECT_EQ(getHostUiObject(), nullptr);
}

TEST_F(HostAccess, KnowsWhoDrivesTheCommand) {
  for (const short active : {4, 32, 64, 36, 0, 1, 2, 8, 16}) {
    host.variables.set(L"CMDACTIVE", active);
    // 100 is 64 + 32 + 4, so 36 counts because of its 32 and 4, while 1, 2, 8 and 16 do not.
    EXPECT_EQ(isScriptOrAppCommandActive(), (active & 100) != 0) << active;
  }
  host.variables.set(L"CMDACTIVE", short{4});
  // The value is still 4, but a variable that can't be read counts as no script.
  host.variables.unreadable.insert(L"CMDACTIVE");
  EXPECT_FALSE(isScriptOrAppCommandActive());
}

struct Named {
  int status;
  int text(KxString& result) {
    result = L"";
    return status;
  }
};

TEST_F(HostAccess, CopiesTextsOfTheHost) {
  Named good{0}, bad{7};
  // The copy belongs to the caller, who frees it with kxutDelBuffer. An empty text is still a
  // copy, whereas a failing getter gives null.
  wchar_t* text = copyStringFromGetter(good, &Named::text);
  EXPECT_STREQ(text, L"");
  kxutDelBuffer(text);
  EXPECT_EQ(copyStringFromGetter(bad, &Named::text), nullptr);
}

TEST_F(HostAccess, FollowsTheCoordinateSystemAndTheAlternateFont) {
  Document& document = host.documents.create();
  // Any valid id will do to see whether the entry is cleared; that of layer zero is at hand.
  const KxDbObjectId text = document.database->layerZero();
  const auto lastText = [&] {
    KxDbObjectId id;
    document.context.namedData()->getObjectId(L"last text object", id);
    return id;
  };
  document.context.namedData()->setObjectId(L"last text object", text);
  installUcsMonitor();
  installSystemVariableReactor();

  host.variables.set(L"FONTALT", std::wstring(L"txt"));
  EXPECT_EQ(host.machine.calls.calls().back(), L"kxdbSetFontTableData(txt, txt.shx)");
  // A number is refused for this text variable, and a refused change must not clear the last text.
  host.variables.set(L"UCSNAME", short{1});
  EXPECT_EQ(lastText(), text) << "the change failed";
  host.variables.set(L"ucsname", std::wstring(L"Roof"));
  EXPECT_TRUE(lastText().isNull());

  host.variables.unreadable.insert(L"FONTALT");
  host.variables.set(L"FONTALT", std::wstring(L"romans"));
  // An unreadable font gives two empty names, without an extension added to the second.
  EXPECT_EQ(host.machine.calls.calls().back(), L"kxdbSetFontTableData(, )");

  // Both watchers have to go before the editor's list of reactors can be empty.
  delete host.system.namedObjects.get(L"CUcsMonitor");
  withdrawSystemVariableReactor();
  EXPECT_TRUE(host.editor.reactors.empty());
}

}  // namespace
