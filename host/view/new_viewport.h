#pragma once

class KxDbViewport;

// Has a viewport that comes onto a layout show the whole model from the direction it has.
void showModelIn(KxDbViewport& viewport);
