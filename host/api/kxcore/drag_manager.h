#pragma once

#include "afx/ole_data.h"
#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxcore/system.h"
#include "kxdb/object_id.h"
#include "win/bitmaps.h"

class COleClientItem;

// What the target of a drag does with what is dropped on it, and the keys that say which the user wants.
constexpr DWORD DROPEFFECT_NONE = 0;
constexpr DWORD DROPEFFECT_COPY = 1;
constexpr DWORD DROPEFFECT_MOVE = 2;

// Something that the user drags over a window. Points are in the window's pixels.
class CVrDropTarget {
 public:
  virtual ~CVrDropTarget();
  virtual HWND window() const = 0;
  virtual DWORD dragEnter(const COleDataObject& data, DWORD keys, const POINT& at) {
    return dragOver(data, keys, at);
  }
  virtual void dragLeave() {}
  virtual DWORD dragOver(const COleDataObject& data, DWORD keys, const POINT& at);
  // Carries out what was dropped.
  virtual bool performDrop() = 0;
  virtual bool drop(const COleDataObject& data, DWORD effect, const POINT& at);
  virtual DWORD dropEx(const COleDataObject&, DWORD /*usual*/, DWORD /*allowed*/, const POINT&) {
    return kNotHandled;
  }
  virtual void declareKinds() = 0;
  // The drag is over without a drop.
  virtual void endDrag() {}

  static constexpr DWORD kNotHandled = 0xFFFFFFFF;
};

// Asked before a target does anything itself. Any answer but 0 means that the event was handled.
class CVrDropHandler {
 public:
  virtual ~CVrDropHandler();
  virtual DWORD enter(HWND, const COleDataObject&, DWORD /*keys*/, const POINT&) { return 0; }
  virtual DWORD over(HWND, const COleDataObject&, DWORD /*keys*/, const POINT&) { return 0; }
  virtual DWORD drop(HWND, const COleDataObject&, DWORD /*effect*/, const POINT&) { return 0; }
  virtual DWORD dropEx(HWND, const COleDataObject&, DWORD /*usual*/, DWORD /*allowed*/, const POINT&) {
    return 0;
  }
  virtual void leave(HWND) {}
};

struct CVrDragItem {
  enum Kind { kNone = 0, kDrawing = 1, kText = 2, kTool = 3, kObject = 5 };

  Kind kind = kNone;
  KxString payload = {};             // the path of a drawing, or a text
  KxString command = {};             // of a tool
  bool isOwn = false;                // the drawing holds objects of the one that they are dragged in
  bool asksAttributes = false;       // once the drawing was taken apart
  KxGePoint3d basePoint = {};        // in user coordinates
  bool isEnabled = true;             // of a tool
  HICON icon = nullptr;              // of a tool
  COleClientItem* object = nullptr;  // of another program
};

// Among the host's named callbacks: follows what the user drags, and tells the target that he drags it over.
class CVrDragManager : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"key_DragMgr";

  virtual void addTarget(CVrDropTarget* target) = 0;
  virtual void removeTarget(CVrDropTarget* target) = 0;
  virtual void declareKind(CVrDropTarget* target, CVrDragItem::Kind kind) = 0;

  // What is dragged; null when the target can't take it.
  virtual const CVrDragItem* query(const CVrDropTarget* target, const COleDataObject& data) const = 0;
  virtual bool isUsable(const CVrDragItem& item) const = 0;
  virtual bool drop(CVrDropTarget* target, const COleDataObject& data, bool moves, const POINT& at) = 0;

  // Of the last drop. The code says what to do with a drawing: 1 to move its objects here, 2 to copy them, 3
  // to make a block of them; 0 and below to insert it.
  virtual const CVrDragItem* item(CVrDragItem::Kind kind) const = 0;
  virtual int dropPlace(POINT& at) const = 0;

  // Whether the right button drags.
  virtual bool isRightButton() const = 0;
  virtual void setRightButton(bool on) = 0;
  virtual void reset(int options) = 0;

  // Null where none is set; the first one isn't asked for drops that choose their effect.
  virtual CVrDropHandler* firstHandler() const = 0;
  virtual KxArray<CVrDropHandler*> handlers() const = 0;
};

// Among the host's named objects: copies objects into a block, transformed.
class CVrDeepCloneEntity : public CVrUnknown {
 public:
  static constexpr const wchar_t* kName = L"CVrDeepCloneEntity";
  // On a failure nothing is copied.
  virtual bool clone(KxDbObjectId owner, const KxArray<KxDbObjectId>& objects,
                     const KxGeMatrix3d& transform) = 0;
};
