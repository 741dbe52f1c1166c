#include "text/editor/options.h"

#include "access/variables.h"
#include "dialogs/dialog_settings.h"
#include "kstx/registry_access.h"
#include "kxcore/profile_names.h"

namespace {

constexpr wchar_t kAutoStackVariable[] = L"MTEXTAUTOSTACK";

struct Row {
  const wchar_t* name;
  bool InplaceOptions::*option;
};

constexpr Row kEditorOptions[] = {
    {L"HideOptions", &InplaceOptions::hideOptions},
    {L"HideRuler", &InplaceOptions::hideRuler},
    {L"SaveChanges", &InplaceOptions::saveChanges},
    {L"AutoStack", &InplaceOptions::autoStack},
    {L"RemoveLeading", &InplaceOptions::removeLeading},
    {L"HorizontalFraction", &InplaceOptions::horizontalFraction},
    {L"SpellingDisabled", &InplaceOptions::spellingDisabled},
    {L"AutolistDisabled", &InplaceOptions::autolistDisabled},
    {L"NumberingDisabled", &InplaceOptions::numberingDisabled},
};

// The registry says which are no longer asked.
constexpr Row kQuestions[] = {
    {L"PromptCopy", &InplaceOptions::promptCopy},
    {L"PromptSave", &InplaceOptions::promptSave},
    {L"PromptTextStyle", &InplaceOptions::promptTextStyle},
    {L"PromptNumbering", &InplaceOptions::promptNumbering},
};

KxString editorKey() { return kxrxProductKey() + L"\\MTEXT"; }

}  // namespace

void InplaceOptions::loadEditorOptions() {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, editorKey());
  const InplaceOptions initial;
  for (const Row& row : kEditorOptions) {
    DWORD value = initial.*row.option;
    key.GetDWord(row.name, value);
    this->*row.option = value != 0;
  }
  if (DWORD value = 0; key.GetDWord(kAutoStackVariable, value))
    setIntegerVariable(kAutoStackVariable, static_cast<short>(value));
}

void InplaceOptions::saveEditorOptions() const {
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, editorKey());
  for (const Row& row : kEditorOptions) key.SetDWord(row.name, this->*row.option);
  if (const auto value = integerVariable(kAutoStackVariable))
    key.SetDWord(kAutoStackVariable, static_cast<DWORD>(*value));
}

void InplaceOptions::loadPromptOptions() {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, dialogSettingsPath(L"Options"));
  for (const Row& row : kQuestions) {
    DWORD isAnswered = 0;
    key.GetDWord(row.name, isAnswered);
    this->*row.option = isAnswered == 0;
  }
}

void InplaceOptions::savePromptOptions() const {
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, dialogSettingsPath(L"Options"));
  for (const Row& row : kQuestions) key.SetDWord(row.name, !(this->*row.option));
}
