#pragma once

#include "afx/controls.h"
#include "dialogs/explained_dialog.h"
#include "session/vba/projects.h"

// The macros of all loaded projects or of one. Each entry of the list holds a reference to its macro.
class CKxVBARunDlg : public CExplainedDialog {
 public:
  explicit CKxVBARunDlg(bool openedFromManager);

  BOOL DestroyWindow() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnScopeChanged();
  void OnNameChanged();
  void OnMacroChanged();
  void OnDescriptionChanged();
  void OnRun();
  void OnStepInto();
  void OnEdit();
  void OnCreateMacro();
  void OnDelete();
  void OnManager();
  void OnOptions();

  DECLARE_MESSAGE_MAP()

 private:
  // The entry whose text is the typed name; negative when there is none.
  int namedEntry() const;
  // The same for what only a listed macro can do; tells the user when there is none.
  int wantedEntry() const;
  // None for a negative entry.
  IVbaProcedure* macroAt(int entry) const;
  // The reference is the caller's.
  CodeObject<IVbaProcedure> takeMacro(int entry);
  CVrVBAProject* scopeProject() const;

  void fillScopes();
  void listScope();
  void listMacros(CVrVBAProject& project, bool withLocation);
  void listAll(bool embedded);
  void clearMacros();
  void selectFirst();
  void setExtent();
  void showDescription();

  CListBox macros_;
  CComboBox scopes_;
  KxString newDescription_;  // typed for a macro that isn't made yet
  const bool openedFromManager_;
};

// Answers the dialog's result; 0 when macros can't be used, or when the user wants to go back to the manager.
std::intptr_t showVbaMacrosDialog(bool openedFromManager);
