#pragma once

#include "kxbase/registry.h"
#include "kxgi/picture_service.h"

inline KxGiPictureService* pictureService() {
  return KxGiPictureService::cast(kxrxGetService(KxGiPictureService::kNumber));
}
