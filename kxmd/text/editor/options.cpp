/*
 * Moves the user's editing options between InplaceOptions and the registry. Tables pair registry
 * names with members, so loading and saving run over the same rows. Both ways go through the map
 * of known values: loading fills it, and keep compares with it to write just what this session has
 * changed. The stacking option lives in a system variable instead, which is stored with the name
 * of its profile.
 */
#include "text/editor/options.h"

#include "access/variables.h"
#include "dialogs/dialog_settings.h"
#include "kstx/registry_access.h"
#include "kxcore/profile_names.h"

namespace {

constexpr wchar_t kAutoStackVariable[] = L"MTEXTAUTOSTACK", kAutoStackProfile[] = L"MTEXTAUTOSTACK Profile";

struct Row {
  const wchar_t* name;
  bool InplaceOptions::*option;
};

constexpr Row kEditorOptions[] = {
    {L"HideOptions", &InplaceOptions::hideOptions},
    {L"HideRuler", &InplaceOptions::hideRuler},
    {L"SaveChanges", &InplaceOptions::saveChanges},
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

// The variable belongs to a profile, and its value here to the one that was current then. None is named
// beside an old value.
bool isForThisProfile(const CKdUiRegistryAccess& key) {
  // Starting from the current name makes a missing entry compare as equal, so an old value without
  // a profile is accepted.
  KxString profile = kxutCurrentProfileName();
  key.GetString(kAutoStackProfile, profile);
  return profile.compareNoCase(kxutCurrentProfileName().view()) == 0;
}

// Answers whether it had to be written.
bool keep(const CKdUiRegistryWriteAccess& key, const wchar_t* name, DWORD value, InplaceOptions& options) {
  DWORD there = 0;
  const auto known = options.known.find(name);
  // An unchanged option is left alone even if the registry now differs. If 0 was read, another
  // session has stored 1 and this one still has 0, the 1 stays. A value that is missing from the
  // registry is written in any case.
  if (known != options.known.end() && known->second == value && key.GetDWord(name, there)) return false;
  options.known[name] = value;
  return key.SetDWord(name, value);
}

}  // namespace

void InplaceOptions::loadEditorOptions() {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, editorKey());
  const InplaceOptions initial;
  for (const Row& row : kEditorOptions) {
    // The default stands in when the registry has no value, so saveChanges, for one, stays true on
    // a first run.
    DWORD value = initial.*row.option;
    key.GetDWord(row.name, value);
    known[row.name] = value;
    this->*row.option = value != 0;
  }
  if (DWORD value = 0; key.GetDWord(kAutoStackVariable, value) && isForThisProfile(key))
    setIntegerVariable(kAutoStackVariable, static_cast<short>(value));
  // Remembers what the variable holds now, not what the registry said. A value stored for another
  // profile thus isn't overwritten until the user changes the variable.
  if (const auto value = integerVariable(kAutoStackVariable))
    known[kAutoStackVariable] = static_cast<DWORD>(*value);
}

void InplaceOptions::saveEditorOptions() {
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, editorKey());
  for (const Row& row : kEditorOptions) keep(key, row.name, this->*row.option, *this);
  saveAutoStackVariable();
}

void InplaceOptions::saveAutoStackVariable() {
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, editorKey());
  const auto value = integerVariable(kAutoStackVariable);
  // The profile's name is written along with a new value alone, so that the two stay a pair.
  if (value && keep(key, kAutoStackVariable, static_cast<DWORD>(*value), *this))
    key.SetString(kAutoStackProfile, kxutCurrentProfileName());
  keep(key, L"AutoStack", autoStack(), *this);
}

// Stacking counts as on when the variable can't be read.
bool InplaceOptions::autoStack() { return integerVariable(kAutoStackVariable).value_or(1) != 0; }
void InplaceOptions::setAutoStack(bool on) { setIntegerVariable(kAutoStackVariable, on); }

void InplaceOptions::loadPromptOptions() {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, dialogSettingsPath(L"Options"));
  for (const Row& row : kQuestions) {
    DWORD isAnswered = 0;
    key.GetDWord(row.name, isAnswered);
    known[row.name] = isAnswered;
    // The stored sense is the reverse of the member's: 1 means answered for good, so the question
    // is off. A missing value leaves 0, and the question is asked.
    this->*row.option = isAnswered == 0;
  }
}

void InplaceOptions::savePromptOptions() {
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, dialogSettingsPath(L"Options"));
  for (const Row& row : kQuestions) keep(key, row.name, !(this->*row.option), *this);
}
