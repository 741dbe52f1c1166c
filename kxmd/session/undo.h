#pragma once

class KxDbDatabase;
class KxEdUndoController;

void cmdUndo();
void cmdU();
void cmdRedo();
void cmdMredo();

// Bits of UNDOCTL.
constexpr int kUndoOn = 1;
constexpr int kUndoOneStep = 2;
constexpr int kUndoAuto = 4;
constexpr int kUndoGroupBegun = 8;
constexpr int kUndoCombinesZooms = 16;
constexpr int kUndoCombinesLayers = 32;

int undoControl();

// The working drawing and the host's control of its history.
struct UndoHistory {
  KxDbDatabase* database = nullptr;
  KxEdUndoController* controller = nullptr;

  // Whether there is one that may go back and forth now.
  bool isReady() const;
};

UndoHistory workingHistory();

// Brings the screen up to date after steps were undone or redone.
void showUndoResult();
