#pragma once

#include <string>
#include <utility>
#include <vector>

#include "kxbase/rx_object.h"

// Objects by name, in the order in which they were added. The dictionary owns none of them.
class KxRxDictionary : public KxRxObject {
  KXRX_DECLARE(KxRxDictionary)

 public:
  KxRxObject* at(const wchar_t* key) const;
  // Replaces an entry of the same name and answers the object that stood there.
  KxRxObject* atPut(const wchar_t* key, KxRxObject* object);
  KxRxObject* remove(const wchar_t* key);

  const std::vector<std::pair<std::wstring, KxRxObject*>>& entries() const { return entries_; }

 private:
  std::vector<std::pair<std::wstring, KxRxObject*>> entries_;
};

// The host's system registry: its well-known objects by name.
KxRxDictionary* kxrxSysRegistry();

KxRxObject* kxrxGetService(int number);
KxRxObject* kxrxSetService(int number, KxRxObject* service);
