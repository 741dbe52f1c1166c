/*
 * Provides the graphics manager and what it creates: kernels, devices, models and, through a
 * kernel, views. Objects are created by made() and deleted by gone(), which keep the machine's
 * ledger in step. A device only places its views in its window; it doesn't own them.
 */
#include "kxgs/device.h"

#include <algorithm>

#include "host/kxgs/device_view.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

KxGsModel::~KxGsModel() = default;
KxGsGraphicsKernel::~KxGsGraphicsKernel() = default;
KxGsDevice::~KxGsDevice() = default;
KxGsManagerEx::~KxGsManagerEx() = default;

namespace {

template <typename Object>
Object* made(const wchar_t* kind, Object* object) {
  Machine::current().ledger.take(kind);
  return object;
}
template <typename Object>
void gone(const wchar_t* kind, Object* object) {
  // The kind must be the same text as in made(), or the ledger doesn't balance. Null is allowed
  // and leaves the ledger alone.
  if (object) Machine::current().ledger.give(kind);
  delete object;
}

class Kernel : public KxGsGraphicsKernel {
 public:
  KxGsDeviceView* createView() override { return made(L"view of a device", new DeviceView); }
  void deleteView(KxGsDeviceView* view) override { gone(L"view of a device", view); }
};

class Device : public KxGsDevice {
 public:
  explicit Device(HWND window) : window_(window) {}

  void setUserGiContext(KxGiContext* context) override {
    // The call is only logged, with 1 for a context and 0 for none; the context isn't kept.
    Machine::current().calls.add(L"setUserGiContext", L"%d", context != nullptr);
  }
  void onSize(int width, int height) override {
    size_ = {width, height};
    for (DeviceView* view : views_) view->placeIn(window_, size_);
  }
  void add(KxGsDeviceView* view) override {
    // The view must come from Kernel::createView(), which makes a DeviceView; the cast doesn't
    // check that. It is placed at once, since onSize() reaches only views already in the list.
    views_.push_back(static_cast<DeviceView*>(view));
    views_.back()->placeIn(window_, size_);
  }
  void erase(KxGsDeviceView* view) override {
    // A view that isn't in the list is left as it is. One that was is taken out of the window but
    // not deleted; that remains for deleteView().
    if (std::erase(views_, view)) static_cast<DeviceView*>(view)->placeIn(nullptr, size_);
  }

 private:
  HWND window_;
  POINT size_;
  std::vector<DeviceView*> views_;
};

class Manager : public KxGsManagerEx {
 public:
  KxGsGraphicsKernel* createGraphicsKernel() override { return made(L"graphics kernel", new Kernel); }
  void deleteGraphicsKernel(KxGsGraphicsKernel* kernel) override { gone(L"graphics kernel", kernel); }
  KxGsDevice* createDevice(KxGsGraphicsKernel*, HWND window) override {
    return made(L"graphics device", new Device(window));
  }
  void destroyDevice(KxGsDevice* device) override { gone(L"graphics device", device); }
  KxGsModel* createModel(KxGsGraphicsKernel*) override { return made(L"graphics model", new KxGsModel); }
  void destroyModel(KxGsModel* model) override { gone(L"graphics model", model); }
};

}  // namespace

KxGsManagerEx* kxgsGetGsManager(void*) {
  // Created at the first call and shared by all callers, who mustn't delete it. The argument is
  // ignored.
  static Manager manager;
  return &manager;
}
