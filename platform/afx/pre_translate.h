#pragma once

#include "win/messages.h"

// Offers a message to the class library's objects from its window upwards; answers whether one consumed it.
bool preTranslateMessage(MSG* message);
