/*
 * Runs the measuring of a levelling line station by station: backsight and foresight in both
 * faces, with intermediate sights in between. A completed distance goes through OnMeasurementEvent
 * to FinishFace, which picks the next face or sight. Storing goes from CanStore through
 * StoreSight, and through the coding controller where a code is wanted, to GoOn, which starts the
 * next station or offers another intermediate sight. Controller and dialog share the model, above
 * all its sight kind, which decides what keys, checks and questions refer to.
 */
#include "HRN_Survey.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_IdGenerator.h"
#include "ABL_PointCodeController.h"
#include "ABL_PointCodeDialog.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_CheckInputs.h"
#include "GUI_Ctrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "HRN_ConfigModel.h"
#include "HRN_LineEndRequest.h"
#include "HRN_Model.h"
#include "HRN_SurveyDialog.h"
#include "HRN_Texts.h"
#include "RSC_VoicePromptManager.h"
#include "TBL_MeasProgram.h"
#include "TBL_StationSetup.h"
#include "TPI_Sensor.h"

namespace HRN {
SurveyControllerC::SurveyControllerC(ModelC* model) : m_model(*model)
{
    VERIFY(SetModel(model));
    SetApplicationId(APPLICATION_ID);
    SetSurveyModel(model);
    VERIFY(AddGuardController(CTL_MeasStart, CreateMeasStartController(TBL::MSF_Null)));
    m_turnFaceObserver.Attach(&m_turnFace);
    m_openSightsObserver.Attach(&m_openSights);
}

bool SurveyControllerC::IsIntermediate() const
{
    return m_model.GetSightKind() == ModelC::SK_Intermediate;
}

void SurveyControllerC::OnInitController()
{
    m_pSurveyDialog = new SurveyDialogC(m_model);
    VERIFY(AddDialog(DLG_Survey, m_pSurveyDialog, true));
}

void SurveyControllerC::OnControllerActivated()
{
    // Read before StartStation advances the generator. An id that is still the same afterwards is
    // taken as the surveyor's choice.
    const StringC id = m_model.GetPointId();
    MeasurementC::Activate();
    if (!IsReturning()) {
        TBL::ConfirmScale();  // the first sight gives the job a record of its own
        if (const StringC last = m_model.GetLastForesightId(); !last.IsEmpty()) {
            GetIdGenerator()->SetUsed(last);  // the ids of the line go on, whatever was measured in between
        }
        // StartStation has closed the controller by then, so the activation must not go on.
        if (!StartStation(id)) {
            return;
        }
        // Open sights come first: the message about an unfinished station is shown only where no
        // sights are waiting.
        if (m_model.HasOpenSights() || m_model.HasIntermediateResults()) {
            m_openSights.Post(0);  // once they can be seen
        } else if (m_model.IsStationMeasuredAgain()) {
            constexpr unsigned number = 8213;
            GUI::Tell(number, Text(TX_UnfinishedStation), GUI::MessageDialogC::MT_Error);
        }
    }
    ControllerC::OnControllerActivated();
}

/// They are from before a power cut, or the surveyor has left this station. Those of a whole station count wherever the
/// instrument stands now.
void SurveyControllerC::GoOnWithSights()
{
    constexpr unsigned number = 8223;
    // Only a station with both faces of both sights can be stored straight away. Where a face is
    // missing, a check fails or the surveyor declines to store, the question below decides what
    // becomes of the sights.
    const bool isWhole =
        !IsIntermediate() && m_model.GetBacksightPoint().HasBothFaces() && m_model.GetForesightPoint().HasBothFaces();
    if (isWhole && CanStore() && ConfirmStation()) {
        m_model.ReturnToStation();
        StoreSight();
        return;
    }
    using enum GUI::MessageDialogC::MessageBoxResultT;
    const int answer = GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, number, Text(TX_StillThere),
                                           MBR_Yes | MBR_No | MBR_Cancel);
    if (answer == MBR_Yes) {
        m_model.ReturnToStation();
    } else if (answer == MBR_No) {
        m_model.LeaveStation();
        StartStation(m_model.GetPointId());
    } else {
        Close(EC_KEY_ESC);  // they wait on, as they do when the program ends meanwhile
    }
}

