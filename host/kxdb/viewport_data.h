#pragma once

// Gives the classes of viewports the protocol that they share.
void addViewportData();
