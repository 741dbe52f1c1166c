#pragma once

class CVrInputCenter;

void cmdPan();
void cmdRtPan();
void cmdRtZoom();

// Lets the user zoom the view with the mouse until he ends it.
void runRealtimeZoom(CVrInputCenter& view);

// The same for the current view.
extern "C" void kxmdZoomRealtime();
