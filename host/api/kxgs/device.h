#pragma once

#include "kxgs/view.h"
#include "win/gdi.h"

class KxGiContext;
class KxGiDrawable;

// What is kept of drawables between two pictures.
class KxGsModel {
 public:
  virtual ~KxGsModel();
};

// A view in a window of its own, which shows only the drawables that it is given. It owns none of them.
class KxGsDeviceView : public KxGsView {
 public:
  // Its place in the window, from 0 to 1 with y up.
  virtual void setViewport(const KxGePoint2d& lowerLeft, const KxGePoint2d& upperRight) = 0;
  virtual bool isPointInViewport(int x, int y) const = 0;

  virtual void setViewportBorderVisibility(bool visible) = 0;
  virtual void setViewportBorderProperties(COLORREF color, int weight) = 0;
  virtual void getViewportBorderProperties(COLORREF& color, int& weight) const = 0;
  virtual void setViewportSplitterBoxVisibility(bool visible) = 0;

  virtual void add(KxGiDrawable* drawable, KxGsModel* model) = 0;
  virtual void eraseAll() = 0;
  // The next update draws it anew.
  virtual void invalidate() = 0;
  virtual void update() = 0;
};

// Makes the views of a device.
class KxGsGraphicsKernel {
 public:
  virtual ~KxGsGraphicsKernel();
  virtual KxGsDeviceView* createView() = 0;
  virtual void deleteView(KxGsDeviceView* view) = 0;
};

// A window that views can be shown in.
class KxGsDevice {
 public:
  virtual ~KxGsDevice();
  // It must live as long as the device, or until there is another one.
  virtual void setUserGiContext(KxGiContext* context) = 0;
  virtual void onSize(int width, int height) = 0;
  virtual void add(KxGsDeviceView* view) = 0;
  virtual void erase(KxGsDeviceView* view) = 0;
};

// Whoever has one of these made must have it deleted too.
class KxGsManagerEx {
 public:
  virtual ~KxGsManagerEx();
  virtual KxGsGraphicsKernel* createGraphicsKernel() = 0;
  virtual void deleteGraphicsKernel(KxGsGraphicsKernel* kernel) = 0;
  virtual KxGsDevice* createDevice(KxGsGraphicsKernel* kernel, HWND window) = 0;
  virtual void destroyDevice(KxGsDevice* device) = 0;
  virtual KxGsModel* createModel(KxGsGraphicsKernel* kernel) = 0;
  virtual void destroyModel(KxGsModel* model) = 0;
};

KxGsManagerEx* kxgsGetGsManager(void* view);
