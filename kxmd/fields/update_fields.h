#pragma once

// Works out the fields of the objects that the user selects.
void cmdUpdatefield();
