#pragma once

void cmdAbout();
// Prints what the host knows about itself.
void cmdProductinfo();
