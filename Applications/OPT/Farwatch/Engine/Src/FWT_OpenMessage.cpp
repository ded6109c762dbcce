/*
 * Presses a function key of the open screen on the user's behalf, so that code can end a message.
 * PressMessageKey calls the key's own handler if the key is shown and bears one of the given
 * labels; otherwise it does nothing and returns false.
 */
#include "FWT_OpenMessage.h"

#include "API_HostTexts.h"
#include "API_Log.h"
#include "FWT_Texts.h"
#include "GUI_Screen.h"

#include <algorithm>

namespace FWT {
namespace {

/// Only messages have keys with these labels.
bool PressMessageKey(int index, std::initializer_list<int> labels, const char* logText)
{
    const GUI::KeyC key = GUI::ScreenC::Instance()->GetKey(index);
    const auto isLabel = [&key](int label) { return key.Label == StringC(0, label); };
    // On other screens the same key may do something quite different, so the label decides.
    if (!key.Shown || key.Handler == nullptr || std::ranges::none_of(labels, isLabel)) {
        return false;
    }
    API::Log(LOG, 4, logText);
    GUI::CallKeyHandler(*key.Handler, index);
    return true;
}

}  // namespace

bool CloseDialogWithF4()
{
    return PressMessageKey(GUI::FunctionKeyI::F4, {HT_Ok}, "Closing active dialog with F4-OK!");
}

bool CloseDialogWithF6()
{
    return PressMessageKey(GUI::FunctionKeyI::F6, {HT_AnswerCancel, HT_AnswerLeave}, "Closing active dialog with F6!");
}

bool RefuseActiveQuestion()
{
    return PressMessageKey(GUI::FunctionKeyI::F6, {HT_No}, "Refusing active question with F6!");
}

}  // namespace FWT
