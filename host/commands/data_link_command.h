#pragma once

class Commands;

// The host's own command that exchanges the data of linked cells with their files.
void addDataLinkCommand(Commands& commands);
