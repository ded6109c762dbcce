/*
 * Shows numbered message boxes whose text comes from a token, with up to three inserts. The public
 * functions fix the number and type of the inserts and all pass through Ask, which formats the
 * text and returns the key that the message box reports.
 */
#include "WP_Messages.h"

#include "GUI_Format.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

// Takes any number of inserts, including none, and passes them on in the order given.
// ShowMessageBox wants the type first and the answers last, unlike the callers here, and as all of
// these are integers a swap could go unnoticed.
template <class... InsertsT>
FncKeys Ask(unsigned number, int token, int answers, int type, const InsertsT&... inserts)
{
    return GUI::ShowMessageBox(type, number, GUI::FormatText(TEXTS, token, inserts...), answers);
}

}  // namespace

FncKeys GenericMessageBox(unsigned number, int token, GUI::MessageDialogC::MessageBoxResultT answers,
                          GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type);
}

FncKeys GenericMessageBox2Args(unsigned number, int token, const StringC& first, const StringC& second,
                               GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type, first, second);
}

FncKeys GenericMessageBox3Args(unsigned number, int token, const StringC& first, const StringC& second,
                               const StringC& third, GUI::MessageDialogC::MessageBoxResultT answers,
                               GUI::MessageDialogC::MessageTypeT type)
{
    return Ask(number, token, answers, type, first, second, third);
}

FncKeys ShowRangeMessage(unsigned number, int token, double first, double second,
                         GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type)
{
    // The numbers become display text first, so that the message gets strings as inserts, as in
    // the other functions.
    return Ask(number, token, answers, type, GUI::FormatValue(first), GUI::FormatValue(second));
}

}  // namespace WP
