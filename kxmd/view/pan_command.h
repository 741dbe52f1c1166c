#pragma once

// Pans by a displacement that is given on the command line.
void cmdPanCommandLine();
