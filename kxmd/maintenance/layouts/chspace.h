#pragma once

// Moves objects between the paper of a layout and the model behind a viewport, where they look the same.
void cmdChspace();
