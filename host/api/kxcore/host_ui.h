#pragma once

#include "kxbase/string.h"
#include "win/gdi.h"

// What the user wants of copied objects.
struct CVrExchangeSettings {
  short pictures = 2;  // 0 for none, 1 for no bitmap beside a metafile
  short pictureExtents =
      0;  // 0 for the whole screen, 2 for what is seen of the objects, else for all of them
  short pictureRendering = 0;  // 1 switches the picture service's second switch on
  short drawingVersion = 1;    // 0 for the format of earlier programs
  short viewList = 0;          // in which views the preview of a dragged drawing is seen
};
class KxDbDatabase;

// The bars and panels of the host's main window.
class CVrHostUi {
 public:
  virtual ~CVrHostUi();
  virtual void showInterfaceBars(bool show) = 0;
  // Of the table that the host draws its own windows with.
  virtual COLORREF interfaceColor(int number) const = 0;
  // How objects are marked that a pick would choose; below 0 they aren't for now.
  virtual short pickPreview() const = 0;
  virtual void setPickPreview(short mode) = 0;
  virtual const CVrExchangeSettings& exchangeSettings() const = 0;

  // The graphics card: its name, its driver and what it can do, counted from 0.
  virtual KxString graphicsText(int number) const = 0;
  // Whether it may draw the views, or the reason why not.
  virtual bool isAccelerationSupported() const = 0;
  virtual int accelerationObstacle() const = 0;
  virtual bool isAccelerated() const = 0;
  virtual void setAccelerated(bool on) = 0;
  virtual void setAccelerationAtStart(int value) = 0;
  // Whether shapes are drawn finer, at the price of speed.
  virtual bool drawsFinely() const = 0;
  virtual void setDrawsFinely(bool on) = 0;
  // 1 for a drawing whose layout must keep its place when the graphics change.
  virtual int keepsLayoutPlace(const KxDbDatabase* drawing) const = 0;
};
