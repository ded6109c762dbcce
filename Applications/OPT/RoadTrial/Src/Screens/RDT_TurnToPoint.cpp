/*
 * Turns the telescope to the point to stake and, without a reflector, can measure and turn again
 * until the measured ground is close enough to it. Start fixes the point and the number of
 * measurements, Aim works out the direction and starts a program, and OnProgramEnded leads to
 * Finish, which aims again or ends the search. m_bTurning tells whether a program of this class is
 * running, so that the end of any other is ignored.
 */
#include "RDT_TurnToPoint.h"

#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "MAT_Inverse.h"
#include "RDT_Texts.h"
#include "TBL_MeasProgram.h"
#include "TBL_Measurement.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"
#include "WP_ConfigContainer.h"
#include "WP_ModelManager.h"
#include "WP_Positioning.h"
#include "WP_RoadConfigModel.h"
#include "WP_RoadModel.h"
#include "WP_SetoutModel.h"

#include <cmath>

namespace RDT {

namespace {

const WP::SetoutModelC& GetSetout()
{
    return *WP::ConfigContainerC::Instance()->GetActiveSetoutModel();
}

// X is the easting and Y the northing; Aim relies on that.
GMP::Point3DC GetPointToStake()
{
    const WP::SetoutModelC& setout = GetSetout();
    return {setout.GetDouble(WP::MVI_DefEst).GetDbl(), setout.GetDouble(WP::MVI_DefNor).GetDbl(),
            setout.GetDouble(WP::MVI_DefHgt).GetDbl()};
}

// Two undefined heights count as equal, one alone doesn't. Points 0.0004 apart are the same place,
// points 0.002 apart aren't.
bool IsSamePlace(const GMP::Point3DC& a, const GMP::Point3DC& b)
{
    constexpr double same = 0.001;
    const bool isSameHeight = GMP::IsNAN(a.GetZ()) ? GMP::IsNAN(b.GetZ()) : std::abs(a.GetZ() - b.GetZ()) < same;
    return isSameHeight && std::hypot(a.GetX() - b.GetX(), a.GetY() - b.GetY()) < same;
}

bool IsMeasuredFor(const WP::PositioningInfoT& info)
{
    return info.m_iType == WP::AUTOPOS_2DMeas || info.m_iType == WP::AUTOPOS_Advanced;
}

}  // namespace

TurnToPointC::~TurnToPointC()
{
    // The pointer must not stay on after the screen has gone.
    SwitchLaser(false);
}

bool TurnToPointC::IsPossible()
{
    constexpr int positioning = 1;
    return TPI::Sensor()->HasFeature(positioning) && !WP::ConfigContainerC::Instance()->IsCheckSetoutActive();
}

void TurnToPointC::Start()
{
    m_point = GetPointToStake();
    if (m_point.IsEmpty()) {
        GUI::ShowInfoText(StringC(APP_ID, M_RDT_NO_POINT));
        return;
    }
    const bool isReflectorless = m_station.GetSurveyModel()->GetMeasConfig().GetEDMKind() == SDI::OPTMeasDataC::EK_RL;
    const WP::PositioningInfoT info = WP::GetPositioningInfo();
    constexpr int fewest = 2;  // of the choices for MAXITE_Two and so on
    // The setting counts from 0 for two measurements, so 0 gives 2 and 3 gives 5. With a
    // reflector, or for the other kinds of positioning, 0 remains: turn and don't measure.
    m_iMeasurementsLeft = isReflectorless && IsMeasuredFor(info) ? info.m_iIterationsMax + fewest : 0;
    SwitchLaser(IsMeasuredFor(info) && info.m_iLaser == WP::LASER_Search);
    Aim(info.m_iType == WP::AUTOPOS_2D ? GMP::UNDEFINED : m_point.GetZ());
}

void TurnToPointC::OnSetoutChanged()
{
    const GMP::Point3DC point = GetPointToStake();
    const auto* const roadModel =
        dynamic_cast<const WP::RoadModelC*>(WP::ModelManagerC::Instance()->GetModel(WP::MODEL_Road));
    // During a road calculation the point can shift with each measurement. That must not end the
    // very search that is measuring.
    const bool movesWithGround = roadModel != nullptr && roadModel->IsRoadCalculationInProgress();
    if (!movesWithGround && !IsSamePlace(point, m_point)) {
        Stop();
    }
    // Kept in either case, so the next Aim and the check in Finish use the point as it is now.
    m_point = point;
}

/// @param height undefined: horizontally only
void TurnToPointC::Aim(double height)
{
    TPI::InstrumentSetupC setup;
    if (!setup.Get()) {
        GUI::ShowInfoText(StringC(0, HT_NoStation));
        return;
    }
    SDI::PositionC target;
    target.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    // The position takes the northing first, so Y and X change places.
    target.SetCoordinates({m_point.GetY(), m_point.GetX(), height});
    MAT::InverseC way;
    MAT::Inverse(way, setup.GetStationPosition(), target, setup.GetDeltaAzimuthCorrection(),
                 setup.GetInstrumentHeight(), m_station.GetSurveyModel()->GetMeasConfig().GetReflectorHeight(),
                 SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm()));
    if (GMP::IsNAN(way.hz)) {
        return;
    }
    constexpr double horizontallyOnly = -1.0;
    TBL::MeasProgramC program;
    program.Append(TBL::MeasProgramC::MP_TurnFace1);
    if (m_iMeasurementsLeft > 0) {
        program.Append(TBL::MeasProgramC::MP_Measure);
    }
    // If the program doesn't start, the flag stays false and no end is waited for. An undefined
    // height gives no vertical angle, and -1 takes its place.
    m_bTurning = m_station.RunProgram(program, way.hz, GMP::IsNAN(way.v) ? horizontallyOnly : way.v, true);
}

