#pragma once

class Host;

// What others find by a name or a number.
void addServices(Host& host);
