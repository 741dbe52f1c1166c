#pragma once

#include "host/kxgi/picture.h"
#include "kxgs/slide_player.h"

class KxDbDatabase;

// What can be seen of the drawing's current space.
std::vector<KxDbObjectId> shownEntities(const KxDbDatabase& database);
void drawSpace(Picture& picture, const KxDbDatabase& database);
void drawSpace(Picture& picture, KxDbObjectId space);
// Tells the player the picture in the pixels of the view.
void playPicture(const Picture& picture, const KxGsView& view, KxGsSlidePlayer& player);
