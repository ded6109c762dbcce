/*
 * Feeds positions of the instrument into the active setout model and has the figures recalculated.
 * Each usable position becomes the actual point, and the one before it is kept as the previous
 * point. Without a usable position the figures are reset, unless the settings let them wait for
 * the next distance.
 */
#include "RDT_RoadModel.h"

#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Assert.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"
#include "WP_ConfigContainer.h"
#include "WP_OptInformation.h"
#include "WP_RoadConfigModel.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_TimeOfDay.h"

namespace RDT {

RoadModelC::RoadModelC()
{
    m_pMeasurementObserver = std::make_unique<OBS::ObserverC>(methodToParam(&RoadModelC::OnMeasurementReceived), this);
    m_bContinuous = true;
}

bool RoadModelC::GetStationPoint(GMP::Point3DC& point) const
{
    // A receiver has no station, so its point stays empty and the result is false.
    point = WP::IsGpsSensorActive() ? GMP::Point3DC() : WP::OptInformationC::Instance()->GetInstrumentPosition();
    return !point.IsEmpty();
}

double RoadModelC::GetTargetHeight() const
{
    return WP::IsGpsSensorActive() ? 0.0 : WP::OptInformationC::Instance()->GetReflectorHeight();
}

void RoadModelC::Recalculate(int change)
{
    // Marks the calculation as running while observers are notified.
    m_bCalculating = true;
    GetSubject()->Notify(change, 0);
    m_bCalculating = false;
}

void RoadModelC::LosePosition()
{
    using namespace WP;
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    bool waitsForDistance = false;
    VERIFY(
        configs.GetActiveRoadConfigModel()->GetItemVal(RoadConfigModelC::MI_bUpdateOnlyIsDistance, waitsForDistance));
    const bool isShown = !configs.GetActiveSetoutModel()->GetPt3D(MVI_ActPnt).IsEmpty();
    // Resets only what is shown, and not from within a calculation. With a total station that
    // updates only on distances, the last figures stay.
    if (isShown && !IsRoadCalculationInProgress() && (IsGpsSensorActive() || !waitsForDistance)) {
        Recalculate(SetoutMethodI::RM_ResetAll);
    }
}

void RoadModelC::OnMeasurementReceived(int, int)
{
    using namespace WP;
    auto* const positions = dynamic_cast<ABL::SurveyModelPositionI*>(GetSurveyModel());
    SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    if (positions == nullptr || model == nullptr) {
        return;
    }
    const SDI::PositionC position = TBL::ToGrid(positions->GetCurrentPosition());
    // What can't be converted is still a latitude and a longitude.
    if (position.GetCoordinates().IsEmpty() || position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Grid) {
        LosePosition();
        return;
    }
    const GMP::Point3DC point(position.GetEasting(), position.GetNorthing(), position.GetHeight());
    // Has to precede the new point: the other way round, previous and actual would be the same
    // place.
    model->SetPt3D(MVI_PrvPnt, model->GetPt3D(MVI_ActPnt));
    model->SetDouble(MVI_PrvPntTime, model->GetDouble(MVI_ActPntTime));
    model->SetPt3D(MVI_ActPnt, point);
    model->SetDouble(MVI_ActPntTime, GetLocalTimeInSeconds());
    Recalculate(SetoutMethodI::RM_Recalculate);
}

}  // namespace RDT
