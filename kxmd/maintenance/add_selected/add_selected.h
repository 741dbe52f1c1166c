#pragma once

// Draws another object like the one that the user chooses.
void cmdAddSelected();
