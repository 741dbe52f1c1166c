/*
 * Declares the commands for whole drawings; cmdDxfin() and cmdFileopen() are defined apart from
 * the simpler ones.
 */
#pragma once

void cmdNew();
void cmdQnew();
void cmdOpen();
void cmdFileopen();
void cmdXopen();
void cmdDxfin();
void cmdRecover();

void cmdQsave();
void cmdSave();
void cmdSaveas();
void cmdSaveall();
void cmdDxfout();

void cmdDrawingrecovery();
void cmdDrawingrecoveryhide();
void cmdLayoutControl();
void cmdMultiple();
