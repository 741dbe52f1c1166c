#pragma once

// Say in a box why a name can't be that of a configuration.
void showUnsupportedCharacters();
void showNameTooLong();
