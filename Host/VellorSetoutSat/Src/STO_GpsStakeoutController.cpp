/*
 * Runs the staking of points with a satellite receiver. F1 starts an occupation from the ready
 * state and otherwise goes the way of F3, which holds the mean of a running occupation before it
 * stores. Both end in StorePoint, which is virtual, so a derived controller can step in there. The
 * stakeout side and the measuring side work on one and the same model object, and showing a new
 * target aborts the occupation.
 */
#include "STO_GpsStakeoutController.h"

#include "API_HostTexts.h"
#include "STO_GpsStakeoutDialog.h"
#include "STO_StoGpsStakeoutModel.h"
#include "STO_Texts.h"
#include "TBL_MeasResults.h"

namespace STO::GPS {

GpsStakeoutControllerC::GpsStakeoutControllerC(GUI::ApplicationC* application, StoGpsConfigModelC* config,
                                               StoGpsStakeoutModelC* model, int ownDialog)
    : StakeoutControllerC(application, config, model != nullptr ? model : new StoGpsStakeoutModelC(config), 0)
{
    // The base has just been given a StoGpsStakeoutModelC, so the cast holds; the same object then
    // serves as survey model.
    auto* const own = static_cast<StoGpsStakeoutModelC*>(GetStakeoutModel());
    SetSurveyModel(own);
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_StakedOut);
    if (ownDialog != 0) {
        AddDialog(DLG_Stakeout, new GpsStakeoutDialogC(this, own, 1), true);
    }
}

GpsStakeoutControllerC::~GpsStakeoutControllerC() = default;

void GpsStakeoutControllerC::OnControllerActivated()
{
    if (!IsReturning() && GetMeasResults()->GetApplication().IsNull()) {
        GetMeasResults()->SetApplication(GetApplicationRecord(L"Stakeout", ODM::DbApplicationC::RK_Gnss, RESOURCES, 1));
    }
    Activate();
    StakeoutControllerC::OnControllerActivated();
}

void GpsStakeoutControllerC::OnControllerClosed(int exitCode)
{
    MeasurementC::OnControllerClosed(exitCode);
    StakeoutControllerC::OnControllerClosed(exitCode);
}

void GpsStakeoutControllerC::UpdateDisplay(int state)
{
    SetKey(F1, state == MS_Occupying ? GetText(K_STK_STORE_MEAN) : StringC(0, HT_MeasureOptic));
    SetKey(F3, StringC(0, HT_Store));
    RefreshKeys();
}

bool GpsStakeoutControllerC::StartMeasuring()
{
    // The class name is needed: an unqualified call would reach the override below, which calls
    // back here without end.
    return MeasurementC::StartOccupation();
}

bool GpsStakeoutControllerC::StartOccupation()
{
    return StartMeasuring();
}

bool GpsStakeoutControllerC::StorePoint()
{
    const bool isStored = StoreStaked(*this);
    if (!isStored) {
        Reset();  // or the guide would stand still at the place that was measured
    }
    return isStored;
}

/// What was measured belongs to the point before.
void GpsStakeoutControllerC::OnTargetShown()
{
    AbortOccupation();
}

bool GpsStakeoutControllerC::Store()
{
    return StorePoint();
}

void GpsStakeoutControllerC::OnF1Pressed()
{
    if (GetMeasState() == MS_Ready) {
        StartMeasuring();
    } else {
        OnF3Pressed();
    }
}

void GpsStakeoutControllerC::OnF3Pressed()
{
    if (GetMeasState() == MS_Occupying) {
        HoldPosition();  // what was measured so far is the better position
    }
    StorePoint();
}

}  // namespace STO::GPS
