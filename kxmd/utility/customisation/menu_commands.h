#pragma once

void cmdMenu();
void cmdMenuLoad();
void cmdMenuUnload();
void cmdReinit();
void cmdAiViewportsAlert();
void cmdMnLoad();
