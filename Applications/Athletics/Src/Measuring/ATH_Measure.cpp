#include "ATH_Measure.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "ATH_MeasureDialog.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "GUI_Message.h"

namespace ATH {

MeasureControllerC::MeasureControllerC(AppModelC* model) : DeclaringControllerC(model)
{
    model->ReadLog();
    m_fineObserver.Attach(m_fineTimer.GetSubject());
}

void MeasureControllerC::OnInitController()
{
    m_pDialog = new MeasureDialogC(GetAppModel(), *GetSurveyModel());
    VERIFY(AddDialog(DID_MeasureDlg, m_pDialog, true));
    DeclaringControllerC::OnInitController();
}

void MeasureControllerC::OnControllerActivated()
{
    DeclaringControllerC::OnControllerActivated();
    AppModelC& model = GetAppModel();
    if (!IsReturning()) {  // a look at the results must not lose a measured throw
        model.Reset();
    } else if (model.GetState() == AppModelC::AS_Measured) {
        TakeMark(model.GetCurrentPosition(), model.GetEvent().m_dTime);  // the radius may have been put right
    }
    SetKeys();
    m_pDialog->SetDisplayDecimals(m_bFine ? 3 : model.GetDecimals());
}

void MeasureControllerC::SetKeys()
{
    constexpr int recall = 6573;
    SetKey(F2, Text(K_ATH_DIST));
    SetKey(F3, Text(K_ATH_STORE));
    SetKey(F5, Text(K_ATH_FOUL));
    SetKey(SHIFT_F2, Text(recall));
    SetKey(SHIFT_F4, Text(m_bFine ? K_ATH_COARS : K_ATH_FINE));
    SetKey(SHIFT_F3, Text(K_ATH_SAVE));
    SetKey(SHIFT_F5, Text(K_ATH_RESULTS));
    for (const int key : {SHIFT_F3, SHIFT_F5}) {
        ShowKey(key, AppModelC::GetConfigModel().m_bWriteLog);
    }
    SetConfigKey();
}

void MeasureControllerC::OnF2Pressed()
{
    if (!IsOnHold()) {
        if (m_bIdUsed) {
            GetSurveyModel()->SetPointId(StringC());  // or this attempt could count for the athlete before
        }
        // Should this distance fail, the mark from before must not count for the next athlete.
        GetAppModel().ClearEvent();
        GetAppModel().SetState(AppModelC::AS_Started);
        Measure();
    }
}

void MeasureControllerC::OnMeasurementEvent(int event, int state)
{
    DeclaringControllerC::OnMeasurementEvent(event, state);
    if (event == TBL::ME_Completed) {
        const double time = GetSurveyModel()->GetCurrentMeasurement().GetTime();
        GetAppModel().SetAthleteId(GetSurveyModel()->GetPointId());
        TakeMark(GetMeasuredPoint(), time > 0.0 ? time : GMAT::Now());
    }
}

void MeasureControllerC::TakeMark(const GMP::Point3DC& landing, double time)
{
    AppModelC& model = GetAppModel();
    if (landing.IsEmpty() || IsNone(model.ComputeMark(landing))) {
        model.ClearEvent();
        model.SetState(AppModelC::AS_NoMark);
        return;
    }
    // Not what was returned: a jump that is cut twice may lose another centimetre.
    model.SetTimeAndMark(time, model.GetCurrentMark());
    model.SetState(AppModelC::AS_Measured);
    m_bUnsaved = !model.IsLogged();
}

bool MeasureControllerC::MayDeclare() const
{
    constexpr unsigned question = 8606;
    return GetAppModel().GetState() != AppModelC::AS_Sent || GetAppModel().GetEvent().IsEmpty() ||
           GUI::Ask(question, Text(M_ATH_MEASURE_SENT));
}

void MeasureControllerC::OnF3Pressed()
{
    if (IsTooEarly()) {
        return;
    }
    if (!GetAppModel().GetEvent().IsValid()) {
        GUI::ShowHostMessage(HT_NoMeasurement);
        return;
    }
    const StringC id = TakeAthleteId();
    if (!id.IsEmpty() && MayDeclare()) {
        Declare(id, AppModelC::AS_Valid);
    }
}

void MeasureControllerC::OnF5Pressed()
{
    if (IsTooEarly()) {
        return;
    }
    const StringC id = TakeAthleteId();
    if (!id.IsEmpty() && (id == GetAppModel().GetSavedEvent().m_strAthleteId || MayDeclare())) {
        Declare(id, AppModelC::AS_Foul);
    }
}

void MeasureControllerC::Declare(const StringC& athleteId, int state)
{
    constexpr int sentDecimals = 2;
    const bool isValid = state == AppModelC::AS_Valid;
    AppModelC& model = GetAppModel();
    // A recalled foul is put right; whatever else was declared stays with its athlete.
    const bool isOver = model.GetState() == AppModelC::AS_Sent ? model.GetSavedEvent().IsValid() : model.IsLogged();
    if (!isValid && isOver && model.GetEvent().m_strAthleteId != athleteId) {
        model.ClearEvent();  // the next one's, while the attempt before is still on the screen
    }
    model.SetAthleteId(athleteId);
    model.SetState(state);
    const bool isLogged = model.WriteMarkToLog();
    if (Send(isValid, isValid ? model.GetMarkTruncated(sentDecimals) : 0.0)) {
        Finish(isLogged, isValid ? I_ATH_MEASURE_SEND_OK : I_ATH_FOUL_SENT_OK);
    } else {
        TellUnlessLogged(isLogged);
    }
}

/// An attempt of another results file may have gone into the wrong one, or its athlete is in another competition.
bool MeasureControllerC::MayRecall() const
{
    constexpr unsigned question = 8609;
    const StringC& file = GetAppModel().GetSavedFile();
    const StringC& present = AppModelC::GetConfigModel().m_strLogFile;
    return file == present || GUI::Ask(question, GUI::FormatText(APP_ID, M_ATH_RECALL_OTHER_FILE, file, present));
}

void MeasureControllerC::OnSHF2Pressed()
{
    AppModelC& model = GetAppModel();
    // A measured throw that is given up here can't be measured again.
    if (IsOnHold() || model.GetSavedEvent().IsEmpty() || !MayRecall() || !BaseCONFControllerC::ConfirmClose(true)) {
        return;
    }
    FinishMeasurement();
    model.RestoreSavedEvent();
    GetSurveyModel()->SetPointId(model.GetEvent().m_strAthleteId);
    m_bIdUsed = true;
    for (const int state : {AppModelC::AS_Started, AppModelC::AS_Measured, AppModelC::AS_Sent}) {
        model.SetState(state);
    }
    GetCtrl(CT_AthleteId)->SetFocus();  // a wrong number is what it is recalled for most
}

void MeasureControllerC::OnSHF3Pressed()
{
    if (IsTooEarly()) {
        return;
    }
    AppModelC& model = GetAppModel();
    if (!model.GetEvent().IsValid()) {
        GUI::ShowHostMessage(HT_NoMeasurement);
        return;
    }
    const StringC id = TakeAthleteId();
    if (id.IsEmpty()) {
        return;
    }
    model.SetAthleteId(id);
    const bool isLogged = model.WriteMarkToLog();
    m_bUnsaved = !isLogged;  // nobody wants to send it
    m_bIdUsed = true;
    TellLogged(isLogged);
}

void MeasureControllerC::OnSHF4Pressed()
{
    SwitchFineDisplay(!m_bFine);
}

void MeasureControllerC::SwitchFineDisplay(bool fine)
{
    constexpr int fineDecimals = 3;
    constexpr unsigned period = 10000;
    m_bFine = fine;
    if (fine) {
        m_fineTimer.Start(period, 0);
    } else {
        m_fineTimer.Stop();
    }
    m_pDialog->SetDisplayDecimals(fine ? fineDecimals : GetAppModel().GetDecimals());
    SetKeys();
}

void MeasureControllerC::OnSHF5Pressed()
{
    OpenResults(CID_Results);
}

}  // namespace ATH
