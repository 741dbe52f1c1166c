/*
 * Keeps what is written to a stream in a block of global memory, and hands that block out again.
 * OleSaveToStream has an object write itself into a stream, which may be one of these.
 */
#include "win/streams.h"

#include "platform/machine/memory.h"
#include "platform/ole/counted.h"
#include "platform/ole/status.h"

namespace {

class MemoryStream : public Counted<IStream> {
 public:
  // Without a given block an empty one is made. If frees is false, the block outlives the stream
  // and is left to the caller.
  MemoryStream(HGLOBAL memory, bool frees)
      : memory_(memory ? memory : GlobalAlloc(GMEM_MOVEABLE, 0)), frees_(frees) {}
  ~MemoryStream() override {
    if (frees_) GlobalFree(memory_);
  }

  HRESULT QueryInterface(const IID& id, void** object) override {
    return id == IID_IUnknown ? giveInterface<IStream>(*this, object) : E_NOINTERFACE;
  }
  HRESULT Write(const void* data, unsigned long size, unsigned long* written) override {
    // Looked up at each write, so a handle that is no longer known gives E_FAIL.
    GlobalMemory::Block* block = Machine::current().memory.find(memory_);
    if (!block) return E_FAIL;
    const auto* bytes = static_cast<const BYTE*>(data);
    // Appends, so what the block held before stays in front.
    block->insert(block->end(), bytes, bytes + size);
    if (written) *written = size;
    return S_OK;
  }

  HGLOBAL memory() const { return memory_; }

 private:
  const HGLOBAL memory_;
  const bool frees_;
};

}  // namespace

HRESULT CreateStreamOnHGlobal(HGLOBAL memory, BOOL freesMemory, IStream** stream) {
  const HRESULT status = statusOf(L"CreateStreamOnHGlobal");
  *stream = SUCCEEDED(status) ? new MemoryStream(memory, freesMemory) : nullptr;
  return status;
}

HRESULT GetHGlobalFromStream(IStream* stream, HGLOBAL* memory) {
  // A null stream, or one of another class, gives E_FAIL.
  const auto* own = dynamic_cast<MemoryStream*>(stream);
  if (!own) return E_FAIL;
  *memory = own->memory();
  return statusOf(L"GetHGlobalFromStream");
}

HRESULT OleSaveToStream(IPersistStream* object, IStream* stream) {
  const HRESULT status = statusOf(L"OleSaveToStream");
  return SUCCEEDED(status) ? object->Save(stream, TRUE) : status;
}
