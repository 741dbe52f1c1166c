#pragma once

// Gives the host the table editor, unless it has one, with what serves it.
void installTableEditor();
void withdrawTableEditor();
