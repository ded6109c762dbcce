#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_MessageDialog.h"

#include <vector>

/// Holds an answer, one bit of GUI::MessageDialogC::MessageBoxResultT.
using FncKeys = int;

namespace GUI {

// A message runs the event loop until it is answered. Leaving it otherwise gives the refusing answer: cancel, refuse or
// no, the first that it has, else OK.

/// The answer, one bit. Answers 0 mean yes and no for a question and OK for the rest. With 65535 seconds it waits for
/// ever, otherwise it closes by itself with onTimeOut. The number tells the remote side which message it is.
VELLOR_EXPORT int ShowMessageBox(int type, unsigned number, const StringC& text, int answers = 0, int seconds = 65535,
                                 int onTimeOut = 128);
/// The host text of this number with its own type and answers. 0 seconds show nothing and answer at once.
VELLOR_EXPORT int ShowHostMessage(int number, const std::vector<StringC>& inserts = {}, int seconds = 65535,
                                  int onTimeOut = 128);
/// True for yes. The number tells the remote side which question it is.
VELLOR_EXPORT bool Ask(unsigned number, const StringC& question);
/// Says a sentence and waits until it is read. The number tells the remote side which message it is.
VELLOR_EXPORT void Tell(unsigned number, const StringC& text, int type = MessageDialogC::MT_Warning);
/// A notice that goes by itself after some seconds. Never waits.
VELLOR_EXPORT void ShowInfoText(const StringC& text);

}  // namespace GUI
