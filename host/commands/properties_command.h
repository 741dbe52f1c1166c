#pragma once

class Commands;

// DOCPROPS, with which the user says what a drawing is.
void addPropertiesCommand(Commands& commands);
