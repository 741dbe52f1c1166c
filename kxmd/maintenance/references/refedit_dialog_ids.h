#pragma once

// The controls of the dialog and its pages.
constexpr int kRefEditTabs = 42853, kNestingTree = 42854, kXrefPath = 42855, kSelectAutomatically = 42856,
              kPromptToSelect = 42857, kBlockPreview = 42858, kUniqueNames = 42859,
              kShowAttributeDefinitions = 42860, kLockOthers = 42861, kPreviewLabel = 42862,
              kPathLabel = 42863;
constexpr unsigned kIdentifyTemplate = 42851, kSettingsTemplate = 42852;
