#pragma once

#include <mutex>

// A lock that its holder may take again.
class KxMutex {
 public:
  void lock() { mutex_.lock(); }
  void unlock() { mutex_.unlock(); }

 private:
  std::recursive_mutex mutex_;
};
