#pragma once

// The value in whole steps, so many of which make one. A half goes away from zero, by the number as people
// read it: 2.675 has 268 hundredths, and a length that was worked out as 2.4999999999999996 is 3.
double wholeSteps(double value, double stepsInOne);
