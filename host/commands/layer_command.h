#pragma once

class Commands;

// LAYER makes layers and changes them, on the command line like -LAYER.
void addLayerCommand(Commands& commands);
