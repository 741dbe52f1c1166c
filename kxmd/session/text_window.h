#pragma once

void cmdTextscr();
void cmdGraphscr();
void cmdCopyhist();
void cmdCommandline();
void cmdCommandlinehide();
void cmdLogfileon();
void cmdLogfileoff();
