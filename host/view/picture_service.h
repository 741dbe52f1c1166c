/*
 * Declares the service that draws pictures of a drawing into a device context, with an interrupt
 * that stays in force for all later calls until another is set.
 */
#pragma once

#include <cstdint>

#include "kxgi/picture_service.h"

class PictureService : public KxGiPictureService {
 public:
  bool drawEntities(KxDbDatabase& drawing, HDC context, const RECT& place,
                    const KxArray<KxDbEntity*>& entities, const KxGiPictureLook& look) override;
  bool drawBlock(KxDbDatabase& drawing, HDC context, const RECT& place, KxDbObjectId block,
                 const KxGiPictureLook& look) override;
  bool drawCurrentLayout(HDC context, int width, int height) override;
  void setInterrupt(KxInterrupt* interrupt) override { interrupt_ = interrupt; }
  void setSwitchA(bool on) override;
  void setSwitchB(bool on) override;

  std::int64_t drawingTime = 0;  // milliseconds that a block takes on the machine's clock

 private:
  // Borrowed, not owned: whoever sets it must keep it alive while pictures are drawn.
  KxInterrupt* interrupt_ = nullptr;
};
