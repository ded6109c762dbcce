/*
 * Runs the screen on which points are measured and stored, with one page of value lines and one
 * with the map. The first activation restores the tracking mode, builds the dialogs and sets the
 * source of the results; later ones just activate. Key presses go to m_keys, and UpdateDisplay
 * turns the measurement state back into labels. Store leaves a note in m_bStored, which
 * OnTargetPointMeasFinished uses up to decide on closing. The distance mode lives in the survey
 * model's configuration, and an observer archives it until the controller closes.
 */
#include "TBL_PointSurveyController.h"

#include "ABL_ControllerFactory.h"
#include "ABL_CreateController.h"
#include "ABL_CreateCtrl.h"
#include "ABL_IdGenerator.h"
#include "ABL_JobHelperRef.h"
#include "API_HostTexts.h"
#include "CPI_SystemArchive.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_BaseCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"
#include "TBL_Registrations.h"
#include "TBL_SurveyModel.h"
#include "TBL_TelescopeControllers.h"

#include <utility>

namespace TBL {
namespace {

enum PageT { PG_Measure = 1, PG_Map = 2 };
enum DialogT { DLG_Pages = 1 };

constexpr int APPLICATION = ABL::HS_PointSurvey;

ABL::ControllerFactoryC<PointSurveyControllerC, APPLICATION> factory;

constexpr int MODE_ARCHIVE = 1;

// Works on a copy of the configuration, so a mode that SetEDMMode refuses leaves the model as it
// was. HasOwnMeasConfig is handed back unchanged.
void SetDistanceMode(SurveyModelC& model, int mode)
{
    TPI::MeasDataC config = model.GetMeasConfig();
    if (config.SetEDMMode(mode)) {
        model.SetMeasConfig(config, model.HasOwnMeasConfig(), true);
    }
}

}  // namespace

PointSurveyControllerC::PointSurveyControllerC()
{
    SetTitle(StringC(0, HT_MeasureTitle));
    // A model is there from the start, since activation and Build use GetSurveyModel without
    // testing it.
    SetModel(new SurveyModelC);
}

bool PointSurveyControllerC::SetModel(GUI::ModelC* model)
{
    auto* const survey = dynamic_cast<SurveyModelC*>(model);
    // A null model or one of another type is refused before ControllerC takes it, so ControllerC
    // and MeasurementC keep working on the same model.
    if (survey == nullptr || !ControllerC::SetModel(model)) {
        return false;
    }
    SetSurveyModel(survey);
    return true;
}

void PointSurveyControllerC::Build()
{
    auto* const tabs = new GUI::TabbedDialogC;
    auto* const page = new GUI::StandardDialogC;
    page->SetId(PG_Measure);
    using enum ABL::SurveyMaskCtrlT;
    for (const int kind : {SMC_TYP_PointId, SMC_TYP_PointCode, SMC_TYP_Reflector, SMC_TYP_ReflectorHeight,
                           SMC_TYP_HzAngle, SMC_TYP_ZenithAngle, SMC_TYP_HorizontalDistance, SMC_TYP_HeightDifference,
                           SMC_TYP_Easting, SMC_TYP_Northing, SMC_TYP_Height}) {
        // A kind for which no control comes back is left out, and the page is built from the rest.
        if (GUI::BaseCtrlC* line = ABL::CreateCtrl(kind, GetModel())) {
            page->AddCtrl(line);
            line->SetAnswer(kind == SMC_TYP_HorizontalDistance);  // tells what was hit
        }
    }
    page->AddCtrl(new DistanceModeLineC(GetSurveyModel()));
    auto* const map = new GSV::GeospatialViewDialogC;
    map->SetId(PG_Map);
    GSV::GeospatialViewCtrlSetupHelperC::SetupTemplate4(map->GetGsvCtrl(), ABL::JobHelperRefC());
    tabs->AddPage(page, StringC(0, HT_MeasureTitle));
    tabs->AddPage(map, StringC(0, TT_MAP_TOK));
    AddDialog(DLG_Pages, tabs, true);
    m_keys.AddMeanDialog();
}

void PointSurveyControllerC::OnControllerActivated()
{
    if (GetDialog(DLG_Pages) == nullptr) {
        CPI::SystemArchiveC archive(APPLICATION, MODE_ARCHIVE);
        // Comes before the observer is attached, so restoring the mode does not run
        // KeepDistanceMode. If the archive cannot be read or holds false, the model keeps the mode
        // it has.
        if (bool isTracking = false; archive.Load() && archive.Read(isTracking) && isTracking) {
            SetDistanceMode(*GetSurveyModel(), SDI::OPTMeasDataC::EM_Tracking);
        }
        m_configObserver.Attach(GetSurveyModel()->GetConfigSubject());
        Build();
        GetMeasResults()->SetSource(SDI::PositionC::CSRC_PointSurvey);
    }
    Activate();
}

void PointSurveyControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    // Must precede the change of mode below. Still attached, the observer would archive the
    // standard mode over the user's choice of tracking, and the next start would not restore it.
    m_configObserver.Detach();
    if (IsTrackingChosen()) {
        // It belongs to this screen: others don't show it, and their "Measure" would not end by itself.
        SetDistanceMode(*GetSurveyModel(), SDI::OPTMeasDataC::EM_Standard);
    }
    ControllerC::OnControllerClosed(exitCode);
}

