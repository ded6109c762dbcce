#include "TBL_PointSurveyController.h"

#include "ABL_ControllerFactory.h"
#include "ABL_CreateCtrl.h"
#include "ABL_JobHelperRef.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_BaseCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"

namespace TBL {
namespace {

enum PageT { PG_Measure = 1, PG_Map = 2 };

constexpr int APPLICATION = 117;
constexpr int SOURCE = 100;

ABL::ControllerFactoryC<PointSurveyControllerC, APPLICATION, 0> factory;

}  // namespace

PointSurveyControllerC::PointSurveyControllerC()
{
    SetTitle(StringC(0, 4582));
    SetModel(new SurveyModelC);
}

bool PointSurveyControllerC::SetModel(GUI::ModelC* model)
{
    auto* const survey = dynamic_cast<SurveyModelC*>(model);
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
    for (const int kind : {150, 147, 388, 321, 311, 329, 310, 309, 305, 312, 308}) {
        if (GUI::BaseCtrlC* line = ABL::CreateCtrl(kind, GetModel())) {
            page->AddCtrl(line);
        }
    }
    auto* const map = new GSV::GeospatialViewDialogC;
    map->SetId(PG_Map);
    GSV::GeospatialViewCtrlSetupHelperC::SetupTemplate4(map->GetGsvCtrl(), ABL::JobHelperRefC());
    tabs->AddPage(page, StringC(0, 4582));
    tabs->AddPage(map, StringC(0, 4030));
    AddDialog(1, tabs, true);
}

void PointSurveyControllerC::OnControllerActivated()
{
    if (GetDialog(1) == nullptr) {
        Build();
        GetMeasResults()->SetSource(SOURCE);
    }
    Activate();
}

void PointSurveyControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    ControllerC::OnControllerClosed(exitCode);
}

void PointSurveyControllerC::UpdateDisplay(int state)
{
    const bool isReady = state == MS_Ready;
    SetKey(0, StringC(0, isReady ? 5202 : 5206));
    SetKey(1, StringC(0, 5203), isReady);
    SetKey(2, StringC(0, 5127), isReady);
    RefreshKeys();
}

void PointSurveyControllerC::OnF1Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else if (IsMeasuring() && GetMeasState() == MS_Measuring) {
        StopMeasurement();
    } else {
        ExecuteAll();
    }
}

void PointSurveyControllerC::OnF2Pressed()
{
    if (GetMeasState() == MS_Averaging) {
        EndAveraging();
    } else {
        StartDist();
    }
}

void PointSurveyControllerC::OnF3Pressed()
{
    if (Store() && (GetSurveyModel()->GetOptions() & ABL::SurveyModelC::SO_CloseAfterStore) != 0) {
        Close(EC_KEY_CONT);
    }
}

bool PointSurveyControllerC::Store()
{
    if (GetMeasResults()->GetApplication().IsNull()) {
        GetMeasResults()->SetApplication(GetApplicationRecord(L"Survey", 2, APPLICATION, 1));
    }
    if (!MeasurementC::Store()) {
        return false;
    }
    GetMeasResults()->ShowPointStoreMessage();
    return true;
}

void PointSurveyControllerC::OnTargetPointMeasFinished(int result)
{
    if (result == 0 && (GetSurveyModel()->GetOptions() & ABL::SurveyModelC::SO_CloseAfterStore) != 0) {
        Close(EC_KEY_CONT);
    }
}

}  // namespace TBL
