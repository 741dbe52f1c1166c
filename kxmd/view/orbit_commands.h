#pragma once

void cmd3dOrbit();
void cmd3dFOrbit();
void cmd3dCOrbit();
void cmd3dXOrbit();
void cmd3dYOrbit();
void cmd3dZOrbit();
void cmd3dOrbitCtr();
// For as long as the middle button and Shift are held.
void cmd3dOrbitTransparent();
