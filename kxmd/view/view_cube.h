#pragma once

// Shows or hides the view cube for the kind of view that the current viewport has.
void cmdNavVCube();
