#pragma once

void cmdSecurity();
