#pragma once

#include "host/kxgi/picture.h"
#include "kxgi/picture_service.h"

// Lines, areas and texts, in the pixels of the view as the units of the context.
void paintPicture(const Picture& picture, const KxGsView& view, HDC context, const KxGiPictureLook& look);
