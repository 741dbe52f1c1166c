#pragma once

class KxDbMText;

// Has the user edit the text in place, with the editor that the host has been given. Answers 1 when he has
// kept what he typed.
int kxedEditMTextInteractive(KxDbMText* text, bool isNew, bool commitsEmpty);
