/*
 * Builds the two pages on which a resection set is edited: method, verification, faces and scale
 * on one, tolerances and the least number of prisms on the other. ShowSet brings the values of the
 * set into the controls and UpdateData takes them back. The pages meet in that set, since the
 * method chosen on the general page decides the range for the prisms on the quality page. The
 * number is therefore raised in two places: in the set by UpdateData of the general page, in the
 * control by RefreshControls of the quality page.
 */
#include "FWT_ResectionSetEditPages.h"

#include "API_HostTexts.h"
#include "FWT_Texts.h"
#include "FWT_TimeSpanLine.h"
#include "GMAT_Constants.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"

#include <algorithm>
#include <cmath>

namespace FWT {
namespace {

constexpr short LEAST_FOR_POSITION = 2;

}  // namespace

// General.

void ResectionSetEditGeneralDialog::OnInitDialog()
{
    enum IdT { Method = 1, Verify, Interval, TwoFaces, CalcScale };

    m_pclMethod = new GUI::ComboLineCtrlC(Method, StringC(AT_AppId, P_FWT_CALCULATION_METHOD), GUI::IC_ComboBox);
    constexpr std::pair<int, int> methods[] = {
        {V_FWT_E_N_H_ORI, ResectionSet::RM_PositionHeightOrientation},
        {V_FWT_STP_E_N_HT, ResectionSet::RM_PositionHeight},
        {V_FWT_E_N_ORI, ResectionSet::RM_PositionOrientation},
        {V_FWT_E_N, ResectionSet::RM_Position},
        {V_FWT_ORI, ResectionSet::RM_Orientation},
    };
    for (const auto& [text, method] : methods) {
        m_pclMethod->GetComboBoxInputCtrl()->AddItem(StringC(AT_AppId, text), method);
    }
    // Has to exist before the check box below, which takes it into its container.
    m_pclInterval = CreateTimeSpanLine(Interval, StringC(AT_AppId, P_FWT_INTERVAL), ResectionSet::INTERVAL_MIN_SECONDS,
                                       ResectionSet::INTERVAL_MAX_SECONDS);
    m_pclVerify = new GUIEx::CheckBoxContainerCtrl(Verify, StringC(AT_AppId, P_FWT_RESECTION_TIMER), {m_pclInterval});
    m_pclTwoFaces = new GUI::CheckBoxCtrlC(StringC(0, HT_TwoFaces));
    m_pclCalcScale = new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_FWT_CALC_SCALE));

    AddCtrl(m_pclMethod);
    m_pclVerify->AddToDialog(this, true);
    AddCtrl(m_pclTwoFaces, TwoFaces);
    AddCtrl(m_pclCalcScale, CalcScale);
    Group(m_pclTwoFaces, m_pclCalcScale);
}

void ResectionSetEditGeneralDialog::ShowSet()
{
    m_pclMethod->GetComboBoxInputCtrl()->SetSelectedId(m_spSet->GetMethod());
    m_pclVerify->SetValue(m_spSet->GetIsAutomatic());
    // An interval below the least is shown as the least, so that the line starts within its own
    // range.
    ShowTimeSpan(*m_pclInterval, std::max(m_spSet->GetInterval(), ResectionSet::INTERVAL_MIN_SECONDS));
    m_pclTwoFaces->SetValue(m_spSet->GetUseTwoFaces());
    m_pclCalcScale->SetValue(m_spSet->GetCalcScale());
}

void ResectionSetEditGeneralDialog::UpdateData()
{
    m_spSet->SetMethod(m_pclMethod->GetComboBoxInputCtrl()->GetSelectedId());
    // Comes after SetMethod, as the answer depends on the method just chosen. Going from
    // orientation with 1 prism to a position raises the number to 2; a larger number stays, and
    // going back does not lower it.
    if (m_spSet->ComputesPosition()) {
        m_spSet->SetMinReflectors(std::max(m_spSet->GetMinReflectors(), LEAST_FOR_POSITION));
    }
    m_spSet->SetIsAutomatic(m_pclVerify->IsChecked());
    m_spSet->SetInterval(GetTimeSpan(*m_pclInterval, m_spSet->GetInterval()));
    m_spSet->SetUseTwoFaces(m_pclTwoFaces->IsChecked());
    m_spSet->SetCalcScale(m_pclCalcScale->IsChecked());
}

// Quality.

