/*
 * The host's answer to which clipboard formats belong to which kind.
 */
#pragma once

#include "kxcore/data_manager.h"

class HostDataManager : public DataManager {
 public:
  KxArray<UINT> formats(Kind kind) const override;
};
