#pragma once

#include "API_Export.h"

namespace GUI {
class TabbedDialogC;
}

namespace ABL {

class SurveyModelC;

/// Digits typed on a measuring screen choose a code.
class VELLOR_EXPORT QuickCodeHandlerC {
public:
    /// Without a model it is never active.
    QuickCodeHandlerC(SurveyModelC* model, GUI::TabbedDialogC* dialog);

    /// Forgets a half-typed code; at each activation of the dialog.
    void Activate();
    bool IsActive() const;
    /// The user's setting, off at first.
    static void SetOn(bool on);

    /// Two digits are the place in the job's list of codes. True: a code is complete and stands in the model.
    /// @param passOn becomes false when the key was taken without completing one, else it stays
    bool HandleKey(int key, bool& passOn);

private:
    SurveyModelC* m_pModel;
    int m_iFirstDigit = -1;
};

}  // namespace ABL
