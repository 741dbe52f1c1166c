#pragma once

// The value in whole steps, so many of which make one. A half goes away from zero, by the number as people
// read it: 2.675 has 268 hundredths. A length that was worked out may miss a half by less than a millionth of
// a step, as 9.251 - 8.666 does.
double wholeSteps(double value, double stepsInOne);
