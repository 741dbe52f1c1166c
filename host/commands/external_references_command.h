#pragma once

class Commands;

// The host's own command that lists the drawings that are shown in this one, and reads them again.
void addExternalReferencesCommand(Commands& commands);
