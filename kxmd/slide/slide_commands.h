#pragma once

// MSLIDE and VSLIDE with their second names: write what the current view shows to a file, and show such a
// file in front of the drawing.
void cmdMslide();
void cmdMsnapshot();
void cmdVslide();
void cmdVsnapshot();
