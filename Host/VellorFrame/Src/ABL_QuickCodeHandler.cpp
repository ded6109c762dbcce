/*
 * Turns two digit keys into a code for the model, by its place in the list of codes of all kinds.
 * Any other key, or switching off, forgets the first digit.
 */
#include "ABL_QuickCodeHandler.h"

#include "ABL_PointCodes.h"
#include "ABL_SurveyModel.h"
#include "ABL_UserSwitch.h"

namespace ABL {
QuickCodeHandlerC::QuickCodeHandlerC(SurveyModelC* model, GUI::TabbedDialogC*) : m_pModel(model) {}

void QuickCodeHandlerC::Activate()
{
    m_iFirstDigit = -1;
}

bool QuickCodeHandlerC::IsActive() const
{
    return m_pModel != nullptr && UserSwitchC::IsOn(UserSwitchC::US_QuickCodes);
}

void QuickCodeHandlerC::SetOn(bool on)
{
    UserSwitchC::Set(UserSwitchC::US_QuickCodes, on);
}

bool QuickCodeHandlerC::HandleKey(int key, bool& passOn)
{
    if (!IsActive() || key < '0' || key > '9') {
        m_iFirstDigit = -1;
        return false;
    }
    if (m_iFirstDigit == -1) {
        m_iFirstDigit = key - '0';
        passOn = false;
        return false;
    }
    // Keys 1 and 2 give place 12, which is codes[11]. The exchange readies the handler for the
    // next pair, whether or not the place exists.
    const size_t place = std::exchange(m_iFirstDigit, -1) * 10 + (key - '0');
    const std::vector<StringC> codes = GetCodeNames();
    if (place == 0 || place > codes.size()) {
        passOn = false;
        return false;
    }
    m_pModel->SetCode(codes[place - 1]);
    return true;
}

}  // namespace ABL
