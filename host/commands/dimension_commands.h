#pragma once

class Commands;

// The host's own commands that measure what is drawn. Points on other objects follow these from then on.
void addDimensionCommands(Commands& commands);

// What they consist of.
void addRoundDimensionCommands(Commands& commands);
void addDimensionEditing(Commands& commands);
void addLeaderCommands(Commands& commands);
