#pragma once

// The controls of the purge dialog.
constexpr int kPurgeFrame = 40021, kViewPurgeable = 40022, kViewKept = 40023, kPurgeableTree = 40024,
              kConfirm = 40025, kNested = 40026, kEmptyObjects = 40027, kPurgeButton = 40028,
              kPurgeAllButton = 40029, kCloseButton = 40030, kHelpButton = 40031, kKeptTree = 40032,
              kReason = 40033, kPurgeableLabel = 40034, kKeptLabel = 40035, kOptionsFrame = 40036,
              kOrphaned = 40037;
