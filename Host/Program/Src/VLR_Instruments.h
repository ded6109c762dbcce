#pragma once

#include "VLR_Line.h"
#include "VLR_Server.h"

namespace VLR {

/// The serial line of the simulated instrument; null unless the program was started with one.
std::unique_ptr<LineC>& Line();

AnswerT GetInstruments(const RequestT& request);
AnswerT ActOnInstruments(const RequestT& request);
AnswerT ActivateInstrument(const RequestT& request);
/// Cards and sticks, and what the user has switched on: {"sdCard": true}.
AnswerT SetController(const RequestT& request);
/// The controller starts again, as when an application asks for it.
AnswerT RestartInstrument(const RequestT& request);
AnswerT SendLine(const RequestT& request);
AnswerT AcknowledgeLines(const RequestT& request);
/// Answered when the time is over.
void LetTimePass(const RequestT& request, const GiveAnswerT& give);

}  // namespace VLR
