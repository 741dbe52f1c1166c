#pragma once

// Writes every drawing with unsaved changes into a folder of its own, and says where. For a session that ends
// without asking.
void keepUnsavedDrawings();
// Tells the user which drawings are kept there.
void showKeptDrawings();
