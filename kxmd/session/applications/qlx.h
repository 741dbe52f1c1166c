#pragma once

// Both list, load and unload runtime extensions.
void cmdQlx();
void cmdArx();
