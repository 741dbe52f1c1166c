#pragma once

#include "win/dispatch.h"
#include "win/memory.h"

// Where an object writes itself to.
class IStream : public IUnknown {
 public:
  virtual HRESULT Write(const void* data, unsigned long size, unsigned long* written) = 0;

 protected:
  ~IStream() = default;
};

class IPersistStream : public IUnknown {
 public:
  virtual HRESULT Save(IStream* stream, BOOL isSavedThen) = 0;

 protected:
  ~IPersistStream() = default;
};

class IPersistFile : public IUnknown {
 public:
  virtual HRESULT Save(LPCWSTR path, BOOL remembersPath) = 0;

 protected:
  ~IPersistFile() = default;
};

constexpr IID IID_IPersistStream{0x109, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
constexpr IID IID_IPersistFile{0x10B, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};

// A stream over global memory; new memory when none is given. The memory goes with it if that is wanted.
HRESULT CreateStreamOnHGlobal(HGLOBAL memory, BOOL freesMemory, IStream** stream);
// The memory of such a stream, which stays its own.
HRESULT GetHGlobalFromStream(IStream* stream, HGLOBAL* memory);
HRESULT OleSaveToStream(IPersistStream* object, IStream* stream);
