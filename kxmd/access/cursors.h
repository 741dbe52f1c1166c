#pragma once

// The module's own cursors, by the numbers of their resources.
constexpr int kOrbitCursor = 50000;
constexpr int kZoomCursor = 50001;
constexpr int kPanCursor = 50002;
constexpr int kZoomWindowCursor = 50003;
constexpr int kOrbitHorizontalCursor = 50004;
constexpr int kOrbitUpCursor = 50005;
constexpr int kOrbitRollCursor = 50006;
constexpr int kFormatCopyCursor = 50007;
