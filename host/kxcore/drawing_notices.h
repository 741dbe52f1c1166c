#pragma once

class Host;

// Gives drawings what they follow from, and passes on what they tell.
void connectDrawings(Host& host);
