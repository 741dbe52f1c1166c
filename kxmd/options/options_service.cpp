#include "options/options_service.h"

#include "access/resource_scope.h"
#include "options/options_dialog.h"

void CKxOptions::showDialog(int tab) {
  const ResourceModuleScope resources;
  COptionsDlg(tab).DoModal();
}

void CKxOptions::showFilesNode(const wchar_t* name) {
  const ResourceModuleScope resources;
  COptionsDlg(0, name).DoModal();
}

void installOptions() { CVrSystem::instance()->vrNamedObjects()->add(CVrOptions::kName, new CKxOptions); }
