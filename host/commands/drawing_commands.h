#pragma once

class Commands;

// The host's own commands, which make, list and erase simple objects.
void addDrawingCommands(Commands& commands);
