#pragma once

class Commands;

// Those that the host itself has; loaded libraries bring their own.
void addCommands(Commands& commands);
