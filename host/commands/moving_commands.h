#pragma once

class Commands;

// The host's own commands that move, copy and change what is drawn, or make a block of it.
void addMovingCommands(Commands& commands);
