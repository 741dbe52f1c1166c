#pragma once

// Lets hatches follow the curves that they fill.
void addHatchFollowing();
