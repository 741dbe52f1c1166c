#pragma once

// Has the graphics card draw all views, or the processor.
void switchAcceleration(bool on);
