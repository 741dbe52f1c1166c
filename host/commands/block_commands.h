#pragma once

class Commands;

// The host's own commands that bring blocks and other drawings into a drawing.
void addBlockCommands(Commands& commands);
