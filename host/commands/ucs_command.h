#pragma once

class Commands;

// UCS moves and turns the user's coordinate system.
void addUcsCommand(Commands& commands);
