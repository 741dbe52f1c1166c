#pragma once

#include "dialogs/control_tips.h"
#include "kstx/tab_dialog.h"
#include "maintenance/references/refedit_dialog_ids.h"
#include "maintenance/references/refedit_request.h"

// A check box, and the name under which the dialog remembers it.
struct RefEditOption {
  int control;
  const wchar_t* name;
  bool initially;
  bool RefEditRequest::*wish;
};
constexpr RefEditOption kRefEditOptions[] = {
    {kUniqueNames, L"CreateUniqueSymbol", true, &RefEditRequest::createUniqueNames},
    {kShowAttributeDefinitions, L"AttdefVisible", false, &RefEditRequest::showAttributeDefinitions},
    {kLockOthers, L"LockEntities", true, &RefEditRequest::lockOthers},
};

class CSettingsPage : public Explained<CKxUiTabChildDialog> {
 public:
  CSettingsPage();

 protected:
  BOOL OnInitDialog() override;
};
