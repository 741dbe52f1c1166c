#pragma once

#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "kxbase/registry.h"

// What is registered with the host at run time: classes beyond its own, protocol extensions, objects by name
// and by number.
struct Rx {
  std::vector<std::unique_ptr<KxRxClass>> addedClasses;
  std::map<std::pair<const KxRxClass*, const KxRxClass*>, KxRxObject*> extensions;
  KxRxDictionary registry;
  KxRxDictionary namedServices;
  std::map<int, KxRxObject*> services;
};

// Thrown where the host would end the process.
struct HostAborted {
  std::wstring text;
};
