#pragma once

// Turns texts into the lines and areas that they are drawn with.
void cmdExplodeText();
