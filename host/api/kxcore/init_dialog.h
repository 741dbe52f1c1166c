#pragma once

// Whether the next command is to use its dialog, though a script or a program answers. Only that one does.
// Answers whether that was wanted before, or of the command that runs.
bool kxedInitDialog(bool useDialog);
