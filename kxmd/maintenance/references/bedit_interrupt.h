#pragma once

#include <cstdint>

#include "kxbase/interrupt.h"
#include "kxgi/picture_service.h"

// Gives a picture up that takes too long.
class KxBeditInterrupt : public KxInterrupt {
 public:
  // Only pictures of a service that is given can be given up.
  explicit KxBeditInterrupt(KxGiPictureService* service);
  ~KxBeditInterrupt() override;
  KxBeditInterrupt(const KxBeditInterrupt&) = delete;
  KxBeditInterrupt& operator=(const KxBeditInterrupt&) = delete;

  int check() override;
  std::uint64_t elapsedMilliseconds() const;
  bool isStopped() const { return isStopped_; }

 private:
  const std::uint64_t start_;
  KxGiPictureService* owner_;
  bool isStopped_ = false;
};
