#pragma once

void cmdScript();
void cmdRscript();
void cmdResume();
void cmdDelay();
