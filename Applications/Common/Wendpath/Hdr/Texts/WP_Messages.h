/*
 * Shows road texts in message boxes, each picked by a number and a token. The variants differ in
 * what fills the placeholders, and each returns the key that answered, so a caller can branch on
 * it.
 */
#pragma once

#include "API_String.h"
#include "GUI_Message.h"

namespace WP {

// Road texts with their placeholders filled; each gives the answer.
FncKeys GenericMessageBox(unsigned number, int token, GUI::MessageDialogC::MessageBoxResultT answers,
                          GUI::MessageDialogC::MessageTypeT type);
FncKeys GenericMessageBox2Args(unsigned number, int token, const StringC& first, const StringC& second,
                               GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type);
FncKeys GenericMessageBox3Args(unsigned number, int token, const StringC& first, const StringC& second,
                               const StringC& third, GUI::MessageDialogC::MessageBoxResultT answers,
                               GUI::MessageDialogC::MessageTypeT type);
// Takes the two limits as numbers, so turning them into text is left to this function.
FncKeys ShowRangeMessage(unsigned number, int token, double first, double second,
                         GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type);

}  // namespace WP
