#pragma once

// VBA projects and the macros in them.
void cmdVbaman();
void cmdVbarun();
void cmdVbarunCli();
void cmdVbaload();
void cmdVbaloadCli();
void cmdVbaunload();
void cmdVbaide();
void cmdVbastmt();
void cmdVbanew();
void cmdVbacompatible();

// Opens the editor, with a new project when there is none.
void showVbaIde();
