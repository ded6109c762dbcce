#pragma once

namespace FWT {

// An open message is closed as a user would, by the key that confirms or cancels it. False when there is none.
bool CloseDialogWithF4();
bool CloseDialogWithF6();
bool RefuseActiveQuestion();  ///< with "No"

}  // namespace FWT
