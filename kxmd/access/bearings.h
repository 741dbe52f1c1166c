#pragma once

// Directions such as N 45d E, which name their axis themselves, while kxedGetAngle counts from ANGBASE.

// Whether the units of the drawing show angles so.
bool areBearingsShown();
// Whether the last prompt was answered with one.
bool isBearingTyped();
