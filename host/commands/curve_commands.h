#pragma once

class Commands;

// The host's own commands that draw arcs, polylines and other curves.
void addCurveCommands(Commands& commands);
