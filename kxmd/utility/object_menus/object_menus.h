#pragma once

// What the user's menu for chosen objects has beside the host's own entries.
void registerObjectContextMenus();
void withdrawObjectContextMenus();
