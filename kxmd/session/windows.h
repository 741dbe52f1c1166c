#pragma once

void cmdCleanscreenon();
void cmdCleanscreenoff();
void cmdWcascade();
void cmdWhtile();
void cmdWvtile();
void cmdWiarrange();
void cmdSyswindows();
void cmdTraysettings();
void cmdWindowmanager();
