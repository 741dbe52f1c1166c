#pragma once

#include "kxcore/options_service.h"

// Opens the dialog for the host.
class CKxOptions : public CVrOptions {
 public:
  void showDialog(int tab) override;
  void showFilesNode(const wchar_t* name) override;
};
void installOptions();
