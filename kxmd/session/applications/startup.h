#pragma once

// Lets the host load the user's start-up suite: libraries first, then the scripts of each interpreter.
void installStartupLoaders();
void withdrawStartupLoaders();
