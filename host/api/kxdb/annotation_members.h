#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

// What an object keeps that can have its size on paper instead of in the drawing. The scales are those for
// which it is shown. The list stands before others, so that nothing can be added to it.
#define KXDB_ANNOTATION_MEMBERS(F)                    \
  F(bool, isAnnotative, setIsAnnotative, false)       \
  F(bool, isPaperOriented, setIsPaperOriented, false) \
  F(KxArray<KxString>, annotationScales, setAnnotationScales, KxArray<KxString>())
