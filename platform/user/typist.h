#pragma once

// Who types.
enum class Typist {
  Tester,  // one key after the other, each for what he knows to wait then
  Person,  // at a terminal, who reads each prompt and has to be told what he can type
  Pipe,    // another program, perhaps a line at a time
  File     // all lines were written before
};

// Whether a typed line comes with the Enter key that ends it, also in a dialog.
constexpr bool typesWholeLines(Typist typist) { return typist != Typist::Tester; }
// Whether a step that doesn't fit is only refused, instead of cancelling what waits.
constexpr bool mayTryAgain(Typist typist) { return typist == Typist::Person || typist == Typist::Pipe; }
// Whether nobody reads a question before it is answered.
constexpr bool isAway(Typist typist) { return typist == Typist::Pipe || typist == Typist::File; }

// What has failed decides whether lines that were written ahead are still done. Those behind a drawing that
// couldn't be opened or saved were meant for it, whoever typed them.
enum class Failure { OfCommand, OfDrawing };

// Where RESUME goes on with a script that has stopped.
enum class GoesOn { BehindTheLine, WithTheAnswer, WithTheCommand };
