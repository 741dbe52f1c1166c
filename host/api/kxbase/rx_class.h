#pragma once

#include <string>
#include <vector>

class KxRxObject;

// The run-time record of a class.
class KxRxClass {
 public:
  using Constructor = KxRxObject* (*)();

  KxRxClass(const wchar_t* name, KxRxClass* parent, Constructor constructor, const wchar_t* dxfName);
  ~KxRxClass();
  KxRxClass(const KxRxClass&) = delete;
  KxRxClass& operator=(const KxRxClass&) = delete;

  const wchar_t* name() const { return name_.c_str(); }
  const wchar_t* dxfName() const { return dxfName_.empty() ? nullptr : dxfName_.c_str(); }
  KxRxClass* myParent() const { return parent_; }
  bool isDerivedFrom(const KxRxClass* ancestor) const;
  // A new object, or null when the class can't be made by name.
  KxRxObject* create() const { return constructor_ ? constructor_() : nullptr; }

  // Protocol extensions: objects that add the operations of a further class to every object of this one.
  KxRxObject* addX(KxRxClass* protocol, KxRxObject* extension);
  KxRxObject* delX(KxRxClass* protocol);
  // The extension of this class or its nearest ancestor.
  KxRxObject* getX(const KxRxClass* protocol) const;

 private:
  std::wstring name_;
  std::wstring dxfName_;
  KxRxClass* parent_;
  Constructor constructor_;
};

KxRxClass* kxrxFindKxRxClass(const wchar_t* name);
// All classes that there are now.
const std::vector<KxRxClass*>& kxrxClassDictionary();
KxRxClass* newKxRxClass(const wchar_t* name, const wchar_t* parentName, int proxyFlags,
                        KxRxClass::Constructor constructor, const wchar_t* dxfName, const wchar_t* appName);
void deleteKxRxClass(KxRxClass* record);

// Ends the application; does not return.
[[noreturn]] void kxrx_abort(const wchar_t* text);
