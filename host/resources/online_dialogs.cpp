#include "host/resources/resources.h"

const DialogTable onlineDialogs = {
    // The advertisement: hidden until it has a picture.
    {43401,
     {.controls = {{43402, ControlKind::Picture, L"(picture)", 0, {0, 27, 368, 190}}}, .style = WS_POPUP}},
};
