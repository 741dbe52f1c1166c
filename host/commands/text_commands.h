#pragma once

class Commands;

// A way to the editor for texts, for as long as no module's own commands lead there.
void addTextCommands(Commands& commands);
