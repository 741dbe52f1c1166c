#pragma once

#include "kxbase/geometry.h"

// FULLSCREENSIZE: the pixels of the whole screen. Answers the status of a getter.
int kxedGetFullScreensize(KxGePoint2d& size);
