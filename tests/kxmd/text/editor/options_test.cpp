/*
 * Saves editor and prompt options with one InplaceOptions and loads them with another, which
 * stands for the next session, to check what the registry and the variable MTEXTAUTOSTACK carry
 * over.
 */
#include "text/editor/options.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "kxcore/variables.h"
#include "platform/machine/machine.h"
#include "platform/machine/registry.h"
#include "tests/support/command_test.h"

namespace {

class EditorOptions : public HostTest {
 protected:
  RegistryKey& editorKey = host.machine.registry[L"HKEY_CURRENT_USER\\Software\\Kestrix\\MTEXT"];
  RegistryKey& questionKey =
      host.machine.registry[L"HKEY_CURRENT_USER\\Software\\Kestrix\\Profiles\\Default\\Dialogs\\Options"];
};

TEST_F(EditorOptions, AreTheSameInTheNextSession) {
  InplaceOptions options;
  options.hideRuler = options.numberingDisabled = true;
  options.saveChanges = options.promptSave = false;
  host.variables.set(L"MTEXTAUTOSTACK", short{0});
  options.saveEditorOptions();
  options.savePromptOptions();
  // A promptSave of false is stored as 1, the other way round.
  EXPECT_EQ(questionKey.values[L"PromptSave"].number(), 1u);

  // Set to the opposite of what was saved, so that the 0 below can only come from loading.
  host.variables.set(L"MTEXTAUTOSTACK", short{1});
  InplaceOptions later;
  later.loadEditorOptions();
  later.loadPromptOptions();
  EXPECT_TRUE(later.hideRuler && later.numberingDisabled && later.promptCopy);
  EXPECT_FALSE(later.saveChanges || later.promptSave);
  EXPECT_EQ(host.variables.integer(L"MTEXTAUTOSTACK"), 0);
}

TEST_F(EditorOptions, AreSavedByTheSessionThatHasChangedThem) {
  InplaceOptions own, other;
  for (InplaceOptions* options : {&own, &other}) {
    options->loadEditorOptions();
    options->loadPromptOptions();
  }
  other.hideRuler = true;
  other.promptSave = false;
  other.saveEditorOptions();
  other.savePromptOptions();
  // This one still has the hideRuler and promptSave it loaded before the other one saved. Saving
  // must write just its own change, or it would put the old values back.
  own.hideOptions = true;
  own.saveEditorOptions();
  own.savePromptOptions();
  InplaceOptions later;
  later.loadEditorOptions();
  later.loadPromptOptions();
  EXPECT_TRUE(later.hideRuler && later.hideOptions);
  EXPECT_FALSE(later.promptSave);
}

TEST_F(EditorOptions, LeaveTheVariableOfAnotherProfileAlone) {
  InplaceOptions options;
  host.variables.set(L"MTEXTAUTOSTACK", short{0});
  options.saveEditorOptions();
  // Under another profile's name the 1 set ahead of loading stays. The name in small letters still
  // counts as the profile that saved, and its 0 comes back.
  for (const auto& [profile, expected] : {std::pair(L"Site", 1), {L"default", 0}}) {
    host.system.appInfo.profile = profile;
    host.variables.set(L"MTEXTAUTOSTACK", short{1});
    options.loadEditorOptions();
    EXPECT_EQ(host.variables.integer(L"MTEXTAUTOSTACK"), expected) << profile;
  }
}

class EditorOptionsInASession : public CommandTest {};

TEST_F(EditorOptionsInASession, OutliveItsSuddenEnd) {
  type({L"setvar MTEXTAUTOSTACK 1"});
  InplaceOptions().saveEditorOptions();
  // A setvar given after saving wins: loading leaves the 0 and doesn't bring the saved 1 back.
  type({L"setvar MTEXTAUTOSTACK 0"});
  InplaceOptions().loadEditorOptions();
  EXPECT_EQ(host.variables.integer(L"MTEXTAUTOSTACK"), 0);
}

TEST_F(EditorOptions, AreTheUsualOnesWhereTheRegistryHasNone) {
  // A text where a number belongs counts as no value, so saveChanges becomes true in spite of the
  // "0".
  editorKey.values[L"SaveChanges"] = RegistryValue::ofText(L"0");
  // Set against the usual values, to show that loading resets them and doesn't just leave what it
  // can't find.
  InplaceOptions options{.hideOptions = true, .saveChanges = false, .promptCopy = false};
  options.loadEditorOptions();
  options.loadPromptOptions();
  EXPECT_TRUE(options.saveChanges && options.horizontalFraction && options.promptCopy);
  EXPECT_FALSE(options.hideOptions);
}

}  // namespace
