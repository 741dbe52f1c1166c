#pragma once

class HostCommand;

// Whether the command can do something while no drawing is open.
bool worksWithoutDrawing(const HostCommand& command);
