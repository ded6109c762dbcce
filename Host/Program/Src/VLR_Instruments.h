#pragma once

#include "VLR_Line.h"
#include "VLR_Server.h"

namespace VLR {

/// The serial line of the simulated instrument; null when the system had none.
std::unique_ptr<LineC>& Line();

/// As the field link asks for it.
constexpr const wchar_t* OFFICE_PROGRAM = L"QUARR-FELD.EXE";

AnswerT GetInstruments(const RequestT& request);
AnswerT ActOnInstruments(const RequestT& request);
AnswerT ActivateInstrument(const RequestT& request);
/// Cards and sticks, and what the user has switched on: {"sdCard": true}.
AnswerT SetController(const RequestT& request);
/// The controller starts again, as when an application asks for it.
AnswerT RestartInstrument(const RequestT& request);
/// A second one ends by itself.
AnswerT StartOffice(const RequestT& request);
AnswerT SendLine(const RequestT& request);
AnswerT AcknowledgeLines(const RequestT& request);
/// Answered when the time is over.
void LetTimePass(const RequestT& request, const GiveAnswerT& give);

}  // namespace VLR
