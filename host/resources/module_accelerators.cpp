#include "host/resources/resources.h"
#include "win/keys.h"

namespace {
constexpr BYTE kCtrl = FVIRTKEY | FCONTROL, kCtrlShift = kCtrl | FSHIFT;
}

// kxmd/text/editor/command_numbers.h names what the keys do.
const AcceleratorTable moduleAccelerators = {
    {60100,
     {{{kCtrl, 'B', 60105},
       {kCtrl, VK_RETURN, 60118},
       {FVIRTKEY | FALT, VK_RETURN, 60114},
       {kCtrl, 'C', 60102},
       {kCtrl, 'X', 60101},
       {kCtrl, 'F', 60113},
       {kCtrl, 'I', 60106},
       {kCtrlShift, 'L', 60117},
       {kCtrlShift, VK_RETURN, 60115},
       {kCtrl, 'O', 60107},
       {kCtrl, 'V', 60103},
       {FVIRTKEY | FSHIFT, VK_INSERT, 60104},
       {kCtrl, 'Y', 60109},
       {kCtrl, 'R', 60112},
       {kCtrl, 'A', 60111},
       {kCtrl, 'U', 60108},
       {kCtrl, 'Z', 60110},
       {kCtrlShift, 'U', 60116},
       {kCtrl, VK_DELETE, 60119}}}},
};
