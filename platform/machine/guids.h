#pragma once

// Has new identifiers come again in each run with the same seed. Without it no two are ever alike.
void repeatGuids(unsigned seed);
