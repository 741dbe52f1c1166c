#pragma once

// Below a tolerance of 1e-7 a relative difference of at most the tolerance counts as equal too.
bool fuzzyEqual(double a, double b, double tol);
