#pragma once

#include "kxdb/object.h"

// Stands for a plot style of its name, which the plotter's own table describes.
class KxDbPlaceHolder : public KxDbObject {
  KXRX_DECLARE(KxDbPlaceHolder)
};

constexpr const wchar_t* plotStyleNormalNameStr = L"Normal";
