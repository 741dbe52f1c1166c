#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

// A certificate by what people see of it.
struct Certificate {
  std::wstring subject;
  std::wstring issuer;
  std::int64_t expiry = 0;  // in seconds since 1970, universal time
  std::wstring friendlyName;
  bool isProtected = false;  // it can't be removed
};

// By the names of their stores.
struct Certificates {
  std::map<std::wstring, std::vector<std::shared_ptr<Certificate>>> stores;
  unsigned long lastError = 0;
};
