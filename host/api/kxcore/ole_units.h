#pragma once

class KxDbDatabase;

// Drawing units of a hundredth of a millimetre: metric drawings are in millimetres, the others in inches.
double oleUnitsPerHundredth(const KxDbDatabase& drawing);
