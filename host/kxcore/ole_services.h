/*
 * Declares the one class behind two interfaces, the service for OLE frames and the OLE manager, so
 * that both work on the same host part. The frames hold the sizes; the class has no state of its
 * own.
 */
#pragma once

#include "kxcore/ole_services.h"

class OleFrames : public OleFrameService, public KxOleManageInterface {
 public:
  void recordNaturalExtent(KxDbOle2Frame* frame, int width, int height) override;
  void refresh(KxDbOle2Frame* frame, bool redraw) override;
  /* The int results of this and the next method are truth values, not sizes. */
  int hasNaturalExtent(const KxDbOle2Frame* frame) const override;
  int isNaturalExtentCurrent(const KxDbOle2Frame* frame) const override;
  double naturalWidth(const KxDbOle2Frame* frame) const override;
  double naturalHeight(const KxDbOle2Frame* frame) const override;
  void prepareLink(KxDbOle2Frame* frame) override;
  /* The implementation takes every block whatever the options are. */
  void collectItems(KxDbDatabase* drawing, int options, KxArray<COleClientItem*>& items,
                    KxArray<KxDbObjectId>& frames) override;
  void beforePaste() override;
  void afterPaste() override;
  void afterLinks() override;
};
