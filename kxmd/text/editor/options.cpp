#include "text/editor/options.h"

#include "access/registry_key.h"
#include "access/variables.h"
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
  const UserRegistryKey key(editorKey(), UserRegistryKey::ForRead);
  const InplaceOptions initial;
  for (const Row& row : kEditorOptions) {
    const auto value = key.number(row.name);
    this->*row.option = value ? *value != 0 : initial.*row.option;
  }
  if (const auto value = key.number(kAutoStackVariable))
    setIntegerVariable(kAutoStackVariable, static_cast<short>(*value));
}

void InplaceOptions::saveEditorOptions() const {
  UserRegistryKey key(editorKey(), UserRegistryKey::ForWrite);
  for (const Row& row : kEditorOptions) key.setNumber(row.name, this->*row.option);
  if (const auto value = integerVariable(kAutoStackVariable))
    key.setNumber(kAutoStackVariable, static_cast<DWORD>(*value));
}

void InplaceOptions::loadPromptOptions() {
  const UserRegistryKey key(dialogSettingsPath(L"Options"), UserRegistryKey::ForRead);
  for (const Row& row : kQuestions) this->*row.option = key.number(row.name).value_or(0) == 0;
}

void InplaceOptions::savePromptOptions() const {
  UserRegistryKey key(dialogSettingsPath(L"Options"), UserRegistryKey::ForWrite);
  for (const Row& row : kQuestions) key.setNumber(row.name, !(this->*row.option));
}