/// @param formerId when it is still the model's, the surveyor wants it
bool SurveyControllerC::StartStation(const StringC& formerId)
{
    GetIdGenerator()->Advance();
    // An id that Advance has changed must not hit a bench mark by chance: if TP1 becomes TP2 and
    // TP2 is a bench mark, GetNextFreeId looks on from there and gives, say, TP3. An id equal to
    // formerId stays even if it names a bench mark.
    if (const StringC id = m_model.GetPointId(); id != formerId && !m_model.FindBenchMark(id).IsNull()) {
        m_model.SetPointId(GetNextFreeId(id));
    }
    if (!m_model.StartStation()) {
        Close(EC_KEY_ESC);
        return false;
    }
    ShowStation();
    return true;
}

/// Behind this one, and neither that of a point nor of a bench mark that the control job lends.
StringC SurveyControllerC::GetNextFreeId(StringC id) const
{
    // Takes at least one step, so the id handed in is not itself the candidate. After TP4, with
    // TP5 a point and TP6 a bench mark, the result is TP7. The result is empty when the generator
    // has no further id.
    do {
        id = GetIdGenerator()->GetNext(id);
    } while (!id.IsEmpty() && (m_model.PointExists(id) || !m_model.FindBenchMark(id).IsNull()));
    return id;
}

void SurveyControllerC::ShowStation()
{
    m_model.KeepSights();
    // Before the dialog is initialised there are no lines to refresh or focus, but the sights are
    // kept and the keys set all the same.
    if (m_pSurveyDialog->IsInitialised()) {
        m_pSurveyDialog->RefreshControls();
        m_pSurveyDialog->FocusNextSight();
    }
    UpdateDisplay(GetMeasState());
}

void SurveyControllerC::UpdateDisplay(int state)
{
    const auto set = [this](int key, const StringC& label, bool isShown = true) {
        SetKey(key, isShown ? label : StringC());  // a key that is not there would still reach its handler
        ShowKey(key, isShown);
    };
    // While averaging, F1 is the stop key and the others set here are hidden; during a single
    // measurement F2 is the stop key. F1 is offered for a foresight from the outset, as CanStore
    // tells what is missing, whereas an intermediate sight needs a face first.
    const bool isAveraging = state == MS_Averaging;
    const bool canStore = !IsIntermediate() || m_model.GetIntermediateSightPoint().HasAnyFace();
    const bool isIndividual = m_model.GetPointIdMode() == 1;
    set(F1, isAveraging ? StringC(0, HT_Stop) : Text(IsIntermediate() ? TX_StoreSight : TX_StoreForesight),
        isAveraging || canStore);
    set(F2, state == MS_Measuring ? StringC(0, HT_Stop) : Text(TX_Measure), !isAveraging);
    set(F4, Text(TX_Face), !isAveraging && m_model.IsMotorised());
    set(F5, Text(TX_Intermediate), !isAveraging && !IsIntermediate());
    set(F6, Text(TX_Clear), !isAveraging);
    set(SHIFT_F5, StringC(0, isIndividual ? HT_RunningId : HT_SingleId), !isAveraging);
    set(SHIFT_F6, Text(TX_EndLine), !isAveraging);
    ShowAveraging(isAveraging);
    RefreshKeys();
}

void SurveyControllerC::OnMeasurementEvent(int event, int)
{
    if (event != TBL::ME_Completed) {
        return;
    }
    const bool isMeasured = m_model.ComputeSight();
    m_pSurveyDialog->RefreshControls();
    // Each distance of an average updates the sight, but the face is finished only when the
    // averaging ends: by F1, by F2 or with the closing of its dialog.
    if (GetMeasState() == MS_Averaging) {
        return;  // the mean so far
    }
    StopMeasurement();  // one distance is enough, also for an instrument that tracks
    if (isMeasured) {
        FinishFace();
    } else {
        m_model.KeepSights();  // without the one that was there
        GUI::ShowHostMessage(HT_NotMeasured);
    }
}

