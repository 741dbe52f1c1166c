#pragma once

#include "kxdb/object_id.h"

class InplaceSession;
class KxDbDatabase;

// A drawing can show its texts as boxes. Those that are being typed are shown as text all the same, where
// that is quickly done.
class QtextGuard {
 public:
  QtextGuard(const InplaceSession& session, KxDbObjectId textStyle);
  ~QtextGuard();
  QtextGuard(const QtextGuard&) = delete;
  QtextGuard& operator=(const QtextGuard&) = delete;

 private:
  void setQuickText(bool on);

  KxDbDatabase* const drawing_;
  bool isSuspended_ = false;
};
