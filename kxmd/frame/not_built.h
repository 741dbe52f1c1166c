#pragma once

// Runs for every command that this version doesn't have yet.
void cmdNotBuilt();
