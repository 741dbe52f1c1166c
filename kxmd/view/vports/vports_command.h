#pragma once

void cmdVportsCommandLine();
