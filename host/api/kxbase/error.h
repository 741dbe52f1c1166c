#pragma once

namespace KstxEx {
enum ErrorStatusEx { eNotThatKindOfClass = 3001, eObjectUnavailable = 3002, eIntegerOverflow = 3037 };
}

// What the host throws where no status can be answered.
class KxError {
 public:
  explicit KxError(KstxEx::ErrorStatusEx status) : status_(status) {}

  KstxEx::ErrorStatusEx status() const { return status_; }

 private:
  KstxEx::ErrorStatusEx status_;
};
