/*
 * Implements the frame interface that extensions call, and keeps the small state such calls leave
 * behind: callbacks, the interaction mode, calls put off until later and the depth of modal input.
 * The fields in the public part can be read and changed directly by whoever holds this class,
 * while the queue and the counter are reached only through methods. runDeferredCalls and
 * hasModalInput don't come from the interface.
 */
#pragma once

#include <deque>

#include "kxcore/frame_services.h"

class FrameServices : public CVrFrameServices {
 public:
  void setFrameQueryCallback(QueryCallback callback) override;
  // Forwards its argument unchanged: it is what gets set, not a callback to look up and remove.
  void resetFrameCallback(QueryCallback callback) override { setFrameQueryCallback(callback); }
  void setPushInformationCallback(PushInformationCallback callback) override;

  CWnd* mainFrame() override;
  KxApDocument* documentOfWindow(HWND window) override;
  void holdFrameUpdates(bool hold) override;
  int trackPopupMenu(HMENU menu, int x, int y, int alignment, int options) override;
  void showCommandLine(bool show, int options) override;
  void showWindowManager() override;

  int interactionMode() const override { return interactionMode_; }
  // The number is kept as it comes, without a check of its range.
  void setInteractionMode(int mode) override { interactionMode_ = mode; }
  KxApDocument* inputDocument() const override;
  void setInputDocument(KxApDocument* document) override;
  void setTypingStartsCommands(bool on) override;
  void setAccelerators(HACCEL table, AcceleratorCommand command) override;
  void releaseAccelerators(HACCEL table) override;
  void runModalInput() override;
  void endModalInput() override;
  int messageBox(const wchar_t* caption, const wchar_t* text, UINT style) override;
  int chooseDrawingFiles(KxArray<KxString>& names, bool& readOnly, int mode,
                         const wchar_t* initialName) override;
  void loadApplications(KxArray<KxString>& paths) override;
  void unloadApplications(KxArray<KxString>& paths) override;
  void postDeferredCall(DeferredCall callback, void* data) override;
  void exitApplication() override;
  void refreshFrame() override;
  void updateFrame() override;
  void afterUndoRedo(KxApDocument* document) override;
  void showRecoveryPane(bool show) override;
  void showLayoutControl() override;
  CVrObjectMenus* objectMenus() override;

  void runDeferredCalls();
  // A text is edited, which the current drawing has to outlive.
  bool hasModalInput() const { return modalInputs_ > 0; }

  QueryCallback frameQuery = nullptr;
  PushInformationCallback pushInformation = nullptr;
  bool commandLineShown = true;

 private:
  // Holds data as a bare pointer and doesn't own it, so whatever it points to has to stay valid
  // until the call has run.
  struct Deferred {
    DeferredCall callback;
    void* data;
  };
  std::deque<Deferred> deferred_;
  AcceleratorCommand accelerated_ = nullptr;  // gets the commands of keys
  int interactionMode_ = 0;
  // A count and not a flag: with two running, the end of the inner one leaves 1, and hasModalInput
  // still answers true.
  int modalInputs_ = 0;  // that run, each inside the one before it
};
