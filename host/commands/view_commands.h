#pragma once

class Commands;

// The host's own commands that set what a view shows.
void addViewCommands(Commands& commands);
