#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "win/accelerators.h"
#include "win/menus.h"

class CVrObjectMenus;
class CWnd;
class KxApDocument;

// What the main window does for others.
class CVrFrameServices {
 public:
  using QueryCallback = int (*)();
  using DeferredCall = void (*)(void*);
  using AcceleratorCommand = bool (*)(unsigned id);
  using PushInformationCallback = int (*)();

  virtual ~CVrFrameServices();

  virtual void setFrameQueryCallback(QueryCallback callback) = 0;
  // Withdraws the callback when given none.
  virtual void resetFrameCallback(QueryCallback callback) = 0;
  // Called once the application has started; none when given null.
  virtual void setPushInformationCallback(PushInformationCallback callback) = 0;

  virtual CWnd* mainFrame() = 0;
  // The document that a window shows, also through its children.
  virtual KxApDocument* documentOfWindow(HWND window) = 0;
  // Nothing in the frame is drawn anew while they are held.
  virtual void holdFrameUpdates(bool hold) = 0;
  // Answers the id of the item that was chosen, or 0.
  virtual int trackPopupMenu(HMENU menu, int x, int y, int alignment, int options) = 0;
  virtual void showCommandLine(bool show, int options) = 0;
  virtual void showWindowManager() = 0;

  // What the frame expects of the user, as it enables its own parts for it.
  virtual int interactionMode() const = 0;
  virtual void setInteractionMode(int mode) = 0;
  // The document that gets the user's input.
  virtual KxApDocument* inputDocument() const = 0;
  virtual void setInputDocument(KxApDocument* document) = 0;
  // Whether what is typed without a prompt goes to the command line.
  virtual void setTypingStartsCommands(bool on) = 0;
  // Keys that the hooks leave over give their commands to the callback, which answers whether it took them.
  virtual void setAccelerators(HACCEL table, AcceleratorCommand command) = 0;
  virtual void releaseAccelerators(HACCEL table) = 0;
  // Gives all that the user does to the drawing view, for as long as an edit in it lasts.
  virtual void runModalInput() = 0;
  virtual void endModalInput() = 0;

  // Answers the id of the button that closed the box.
  virtual int messageBox(const wchar_t* caption, const wchar_t* text, UINT style) = 0;
  // Asks which drawings to open; answers 0 when there are some.
  virtual int chooseDrawingFiles(KxArray<KxString>& names, bool& readOnly, int mode,
                                 const wchar_t* initialName) = 0;

  // Loads or unloads files by their types. Leaves in the list those for which it was done.
  virtual void loadApplications(KxArray<KxString>& paths) = 0;
  virtual void unloadApplications(KxArray<KxString>& paths) = 0;

  // Calls back once no command runs.
  virtual void postDeferredCall(DeferredCall callback, void* data) = 0;
  // Ends the session when the command that runs has ended.
  virtual void exitApplication() = 0;

  virtual void refreshFrame() = 0;
  virtual void updateFrame() = 0;
  // To be called when steps of the document's history were undone or redone.
  virtual void afterUndoRedo(KxApDocument* document) = 0;
  // The list of drawings that were kept when a session ended without saving them.
  virtual void showRecoveryPane(bool show) = 0;
  virtual void showLayoutControl() = 0;
  virtual CVrObjectMenus* objectMenus() = 0;
};
