/*
 * Builds the three pages of settings and ties each control to a field of the settings record. The
 * Add functions of the base page create a control and register two small functions for it, one
 * that shows the field and one that takes the input back. RefreshControls runs the first kind and
 * UpdateData the second, while a change of a check box or a choice only updates which lines are
 * visible. The record is held by reference and has to outlive the pages.
 */
#include "DCW_ConfigPages.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementPointCtrl.h"
#include "API_Assert.h"
#include "DCW_ConfigModel.h"
#include "DCW_Texts.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_EditValueCtrl.h"

namespace DCW {

SettingsPageDialogC::SettingsPageDialogC(ConfigModelDataC& settings, int helpId) : m_settings(settings)
{
    SetHelpId(helpId, APP_ID);
}

// The label also serves as the id of the control. Both functions keep a reference to the field
// itself, so a field of the record has to be passed, never a temporary copy.
GUI::CheckBoxCtrlC* SettingsPageDialogC::AddBox(int label, bool& setting)
{
    auto* box = new GUI::CheckBoxCtrlC(StringC(APP_ID, label));
    AddCtrl(box, label);
    m_observer.Attach(box->GetSubject());
    m_show.emplace_back([box, &setting] { box->SetValue(setting); });
    m_take.emplace_back([box, &setting] { setting = box->IsChecked(); });
    return box;
}

// Not attached to the observer, since no line's visibility depends on a length.
GUI::ComboLineCtrlC* SettingsPageDialogC::AddLength(int label, double& setting, double min, double max)
{
    auto* line = new GUI::ComboLineCtrlC(label, StringC(APP_ID, label), GUI::IC_Distance);
    line->GetDistanceInputCtrl()->SetRangeStd(min, max);
    AddCtrl(line);
    m_show.emplace_back([line, &setting] { line->SetValue(setting); });
    m_take.emplace_back([line, &setting] {
        // An emptied line leaves the setting at its last value.
        if (!line->IsEmpty()) {
            setting = line->GetDistanceInputCtrl()->GetValueStd();
        }
    });
    return line;
}

// Each entry pairs a text with the value to store. The value is the id of the item, so the order
// of the entries can change without touching stored settings, but values have to fit into a short.
GUI::ComboLineCtrlC* SettingsPageDialogC::AddChoice(int label, short& setting,
                                                    std::initializer_list<std::pair<int, int>> entries)
{
    auto* line = new GUI::ComboLineCtrlC(label, StringC(APP_ID, label), GUI::IC_ComboBox);
    GUI::ComboBoxCtrlC* box = line->GetComboBoxInputCtrl();
    for (const auto& [text, value] : entries) {
        box->AddItem(StringC(APP_ID, text), value);
    }
    AddCtrl(line);
    m_observer.Attach(line->GetSubject());
    m_show.emplace_back([box, &setting] { box->SetSelectedId(setting); });
    m_take.emplace_back([box, &setting] { setting = static_cast<short>(box->GetSelectedId()); });
    return line;
}

void SettingsPageDialogC::RefreshControls()
{
    for (const auto& show : m_show) {
        show();
    }
    // After the fields are shown, because it reads the state of the controls and not the settings.
    ShowWhatCounts();
    StandardDialogC::RefreshControls();
}

// Hidden lines are taken as well, so a limit keeps its value while its check is switched off.
void SettingsPageDialogC::UpdateData()
{
    for (const auto& take : m_take) {
        take();
    }
}

// Lines appear in the order in which they are added, and members are initialised in the order of
// their declaration in the class. Reordering the declarations would therefore reorder the page.
// The ending of the ids stands outside the group and is always shown.
GeneralPageDialogC::GeneralPageDialogC(ConfigModelDataC& settings)
    : SettingsPageDialogC(settings, 212),
      m_pPromptForPUP(AddBox(TX_OfferPup, settings.m_bPromptForPUP)),
      m_pPUPLengthLimit(AddLength(TX_PupLimit, settings.m_dPUPLengthLimit, 0.001, 100.0))
{
    AddChoice(TX_PupEnding, settings.m_ePUPIdSuffix, {{TX_EndingNumber, PIS_Number}, {TX_EndingLetter, PIS_Letter}});
    VERIFY(Group(m_pPromptForPUP, m_pPUPLengthLimit));
}

void GeneralPageDialogC::ShowWhatCounts()
{
    m_pPUPLengthLimit->Show(m_pPromptForPUP->IsChecked());
}

ChecksPageDialogC::ChecksPageDialogC(ConfigModelDataC& settings)
    : SettingsPageDialogC(settings, 213),
      m_pCheckWeldAdjacentJoints(AddBox(TX_CheckJoints, settings.m_bCheckWeldAdjacentJointsLength)),
      m_pWeldAdjacentJointsLengthLimit(
          AddLength(TX_JointsLimit, settings.m_dWeldAdjacentJointsLengthLimit, 0.001, 10.0)),
      m_pWeldAdjacentJointsLengthType(AddChoice(TX_DistanceKind, settings.m_eWeldAdjacentJointsLengthType,
                                                {{TX_Slope, MAT::DK_Slope}, {TX_Horizontal, MAT::DK_Horizontal}})),
      m_pCheckWeldReferenceLineOffset(AddBox(TX_CheckOffset, settings.m_bCheckWeldReferenceLineOffset)),
      m_pWeldReferenceLineOffsetLimit(AddLength(TX_OffsetLimit, settings.m_dWeldReferenceLineOffsetLimit, 0.001, 20.0))
{
    // The group runs from the check box to the kind of distance and so has the length limit in it.
    VERIFY(Group(m_pCheckWeldAdjacentJoints, m_pWeldAdjacentJointsLengthType));
    VERIFY(Group(m_pCheckWeldReferenceLineOffset, m_pWeldReferenceLineOffsetLimit));
}

void ChecksPageDialogC::ShowWhatCounts()
{
    m_pWeldAdjacentJointsLengthLimit->Show(m_pCheckWeldAdjacentJoints->IsChecked());
    m_pWeldAdjacentJointsLengthType->Show(m_pCheckWeldAdjacentJoints->IsChecked());
    m_pWeldReferenceLineOffsetLimit->Show(m_pCheckWeldReferenceLineOffset->IsChecked());
}

// The last two controls start as null and are added in the body, because they belong below the
// fixed point, which is itself added only there.
HeightsPageDialogC::HeightsPageDialogC(ConfigModelDataC& settings)
    : SettingsPageDialogC(settings, 214),
      m_pComputeDepthOfCover(AddBox(TX_ComputeCover, settings.m_bComputeDepthOfCover)),
      m_pCoverReference(AddChoice(TX_GroundHeightFrom, settings.m_eCoverReference,
                                  {{TX_NewestGroundPoint, CR_NewestGroundPoint},
                                   {TX_NearestGroundPoint, CR_NearestGroundPoint},
                                   {TX_FixedGroundPoint, CR_FixedPoint},
                                   {TX_TerrainModel, CR_TerrainModel}})),
      m_pHorizontalDistanceLimit(AddLength(TX_CoverDistance, settings.m_dCoverHzDistanceLimit, 0.001, 1000.0)),
      m_pFixedHeightPoint(new ABL::DataManagementPointCtrlC),
      m_pCheckWeldDepthOfCover(nullptr),
      m_pWeldDepthLimit(nullptr)
{
    m_pFixedHeightPoint->SetLabel(StringC(APP_ID, TX_FixedPoint));
    m_pFixedHeightPoint->SetEmptyAllowed(true);
    AddCtrl(m_pFixedHeightPoint, TX_FixedPoint);
    m_show.emplace_back([this] {
        m_pFixedHeightPoint->Configure(ABL::GetMeasurementJob(), ABL::DMSettingsC());  // the settings outlive a job
        // A point that this job does not have is shown as empty. As that is no input by the user,
        // the function below leaves the stored id alone, and it is found again once its own job is
        // back.
        if (!m_pFixedHeightPoint->SelectPoint(m_settings.m_strFixedHeightPoint)) {
            m_pFixedHeightPoint->SetEmpty();  // that of another job stays in the settings
        }
    });
    m_take.emplace_back([this] {
        if (m_pFixedHeightPoint->IsInputChanged()) {
            m_settings.m_strFixedHeightPoint = m_pFixedHeightPoint->GetPointId();
        }
    });
    m_pCheckWeldDepthOfCover = AddBox(TX_CheckCover, settings.m_bCheckWeldDepthOfCover);
    m_pWeldDepthLimit = AddLength(TX_LeastCover, settings.m_dWeldDepthLimit, 0.1, 100.0);
    VERIFY(Group(m_pComputeDepthOfCover, m_pFixedHeightPoint));
    VERIFY(Group(m_pCheckWeldDepthOfCover, m_pWeldDepthLimit));
}

// Follows the controls, so the page reacts before anything is taken over. With the cover computed,
// a newest or nearest ground point shows the distance limit, a fixed point shows the point line,
// and the terrain model neither. The least cover needs both check boxes, since its own box may
// still be checked while hidden.
void HeightsPageDialogC::ShowWhatCounts()
{
    const bool isComputed = m_pComputeDepthOfCover->IsChecked();
    const int reference = m_pCoverReference->GetComboBoxInputCtrl()->GetSelectedId();
    m_pCoverReference->Show(isComputed);
    m_pHorizontalDistanceLimit->Show(isComputed &&
                                     (reference == CR_NewestGroundPoint || reference == CR_NearestGroundPoint));
    m_pFixedHeightPoint->Show(isComputed && reference == CR_FixedPoint);
    m_pCheckWeldDepthOfCover->Show(isComputed);
    m_pWeldDepthLimit->Show(isComputed && m_pCheckWeldDepthOfCover->IsChecked());
}

}  // namespace DCW
