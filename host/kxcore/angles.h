#pragma once

#include <string>

// -1 when the user counts angles clockwise.
double angleSign();

// What he types as an angle, counter-clockwise from where he counts. A bearing such as N 45d E says itself
// where it leads.
int readTurn(const std::wstring& typed, double& turn);