// Decides what follows a face. If the sight is not whole and the instrument turns by itself, the
// turn is posted. If it is whole and the other is not, the cursor goes there: after a whole
// backsight to the foresight, and the other way round for who began with the foresight. Once both
// are whole the sight kind stays, and F1 can store.
void SurveyControllerC::FinishFace()
{
    const LevelPointC& sight = m_model.GetCurrentSightPoint();
    // Averaging may be stopped before its first result, and then there is no face to go on from.
    if (!sight.HasAnyFace()) {
        return;
    }
    const bool isBacksight = m_model.GetSightKind() == ModelC::SK_Backsight;
    const LevelPointC& other = isBacksight ? m_model.GetForesightPoint() : m_model.GetBacksightPoint();
    if (!sight.IsWhole() && m_model.TurnsFaceByItself()) {
        m_turnFace.Post(0);
    } else if (sight.IsWhole() && !IsIntermediate() && !other.IsWhole()) {
        // Who turns to the other sight and measures must not overwrite this one.
        m_model.SetSightKind(isBacksight ? ModelC::SK_Foresight : ModelC::SK_Backsight);
        m_pSurveyDialog->RefreshControls();
        m_pSurveyDialog->FocusNextSight();
    }
    m_model.KeepSights();
    UpdateDisplay(GetMeasState());
}

void SurveyControllerC::OnF1Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        FinishAveraging();
        FinishFace();
        return;
    }
    // CanStore comes first, so that the surveyor is asked only about a station that can be stored.
    // An intermediate sight skips that question, which describes the foresight.
    if (CanStore() && (IsIntermediate() || ConfirmStation())) {
        StoreSight();
    }
}

void SurveyControllerC::StoreSight()
{
    const ConfigModelC& config = *m_model.GetConfigModel();
    // The model may still refuse after CanStore has agreed. Nothing is reset then: the sights stay
    // on the screen, and neither coding nor the next station begins.
    if (IsIntermediate() ? !m_model.StoreIntermediateSight() : !m_model.StoreForesight()) {
        m_pSurveyDialog->RefreshControls();
        m_pSurveyDialog->FocusNextSight();
        return;
    }
    RSC::PlaySystemSound(L"POINT_STORED");
    // GoOn empties the sight, so with coding it has to wait until that controller has closed;
    // OnActiveControllerClosed calls it then.
    if (IsIntermediate() && config.GetPromptForIntermediateSightCode()) {
        OpenCoding(m_model.GetIntermediateSightPoint(), TX_IntermediateSight);
    } else if (!IsIntermediate() && config.GetPromptForForesightCode()) {
        OpenCoding(m_model.GetForesightPoint(), TX_Foresight);
    } else {
        GoOn();
    }
}

// Goes from the inputs over the point id to the faces and stops at the first thing that fails. An
// intermediate sight may have a single face if the surveyor agrees, while a station needs both
// faces of both sights without exception.
bool SurveyControllerC::CanStore()
{
    constexpr unsigned bothFacesMissing = 8201;
    constexpr unsigned oneFaceOnly = 8211;

    if (!GUI::CheckInputs(*m_pSurveyDialog)) {
        return false;
    }
    const LevelPointC& lowerSight =
        IsIntermediate() ? m_model.GetIntermediateSightPoint() : m_model.GetForesightPoint();
    if (!ABL::DBCommonFunctionsC::IsPointIdUsable(lowerSight.m_strPointId)) {
        return false;
    }
    if (IsIntermediate()) {
        const LevelPointC& sight = m_model.GetIntermediateSightPoint();
        // Two faces pass without a question, one face asks, and none gives false in silence; F1 is
        // not offered in that case.
        return sight.HasBothFaces() || (sight.HasAnyFace() && GUI::Ask(oneFaceOnly, Text(TX_OneFaceOnly)));
    }
    // A station has to lead to another point, so the foresight may not carry the id of its
    // backsight.
    if (lowerSight.m_strPointId == m_model.GetBacksightPoint().m_strPointId) {
        m_pSurveyDialog->ShowInfoText(GUI::FormatText(APPLICATION_ID, TX_SameAsBacksight, lowerSight.m_strPointId));
        return false;
    }
    if (!m_model.GetBacksightPoint().HasBothFaces() || !m_model.GetForesightPoint().HasBothFaces()) {
        GUI::Tell(bothFacesMissing, Text(TX_BothSightsMissing));
        return false;
    }
    return true;
}

