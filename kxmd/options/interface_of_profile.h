#pragma once

// The look and the menus that the current profile wants.
void applyInterfaceOfProfile();
