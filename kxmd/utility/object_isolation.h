#pragma once

void cmdIsolateObjects();
void cmdHideObjects();
void cmdUnisolateObjects();
