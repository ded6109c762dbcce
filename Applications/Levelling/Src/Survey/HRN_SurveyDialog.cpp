#include "HRN_SurveyDialog.h"

#include "API_Assert.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "HRN_Texts.h"
#include "ODM_DbAbstractPoint.h"
#include "TBL_Measurement.h"

namespace HRN {
namespace {

struct LineTextsT {
    int m_iText;
    int m_iIntermediateText;
};

/// By the ids of the lines; the first has none.
constexpr LineTextsT LINES[] = {{0, 0}, {65, 65}, {28, 28}, {3, 3},  {4, 4},   {5, 5},   {6, 6},
                                {7, 7}, {66, 67}, {8, 80},  {9, 76}, {10, 77}, {11, 78}, {12, 79}};

}  // namespace

SurveyDialogC::SurveyDialogC(ModelC& model)
    : StandardDialogC(10), m_model(model), m_inputObserver([this](int event, int line) {
          if (event == GUI::EV_Entered) {
              OnCtrlValueChanged(line);
          }
      })
{
}

void SurveyDialogC::OnInitDialog()
{
    for (int line = LN_BsPointId; line <= LN_FsElevation; ++line) {
        const bool isText = line == LN_BsPointId || line == LN_FsPointId;
        const bool isInput = line == LN_BsReflectorHeight || line == LN_FsPointId || line == LN_FsReflectorHeight;
        auto* ctrl =
            new GUI::ComboLineCtrlC(line, Text(LINES[line].m_iText), isText ? GUI::IC_String : GUI::IC_Distance);
        m_lines[static_cast<std::size_t>(line)] = ctrl;
        ctrl->SetCtrlState(isInput ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);
        ctrl->SetEmptyAllowed(line != LN_FsPointId);
        AddCtrl(ctrl);
        m_inputObserver.Attach(ctrl->GetSubject());
    }
    for (const int line : {LN_BsReflectorHeight, LN_FsReflectorHeight}) {
        constexpr double longestRod = 100.0;  // downwards from a ceiling, too
        GetLine(line).GetDistanceInputCtrl()->SetRangeStd(-longestRod, longestRod);
    }
    GetLine(LN_FsPointId).GetStringInputCtrl()->SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
    GetLine(LN_FsPointId).GetStringInputCtrl()->SetAllowedCharsDef(GUI::AC_PointId);
    GetLine(LN_FsElevation).SetAnswer();
    VERIFY(Group(LN_BsPointId, LN_BsHeightAverage));
    VERIFY(Group(LN_FsPointId, LN_FsElevation));
    StandardDialogC::OnInitDialog();
}

void SurveyDialogC::OnDialogActivated()
{
    StandardDialogC::OnDialogActivated();
    FocusNextSight();
}

void SurveyDialogC::ShowValue(int line, double value, bool isKnown) const
{
    if (isKnown) {
        GetLine(line).SetValue(value);
    } else {
        GetLine(line).SetEmpty();
    }
}

/// Reflector height, both faces and their mean, positive for what lies above the instrument.
void SurveyDialogC::ShowSight(const LevelPointC& sight, int firstLine, bool hasMean) const
{
    ShowValue(firstLine, sight.m_dReflectorHeight, sight.m_bReflectorHeightEntered);
    ShowValue(firstLine + 1, -sight.m_faces[0].m_dHeightDifference, sight.m_faces[0].m_bValid);
    ShowValue(firstLine + 2, -sight.m_faces[1].m_dHeightDifference, sight.m_faces[1].m_bValid);
    ShowValue(firstLine + 3, -sight.m_dHeightDifference, hasMean);
    for (const int face : {firstLine + 1, firstLine + 2}) {  // the limit is that of their difference
        GetLine(face).GetDistanceInputCtrl()->SetBeyondLimit(m_model.FindFaceDifference(sight).has_value());
    }
}

void SurveyDialogC::RefreshControls()
{
    m_nextSight = m_model.GetSightKind();
    const bool isIntermediate = m_nextSight == ModelC::SK_Intermediate;
    RefreshTitle();
    const LevelPointC& backsight = m_model.GetBacksightPoint();
    const LevelPointC& sight = isIntermediate ? m_model.GetIntermediateSightPoint() : m_model.GetForesightPoint();
    for (int line = LN_FsPointId; line <= LN_FsElevation; ++line) {
        GetLine(line).SetLabel(Text(isIntermediate ? LINES[line].m_iIntermediateText : LINES[line].m_iText));
    }

    const bool hasInstrument = backsight.HasBothFaces();
    GetLine(LN_BsPointId).SetText(backsight.m_strPointId);
    ShowValue(LN_BsElevation, backsight.m_dElevation, true);
    ShowSight(backsight, LN_BsReflectorHeight, hasInstrument);
    ShowValue(LN_InstrumentElevation, m_model.GetInstrumentElevation(), hasInstrument);
    // Once stored, the backsight stays as it is.
    const bool isOpen = !isIntermediate && !m_model.HasIntermediateResults();
    GetLine(LN_BsReflectorHeight).SetCtrlState(isOpen ? GUI::CS_ReadWrite : GUI::CS_FocusUnable);

    const bool hasMean = isIntermediate ? sight.HasAnyFace() : sight.HasBothFaces();
    GetLine(LN_FsPointId).SetText(sight.m_strPointId);
    ShowSight(sight, LN_FsReflectorHeight, hasMean);
    ShowValue(LN_FsElevation, sight.m_dElevation, hasInstrument && hasMean);
    StandardDialogC::RefreshControls();
}

/// Before the backsight is complete nothing else is measured, wherever the cursor has gone after the last input. Only
/// who turns to the second face himself may measure back, fore, fore, back. And a distance under way belongs to the
/// sight for which it was begun.
void SurveyDialogC::OnFocusedCtrlChanged(int ctrlId)
{
    const LevelPointC& backsight = m_model.GetBacksightPoint();
    const bool isForesight = ctrlId == LN_FsPointId || ctrlId == LN_FsReflectorHeight;
    const bool isBetweenFaces =
        ctrlId == LN_FsReflectorHeight && backsight.HasAnyFace() && !m_model.TurnsFaceByItself();
    const bool isOther = ctrlId == LN_BsReflectorHeight || (isForesight && backsight.IsWhole()) || isBetweenFaces;
    const bool mayChange = isOther && m_model.GetMeasState() == TBL::MeasurementC::MS_Ready;
    if (mayChange && m_model.GetSightKind() != ModelC::SK_Intermediate) {
        m_model.SetSightKind(isForesight ? ModelC::SK_Foresight : ModelC::SK_Backsight);
        RefreshTitle();
    }
    StandardDialogC::OnFocusedCtrlChanged(ctrlId);
}

bool SurveyDialogC::IsNothingMeasured() const
{
    return m_model.GetMeasState() == TBL::MeasurementC::MS_Ready && !m_model.GetBacksightPoint().HasAnyFace() &&
           !m_model.GetForesightPoint().HasAnyFace();
}

/// Who taps the prism height of the foresight begins with that one. An empty height is tapped to fill it in, also by
/// who aims at the backsight.
void SurveyDialogC::OnCtrlTapped(int ctrlId)
{
    if (ctrlId == LN_FsReflectorHeight && m_model.GetForesightPoint().m_bReflectorHeightEntered &&
        IsNothingMeasured()) {
        m_model.SetSightKind(ModelC::SK_Foresight);
        RefreshTitle();
    } else {
        OnFocusedCtrlChanged(ctrlId);  // the cursor may have stayed there while the next sight became another one
    }
}

void SurveyDialogC::RefreshTitle()
{
    const ModelC::SightKindT kind = m_model.GetSightKind();
    SetTitle(Text(kind == ModelC::SK_Backsight      ? TX_BacksightTitle
                  : kind == ModelC::SK_Intermediate ? TX_IntermediateTitle
                                                    : TX_ForesightTitle));
}

void SurveyDialogC::OnCtrlValueChanged(int line)
{
    const bool isIntermediate = m_model.GetSightKind() == ModelC::SK_Intermediate;
    LevelPointC& lowerSight = isIntermediate ? m_model.GetIntermediateSightPoint() : m_model.GetForesightPoint();
    if (line == LN_FsPointId) {
        StringC id = GetLine(line).GetStringInputCtrl()->GetString();
        id.Trim();  // keyboards on the screen add a blank to each word
        lowerSight.m_strPointId = m_model.GetSpelling(id);
        m_model.SetPointId(lowerSight.m_strPointId);
    } else if (!GetLine(line).IsEmpty()) {
        LevelPointC& sight = line == LN_BsReflectorHeight ? m_model.GetBacksightPoint() : lowerSight;
        sight.SetReflectorHeight(GetLine(line).GetDistanceInputCtrl()->GetValueStd());
        m_model.UpdateHeights();
        const bool isReady = m_model.GetMeasState() == TBL::MeasurementC::MS_Ready;
        const bool isForesightNext = line == LN_FsReflectorHeight && m_model.GetBacksightPoint().HasBothFaces();
        if (isReady && !isForesightNext && (sight.HasAnyFace() || IsNothingMeasured())) {
            m_model.SetSightKind(m_nextSight);  // it was tapped to correct it, not to measure it
        }
    }
    m_model.KeepSights();
    RefreshControls();
}

bool SurveyDialogC::ValidateReflectorHeight()
{
    if (m_model.GetCurrentSightPoint().m_bReflectorHeightEntered) {
        return true;
    }
    ShowInfoText(Text(TX_ReflectorHeightMissing));
    FocusNextSight();
    return false;
}

void SurveyDialogC::FocusNextSight()
{
    SetFocus(m_model.GetSightKind() == ModelC::SK_Backsight ? LN_BsReflectorHeight : LN_FsReflectorHeight);
}

}  // namespace HRN
