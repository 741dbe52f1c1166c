#pragma once

class Commands;

// The host's own command that makes a table and changes it.
void addTableCommand(Commands& commands);