bool PointSurveyControllerC::IsTrackingChosen() const
{
    return GetSurveyModel()->GetMeasConfig().GetEDMMode() == SDI::OPTMeasDataC::EM_Tracking;
}

/// At once, for the battery may fall out.
void PointSurveyControllerC::KeepDistanceMode()
{
    bool isKept = false;
    CPI::SystemArchiveC before(APPLICATION, MODE_ARCHIVE);
    // Other changes of the configuration, such as a new reflector height, end here too and need no
    // writing. An archive that cannot be read counts as different and is written. Averaging is
    // kept as false, just like the standard mode.
    if (before.Load() && before.Read(isKept) && isKept == IsTrackingChosen()) {
        return;
    }
    CPI::SystemArchiveC archive(APPLICATION, MODE_ARCHIVE);
    archive.Write(IsTrackingChosen());
    archive.Store();  // failing, it is chosen again
}

void PointSurveyControllerC::UpdateDisplay(int state)
{
    m_keys.ShowKeys(state);
    if (state == MS_Ready) {
        // The label names what the key switches to, not what is set now.
        SetKey(SHIFT_F5, StringC(0, GetSurveyModel()->IsIndividualId() ? HT_RunningId : HT_SingleId));
    } else {
        RemoveKey(SHIFT_F5);
    }
    RefreshKeys();
    m_keys.ShowMean(state);
}

void PointSurveyControllerC::OnF1Pressed()
{
    m_keys.OnF1Pressed();
}

void PointSurveyControllerC::OnF2Pressed()
{
    m_keys.OnF2Pressed();
}

void PointSurveyControllerC::OnF3Pressed()
{
    m_keys.OnF3Pressed();
}

void PointSurveyControllerC::OnSHF5Pressed()
{
    if (GetIdGenerator()->ToggleIndividual()) {
        UpdateDisplay(GetMeasState());
    }
}

bool PointSurveyControllerC::Store()
{
    MeasResultsC& results = *GetMeasResults();
    if (!results.ReachApplication()) {
        return false;
    }
    if (results.GetApplication().IsNull()) {
        results.SetApplication(GetApplicationRecord(L"Survey", ODM::DbApplicationC::RK_TotalStation, APPLICATION, 1));
    }
    // Asked again because getting the record may have failed just above; without one nothing is
    // stored.
    if (results.GetApplication().IsNull() || !MeasurementC::Store()) {
        return false;
    }
    m_bStored = !results.GetStoredPoint().IsNull();
    results.ShowPointStoreMessage();
    if (results.GetAveragingCount(1) > 1) {  // the point lies elsewhere than the screen says
        GUI::ShowInfoText(GUI::FormatText(0, HT_MeanOfMany, results.GetAveragingCount(0)));
    }
    return true;
}

void PointSurveyControllerC::OnTargetPointMeasFinished(int result)
{
    // The exchange stands first so that the note is cleared whatever the result and options are.
    // Otherwise a store whose program ended with an error would close the screen after a later
    // program that only measured.
    if (std::exchange(m_bStored, false) && result == 0 &&
        (GetSurveyModel()->GetOptions() & ABL::SurveyModelC::SO_CloseAfterStore) != 0) {
        Close(EC_KEY_CONT);
    }
}

}  // namespace TBL