bool SurveyControllerC::ConfirmStation() const
{
    constexpr unsigned number = 8203;
    const LevelPointC& sight = m_model.GetForesightPoint();
    const StringC elevation = m_model.DescribeElevation(sight.m_strPointId, sight.m_dElevation);
    return GUI::Ask(number, elevation + L" " + Text(TX_StoreStation));
}

// The sight must have been stored before, since its m_refPR is followed to reach the point.
// StoreSight calls this only after the model has stored.
void SurveyControllerC::OpenCoding(const LevelPointC& sight, int label)
{
    auto* dialog =
        new ABL::PointCodeDialogC(Text(TX_CodeTitle), sight.m_refPR->GetTechnicalPoint(), m_model.GetLastCode());
    dialog->GetCtrl(ABL::PointCodeDialogC::LN_PointId)->SetLabel(Text(label));
    Open(CTL_Coding, std::make_unique<ABL::PointCodeControllerC>(dialog));
}

void SurveyControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    ControllerC::OnActiveControllerClosed(id, exitCode);
    // The exit code does not matter: the sight is stored already, with or without a code, and the
    // line goes on.
    if (id == CTL_Coding) {
        GoOn();
    }
}

void SurveyControllerC::GoOn()
{
    if (IsIntermediate()) {
        GoOnWithIntermediateSights();
    } else {
        m_model.ResetSights();
        // The model's present id is the former one here. If the generator moves on from it, the
        // new id is checked against the bench marks; if it stands still, the id is left as it is.
        StartStation(m_model.GetPointId());
    }
}

void SurveyControllerC::GoOnWithIntermediateSights()
{
    constexpr unsigned number = 8220;
    LevelPointC& sight = m_model.GetIntermediateSightPoint();
    // Copied before the reset, because sight refers to the model's own object. The question names
    // the sight just stored, while the screen behind it shows the next one.
    const StringC storedId = sight.m_strPointId;
    sight = LevelPointC();
    // Without this step the emptied sight would get the id that has just been stored.
    GetIdGenerator()->Advance();
    sight.m_strPointId = m_model.GetPointId();
    ShowStation();
    if (!GUI::Ask(number, GUI::FormatText(APPLICATION_ID, TX_AnotherIntermediate, storedId))) {
        LeaveIntermediateMode();
    }
}

void SurveyControllerC::OnF2Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        FinishAveraging();
        FinishFace();
    } else if (GetMeasState() == MS_Measuring) {
        StopMeasurement();
    } else {
        // Has to come before the height check and BeginAgain, as it may change which sight is the
        // current one.
        ReturnToBacksight();
        if (m_pSurveyDialog->ValidateReflectorHeight()) {
            m_model.GetCurrentSightPoint().BeginAgain();
            if (!StartDist()) {
                // A failed start has two causes that the surveyor must tell apart: the instrument
                // is still busy turning, or no distance could be measured.
                m_pSurveyDialog->ShowInfoText(IsMeasuring() ? Text(TX_StillTurning) : StringC(0, HT_NotMeasured));
            }
        }
    }
}

