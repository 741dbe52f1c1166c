#pragma once

// Where lines may break, by kinds of characters. The drawings' own table: its results are part of how stored
// texts look.
// clang-format off
enum class BreakClass {
  BK, CR, LF, CM, NL, SG, WJ, ZW, GL, SP, ZWJ, B2, BA, BB, HY, CB, CL, CP, EX, IN, NS, OP,
  QU, IS, NU, PO, PR, SY, AI, AL, CJ, EB, EM, H2, H3, HL, ID, JL, JV, JT, RI, SA, XX
};
// clang-format on

BreakClass breakClassOf(wchar_t character);
bool isBreakAllowed(BreakClass before, BreakClass after);
// Ideographs and the like, behind which a line may also break when signs follow them.
bool breaksAcrossSigns(BreakClass letter);
