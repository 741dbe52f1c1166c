#pragma once

class Commands;

// The host's own commands that lead to layouts and their viewports.
void addLayoutCommands(Commands& commands);