void TurnToPointC::OnProgramEnded(int result)
{
    // The flag is cleared before Finish, because Finish may aim again and set it anew.
    if (!std::exchange(m_bTurning, false)) {
        return;
    }
    if (result == 0) {
        Finish();
    } else {
        SwitchLaser(false);
    }
}

void TurnToPointC::Finish()
{
    const WP::PositioningInfoT info = WP::GetPositioningInfo();
    bool isThere = true;
    // With 2 to begin with, the first miss leaves 1 and aims again, and the second leaves 0 and
    // ends with the message. With 0 from the start the telescope has only turned, and that counts
    // as being there.
    if (m_iMeasurementsLeft > 0) {
        --m_iMeasurementsLeft;
        const GMP::Point3DC met = GetSetout().GetPt3D(WP::MVI_ActPnt);
        const bool isPlanMet = std::hypot(met.GetX() - m_point.GetX(), met.GetY() - m_point.GetY()) <= info.m_dPositTol;
        // Without a measured point there is no height to aim at, so the search ends.
        if (!isPlanMet && m_iMeasurementsLeft > 0 && !met.IsEmpty()) {
            Aim(met.GetZ());  // the ground at the point is about as high as here
            return;
        }
        // The height counts for AUTOPOS_Advanced alone; for the others the plan distance decides.
        const bool isHeightMet =
            info.m_iType != WP::AUTOPOS_Advanced || std::abs(met.GetZ() - m_point.GetZ()) <= info.m_dHeightTol;
        isThere = isPlanMet && isHeightMet;
        if (!isThere) {
            GUI::ShowInfoText(StringC(APP_ID, M_RDT_NOT_AT_POINT));
        }
    }
    SwitchLaser(isThere && IsMeasuredFor(info) && info.m_iLaser == WP::LASER_OnPoint);
}

void TurnToPointC::Stop()
{
    // The flag is cleared first, so an end that is reported because of the stop isn't taken for an
    // arrival.
    if (std::exchange(m_bTurning, false)) {
        m_station.StopMeasurement();
    }
    SwitchLaser(false);
}

/// Leaves it alone when the user has switched it on.
void TurnToPointC::SwitchLaser(bool on)
{
    if (on != m_bLaser) {
        m_bLaser = on;
        TPI::Sensor()->SwitchLaserPointer(on);
    }
}

}  // namespace RDT
