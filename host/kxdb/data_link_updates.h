#pragma once

// The host's own switch for the updates of data links.
void addDataLinkUpdates();
