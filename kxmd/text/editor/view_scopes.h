#pragma once

class CVrInputCenter;
class IKstxDrawingSurface;

// The view knows that something in it is edited.
class ViewEditingMode {
 public:
  ViewEditingMode();
  ~ViewEditingMode();
  ViewEditingMode(const ViewEditingMode&) = delete;
  ViewEditingMode& operator=(const ViewEditingMode&) = delete;

 private:
  CVrInputCenter* const view_;
};

// A command holds back what it changes in the view. During an edit the user sees it at once.
class VisibleChanges {
 public:
  VisibleChanges();
  ~VisibleChanges();
  VisibleChanges(const VisibleChanges&) = delete;
  VisibleChanges& operator=(const VisibleChanges&) = delete;

 private:
  IKstxDrawingSurface* const surface_;
};
