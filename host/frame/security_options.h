#pragma once

#include "kxcore/security_options.h"

class SecurityOptions : public CVrSecurity {
 public:
  void showOptions(int page) override;
};