/// Who turns to the face that a backsight lacks, before the foresight has one, still aims at the backsight: the cursor
/// has only gone on after an input.
void SurveyControllerC::ReturnToBacksight()
{
    const LevelPointC& backsight = m_model.GetBacksightPoint();
    // Face 2 has index 1, any other index 0. With only face 1 of the backsight measured and the
    // instrument now in face 2, m_faces[1] is not valid, so isBegun is true and the measurement
    // goes to the backsight. Still in face 1, m_faces[0] is valid and the foresight is measured.
    const bool isBegun = backsight.HasAnyFace() && !backsight.m_faces[TPI::Sensor()->GetFace() == 2 ? 1 : 0].m_bValid;
    if (m_model.GetSightKind() == ModelC::SK_Foresight && isBegun && !m_model.GetForesightPoint().HasAnyFace()) {
        m_model.SetSightKind(ModelC::SK_Backsight);
        m_pSurveyDialog->RefreshControls();
    }
}

void SurveyControllerC::OnF4Pressed()
{
    TBL::MeasProgramC program;
    program.Append(TBL::MeasProgramC::MP_ChangeFace);
    RunProgram(program, 0.0, 0.0, false);
}

void SurveyControllerC::OnF5Pressed()
{
    // While a measurement runs, the key only stops it. The mode changes in the ready state alone,
    // so that a distance under way cannot end up in another sight.
    if (GetMeasState() != MS_Ready) {
        StopMeasurement();
    } else if (IsIntermediate()) {
        LeaveIntermediateMode();
    } else {
        EnterIntermediateMode();
    }
}

void SurveyControllerC::EnterIntermediateMode()
{
    constexpr unsigned backsightMissing = 8212;
    // The elevation of the instrument is known only with both faces of the backsight, and those of
    // the intermediate sights hang on it.
    if (!m_model.GetBacksightPoint().HasBothFaces()) {
        GUI::Tell(backsightMissing, Text(TX_BacksightMissing));
        return;
    }
    // The face difference is checked before the first intermediate result is stored; from then on
    // the backsight is fixed and is not questioned again.
    if (!m_model.HasIntermediateResults() && !m_model.CheckFaceDifference(m_model.GetBacksightPoint())) {
        return;
    }
    // The foresight keeps its id: turning points count on among themselves.
    const StringC id = GetNextFreeId(m_model.GetForesightPoint().m_strPointId);
    // An empty sight first, so that no face of an earlier one remains. Then both the sight and the
    // model get the id: with TP5 waiting as foresight they get, say, TP6, and TP5 stays where it
    // is.
    m_model.GetIntermediateSightPoint() = LevelPointC();
    m_model.GetIntermediateSightPoint().m_strPointId = id;
    m_model.SetPointId(id);
    m_model.SetSightKind(ModelC::SK_Intermediate);
    ShowStation();
    m_pSurveyDialog->ShowInfoText(Text(TX_BackToForesight));  // no key says so
}

void SurveyControllerC::LeaveIntermediateMode()
{
    // The line goes on with the id that the foresight has kept: TP5 again, even after TP6 and TP7
    // were intermediate sights. What the intermediate sight still holds is lost here, so
    // ConfirmClose asks beforehand.
    m_model.SetPointId(m_model.GetForesightPoint().m_strPointId);
    m_model.GetIntermediateSightPoint() = LevelPointC();
    m_model.SetSightKind(ModelC::SK_Foresight);
    ShowStation();
}

/// Asks about the current sight.
bool SurveyControllerC::MayClear() const
{
    struct QuestionT {
        unsigned m_uNumber;
        int m_iText;
    };
    const QuestionT question = m_model.GetSightKind() == ModelC::SK_Backsight   ? QuestionT{8202, TX_ClearBacksight}
                               : m_model.GetSightKind() == ModelC::SK_Foresight ? QuestionT{8218, TX_ClearForesight}
                                                                                : QuestionT{8219, TX_ClearIntermediate};
    return GUI::Ask(question.m_uNumber, Text(question.m_iText));
}

void SurveyControllerC::OnF6Pressed()
{
    // As with F5, the key first stops what is running; clearing takes a second press.
    if (GetMeasState() != MS_Ready) {
        StopMeasurement();
        return;
    }
    if (MayClear()) {
        m_model.GetCurrentSightPoint().ClearMeasurements();
        // Heights follow from the faces, so they are renewed before ShowStation keeps and displays
        // the sights.
        m_model.UpdateHeights();
        ShowStation();
    }
}

