/*
 * Edits an open multiline text through the exported editor service, checks what is stored, then
 * finds the service gone once the module is reset.
 */
#include "host/loaded_module.h"
#include "kxbase/registry.h"
#include "kxcore/text_editor_service.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

IKxTextEditorService* service() {
  return IKxTextEditorService::cast(kxrxGetService(IKxTextEditorService::kNumber));
}

TEST_F(CommandTest, TheRibbonReachesTheTextThatIsEdited) {
  ASSERT_TRUE(service());
  int step = 0;
  // Input arrives while the editor is open: step 0 selects all, step 1 edits that selection
  // through the service, closes the editor and falls through to nullopt.
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    switch (step++) {
      case 0:
        return L"!key ctrl+a";
      case 1:
        service()->toUpperCase();
        service()->setParagraphAlignment(2);
        service()->closeEditor();
        [[fallthrough]];
      default:
        return std::nullopt;
    }
  };
  type({L"mtext", L"10,10", L"90,0", L"!type one"});
  host.machine.user.more = nullptr;
  type({L"list last", L""});
  EXPECT_NE(shown().find(L"contents: \\pxqc;ONE\n"), std::wstring::npos) << shown();
  module.reset();
  EXPECT_FALSE(service());
}

}  // namespace
