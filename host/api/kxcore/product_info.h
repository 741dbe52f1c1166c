#pragma once

#include "kxbase/resbuf.h"

// Names and values in turn, each a text. The chain is the caller's.
KxResBuf* kxapProductInfo();