void SurveyControllerC::OnSHF5Pressed()
{
    if (!GetIdGenerator()->ToggleIndividual()) {
        return;
    }
    LevelPointC& sight = IsIntermediate() ? m_model.GetIntermediateSightPoint() : m_model.GetForesightPoint();
    // Mode 1 is the one with individual ids: the field is emptied for the surveyor to fill in.
    // Back in the other mode it shows the model's id again.
    sight.m_strPointId = m_model.GetPointIdMode() == 1 ? StringC() : m_model.GetPointId();
    m_pSurveyDialog->RefreshControls();
    UpdateDisplay(GetMeasState());
}

void SurveyControllerC::OnSHF6Pressed()
{
    // Without results there is no line to end and the controller closes at once. Otherwise the
    // request decides, and its answer arrives in OnActiveDialogClosed.
    if (m_model.HasNoResults()) {
        Close(EC_KEY_ESC, true);
    } else {
        AskForLineEnd(false);
    }
}

void SurveyControllerC::AskForLineEnd(bool isLeaving)
{
    // The request is built anew each time because isLeaving is fixed when it is made, and a former
    // one would still hold the id.
    RemoveDialog(DLG_LineEndRequest);
    VERIFY(AddDialog(DLG_LineEndRequest, new LineEndRequestDialogC(m_model, isLeaving), true));
}

void SurveyControllerC::OnActiveDialogClosed(int id, int exitCode)
{
    MeasuringControllerC::OnActiveDialogClosed(id, exitCode);
    // Averaging can also end in its own dialog, without F1 or F2, and the face has to be finished
    // then as well.
    if (id == DLG_DistAvg) {
        FinishFace();
    }
    const ModelC::LineEndChoiceT choice = m_model.GetLineEndChoice();
    if (id != DLG_LineEndRequest || exitCode != EC_KEY_CONT || choice == ModelC::LE_MeasureForesight) {
        return;
    }
    if (choice == ModelC::LE_GoOnLater) {
        Close(EC_KEY_ESC);  // its sights wait in the job
        return;
    }
    const bool isEnd = choice == ModelC::LE_KeepPoints;
    // The question comes first, then the change to the line, and only when that has worked are the
    // sights reset. If the surveyor declines or the model fails, they are all still there.
    if (MayDropSights() && (isEnd ? m_model.EndLine() : m_model.DeleteLastStation())) {
        m_model.ResetSights();
        Close(isEnd ? EC_KEY_ESC : EC_KEY_CONT);
    }
}

bool SurveyControllerC::MayDropSights() const
{
    constexpr unsigned notStored = 8221;
    return !m_model.HasOpenSights() || GUI::Ask(notStored, Text(TX_LeaveUnstored));
}

// Leaving goes layer by layer, and false keeps the controller open. With a distance running during
// an intermediate sight, the first attempt stops the distance, the second leaves the intermediate
// mode, and the third asks about the line if intermediate results are stored.
bool SurveyControllerC::ConfirmClose(bool leaving)
{
    if (!leaving) {
        return ControllerC::ConfirmClose(leaving);
    }
    if (IsMeasuring()) {
        StopMeasurement();
        return false;
    }
    if (IsIntermediate()) {
        // An empty intermediate sight is given up without a question.
        if (!m_model.GetIntermediateSightPoint().HasAnyFace() || MayClear()) {
            LeaveIntermediateMode();
        }
        return false;
    }
    if (m_model.HasIntermediateResults()) {
        const bool isAsked = GetActiveDialogID() == DLG_LineEndRequest;  // who quits there goes on later
        if (!isAsked) {
            AskForLineEnd(true);
        }
        // With the request already open the controller may close, and nothing is reset, so that
        // the station can be taken up again.
        return isAsked;
    }
    if (!MayDropSights() || !ControllerC::ConfirmClose(leaving)) {
        return false;
    }
    // Reached only after both questions were agreed to; a refusal must leave the sights untouched.
    m_model.ResetSights();
    return true;
}

}  // namespace HRN
