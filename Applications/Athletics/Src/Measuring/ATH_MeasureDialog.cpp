/*
 * Shows the current attempt, the one saved before it and a map, and redraws them when the model
 * notifies. OnInitDialog() builds the controls once; after that each notification sets the status
 * line and ends in RefreshControls(), which reads the model afresh. The number of decimals is the
 * dialog's own copy, so it can change without touching the model.
 */
#include "ATH_MeasureDialog.h"

#include "ABL_CreateCtrl.h"
#include "ATH_Map.h"
#include "ATH_MarkCtrl.h"
#include "ATH_Measure.h"
#include "GUI_Format.h"

namespace ATH {
namespace {

using ScreenT = MeasureControllerC;

StringC ShowTime(const AppModelC::MarkData& event)
{
    return event.m_dTime > 0.0 ? GUI::Date2String(event.m_dTime) + " " + GUI::Time2String(event.m_dTime) : StringC();
}

/// In one line, so that the map has room on a small screen.
StringC ShowFormer(const AppModelC& model, int decimals)
{
    const AppModelC::MarkData& event = model.GetSavedEvent();
    if (event.IsEmpty()) {
        return {};
    }
    // A foul shows an X in place of the length: one by athlete 17 gives "17   X   " and then the
    // time.
    const StringC mark = event.IsValid() ? model.ShowMark(event.m_dMark, decimals) + " m" : StringC("X");
    return event.m_strAthleteId + "   " + mark + "   " + GUI::Time2String(event.m_dTime);
}

}  // namespace

// The control works on the survey model's point id, so an id typed here is what TakeAthleteId()
// reads later.
GUI::BaseCtrlC* MakeAthleteLine(TBL::SurveyModelC& surveyModel)
{
    GUI::BaseCtrlC* const line = ABL::CreateCtrl(ABL::SMC_TYP_PointId, &surveyModel);
    line->SetLabel(Text(L_ATH_MEAS_ATHLETEID));
    return line;
}

MeasureDialogC::MeasureDialogC(AppModelC& model, TBL::SurveyModelC& surveyModel)
    : m_model(model), m_surveyModel(surveyModel), m_iDecimals(model.GetDecimals())
{
    SetTitle(Text(GetEventInfo(model.GetEventNumber()).m_eTitle));
}

void MeasureDialogC::OnInitDialog()
{
    const auto addLine = [this](int id, int label) {
        auto* line = new GUI::ComboLineCtrlC(id, Text(label), GUI::IC_String);
        line->SetCtrlState(GUI::CS_ReadOnly);
        AddCtrl(line);
        return line;
    };
    const int markLabel = IsThrow(m_model.GetEventNumber()) ? P_ATH_MEAS_DIST_EVENT : P_ATH_MEAS_DIST_JUMPED;

    AddCtrl(MakeAthleteLine(m_surveyModel), ScreenT::LN_AthleteId);
    m_pMark = new MarkCtrlC(markLabel);
    AddCtrl(m_pMark, ScreenT::LN_Mark);
    m_pStatus = new GUI::TextCtrlC;
    m_pStatus->Show(false);
    AddCtrl(m_pStatus, ScreenT::LN_Status);
    m_pTime = addLine(ScreenT::LN_Time, P_ATH_EVENT_TIME);
    m_pFormer = addLine(ScreenT::LN_Former, P_ATH_MEAS_PREV);
    AddCtrl(new GsvCtrlC(m_model), ScreenT::LN_Map);
    // Attached after the controls are made, since a notification leads to OnModelChanged(), which
    // uses m_pStatus without a check.
    m_observer.Attach(m_model.GetSubject());
    StandardDialogC::OnInitDialog();
}

void MeasureDialogC::SetDisplayDecimals(int decimals)
{
    m_iDecimals = decimals;
    RefreshControls();
}

void MeasureDialogC::RefreshControls()
{
    // SetDisplayDecimals() can be called before OnInitDialog() has made the controls; the number
    // is kept for the first refresh after that.
    if (m_pMark == nullptr) {
        return;
    }
    const AppModelC::MarkData& event = m_model.GetEvent();
    // It counts before anybody has typed who it was.
    m_pMark->SetMark(m_model.ShowMark(event.m_dMark, m_iDecimals));
    m_pTime->SetText(ShowTime(event));
    m_pFormer->SetText(ShowFormer(m_model, m_iDecimals));
    StandardDialogC::RefreshControls();
}

void MeasureDialogC::OnModelChanged(int state)
{
    const bool isSent = state == AppModelC::AS_Sent;
    if (isSent) {
        m_pStatus->SetText(GetStatusText(m_model));
        m_pStatus->SetIcon(GetStatusPicture(m_model));
    }
    // A state other than AS_Sent hides the line again, so the outcome of one attempt goes away
    // with the next change.
    m_pStatus->Show(isSent);
    RefreshControls();
}

}  // namespace ATH