void ResectionSetEditQualityDialog::OnInitDialog()
{
    enum IdT { TolOri = 1, TolPos, TolHeight, MinReflectors };
    constexpr double degree = GMAT::PI / 180.0;
    // Angles are in radians here: a tenth of a second of arc is about 4.85e-7, and the 5 degrees
    // below are about 0.087.
    constexpr double finestAngle = 0.1 / 3600.0 * degree;
    constexpr double coarsestAngle = 5.0 * degree;
    constexpr double finest = 0.0001;
    constexpr double coarsest = 10.0;

    m_pclTolOri = new GUI::ComboLineCtrlC(TolOri, StringC(0, HT_OrientationTolerance), GUI::IC_Angle);
    m_pclTolOri->GetValueInputCtrl()->SetRangeStd(finestAngle, coarsestAngle);
    m_pclTolPos = new GUI::ComboLineCtrlC(TolPos, StringC(0, HT_PositionTolerance), GUI::IC_Distance);
    m_pclTolPos->GetValueInputCtrl()->SetRangeStd(finest, coarsest);
    m_pclTolHeight = new GUI::ComboLineCtrlC(TolHeight, StringC(0, HT_HeightTolerance), GUI::IC_Distance);
    m_pclTolHeight->GetValueInputCtrl()->SetRangeStd(finest, coarsest);
    m_pclMinReflectors = new GUI::ComboLineCtrlC(MinReflectors, StringC(AT_AppId, P_FWT_MIN_REF_TO_MEAS), GUI::IC_Int);
    for (GUI::ComboLineCtrlC* const line : {m_pclTolOri, m_pclTolPos, m_pclTolHeight, m_pclMinReflectors}) {
        AddCtrl(line);
    }
    Group(m_pclTolOri, m_pclTolHeight);
    SetKey(F5, StringC(0, HT_Default));
}

/// What is computed decides how many prisms it takes.
void ResectionSetEditQualityDialog::RefreshControls()
{
    constexpr double most = 10.0;  // that enter a solution
    SetEditPage::RefreshControls();
    // A position or a height needs 2, orientation alone 1.
    const double least = m_spSet->ComputesPosition() || m_spSet->ComputesHeight() ? LEAST_FOR_POSITION : 1.0;
    m_pclMinReflectors->GetIntInputCtrl()->SetRangeStd(least, most);
    // The control may still show a number from before the method was changed. If it shows 1 and
    // the least is now 2, it takes the number from the set, which the general page has already
    // raised.
    if (m_pclMinReflectors->GetIntInputCtrl()->GetValueStd() < least) {
        m_pclMinReflectors->SetValue(m_spSet->GetMinReflectors());
    }
}

void ResectionSetEditQualityDialog::ShowSet()
{
    m_pclTolOri->SetValue(m_spSet->GetTolOri());
    m_pclTolPos->SetValue(m_spSet->GetTolPos());
    m_pclTolHeight->SetValue(m_spSet->GetTolHeight());
    m_pclMinReflectors->SetValue(m_spSet->GetMinReflectors());
}

void ResectionSetEditQualityDialog::UpdateData()
{
    m_spSet->SetTolOri(m_pclTolOri->GetValueInputCtrl()->GetValueStd());
    m_spSet->SetTolPos(static_cast<float>(m_pclTolPos->GetValueInputCtrl()->GetValueStd()));
    m_spSet->SetTolHeight(static_cast<float>(m_pclTolHeight->GetValueInputCtrl()->GetValueStd()));
    // An emptied line keeps the number the set had.
    if (!m_pclMinReflectors->IsEmpty()) {
        m_spSet->SetMinReflectors(static_cast<short>(m_pclMinReflectors->GetIntInputCtrl()->GetValueStd()));
    }
}

void ResectionSetEditQualityDialog::OnF5Pressed()
{
    const std::pair<GUI::ComboLineCtrlC*, double> defaults[] = {
        {m_pclTolOri, ResectionSet::DEFAULT_TOL_ORI},
        {m_pclTolPos, ResectionSet::DEFAULT_TOL_POS},
        {m_pclTolHeight, ResectionSet::DEFAULT_TOL_HEIGHT},
        {m_pclMinReflectors, ResectionSet::DEFAULT_MIN_REFLECTORS},
    };
    // A tolerance of 0.01 kept as a float comes back about 2e-10 off, which must not count as a
    // change. The finest inputs, 4.85e-7 for the angle and 0.0001 for the distances, are still
    // larger than this limit.
    constexpr double same = 1e-7;  // the set keeps some with fewer digits
    for (const auto& [line, value] : defaults) {
        // A line that already shows its default is left untouched, so that pressing F5 on
        // unchanged defaults does not lead to a question on leaving.
        if (std::abs(line->GetValueInputCtrl()->GetValueStd() - value) < same) {
            continue;
        }
        line->RememberInput();
        line->SetValue(value);
        line->SetInputChanged();  // as if they were typed
    }
}

}  // namespace FWT
