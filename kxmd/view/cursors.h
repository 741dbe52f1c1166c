#pragma once

// The module's own cursors, by the numbers of their resources.
constexpr int kZoomCursor = 50001;
constexpr int kPanCursor = 50002;
constexpr int kZoomWindowCursor = 50003;
