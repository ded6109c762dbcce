/*
 * Holds what the office program has told and turns the instrument's directions into the ones it
 * works with. The set-up that came into force last is kept as a circle reading and a time, read
 * back from the archive at construction; bearings are computed from it and from the orientation in
 * the current optical survey model. State bits gather in one word and leave through the optical
 * driver as a full status, not as single changes.
 */
#include "QRT_Model.h"

#include "CPI_Record.h"
#include "CTT_Compare.h"
#include "GBL_SurveyModel.h"
#include "IO_File.h"
#include "IO_Path.h"
#include "MAT_Angle.h"
#include "QRT_Communicator.h"
#include "QRT_DriverOpt.h"
#include "QRT_Texts.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

namespace QRT {
namespace {

constexpr int SETUP_ARCHIVE = 3;
constexpr unsigned VERSION = 2;

/// What earlier versions stored.
struct OrientationT {
    double m_dBearing = 0.0;
    double m_dTime = 0.0;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_dBearing) && visit(m_dTime);
    }
};

}  // namespace

bool SetupInfoC::StoreCfgSetData() const
{
    return CPI::StoreRecord(APP_ID, SETUP_ARCHIVE, VERSION, *this);
}

bool SetupInfoC::ReadCfgSetData()
{
    // The older layout is tried only when no record of the present version can be read.
    if (CPI::LoadRecord(APP_ID, SETUP_ARCHIVE, VERSION, *this)) {
        return true;
    }
    OrientationT former;
    const TPI::InstrumentSetupC& inForce = TPI::Sensor()->GetSetup();
    // A bearing of the older record can be turned into a circle reading only with the orientation
    // under which it was valid, so the times of both set-ups must agree exactly.
    if (!CPI::LoadRecord(APP_ID, SETUP_ARCHIVE, 1, former) || former.m_dTime != inForce.GetTime()) {
        return false;
    }
    // GetOrientation adds the orientation again: bearing 1.5 at orientation 0.4 is kept as circle
    // 1.1, and 1.1 + 0.4 gives 1.5.
    m_dCircle = former.m_dBearing - inForce.GetOrientation();
    m_dTime = former.m_dTime;
    return StoreCfgSetData();
}

bool SetupInfoC::IsPending() const
{
    using ABL::AppSystemInfoC;
    // The pending mark is not among the stored fields, so a set-up read back at start does not
    // count as pending.
    return m_bPending && m_strJobName == AppSystemInfoC::Instance()->GetJobName(AppSystemInfoC::JM_MeasJob);
}

bool SetupInfoC::IsEqual(const SetupInfoC& other) const
{
    constexpr int digits = 10;  // of the bearing
    // NaN differs even from itself, so without the second test two undefined heights would make
    // equal set-ups differ.
    const auto isEqual = [](double a, double b) { return CTT::Equal(a, b) || (GMP::IsNAN(a) && GMP::IsNAN(b)); };
    return m_strJobName == other.m_strJobName && m_strId == other.m_strId && m_strStationId == other.m_strStationId &&
           m_strMethod == other.m_strMethod && isEqual(m_dInstrumentHeight, other.m_dInstrumentHeight) &&
           isEqual(m_dEasting, other.m_dEasting) && isEqual(m_dNorthing, other.m_dNorthing) &&
           isEqual(m_dHeight, other.m_dHeight) &&
           CTT::Equal(MAT::AngleDifference(m_dBearing, other.m_dBearing), 0.0, digits);
}

bool ProjectInfoC::UpdateProjectFileTime()
{
    if (!IO::File::Exists(m_strPath)) {
        return false;
    }
    m_dFileTime = IO::File::GetLastWriteTime(IO::Path::ToFilesystemPath(m_strPath));
    return true;
}

void StoreRequestC::SetPointId(ABL::PointIdModelC& model) const
{
    model.SetPointId(StringC(), false);  // or the same text would still count as the model's own proposal
    model.SetPointId(m_strPointId);
}

QuarrantModelC::QuarrantModelC()
{
    DropDistance();
    m_gnssSurveyModel.SetModel(new GBL::SurveyModelC);
    m_setup.ReadCfgSetData();
    // A line that arrives can lead to the survey models and the set-up, so these have to be there
    // before.
    m_pCommunicator = std::make_unique<CommunicatorC>(*this);
}

// Defined here because the unique_ptr can destroy the communicator only where its type is
// complete.
QuarrantModelC::~QuarrantModelC() = default;

TBL::SurveyModelC* QuarrantModelC::GetOptSurveyModel() const
{
    return static_cast<TBL::SurveyModelC*>(m_optSurveyModel.GetModel());
}

GBL::SurveyModelC* QuarrantModelC::GetGnssSurveyModel() const
{
    return static_cast<GBL::SurveyModelC*>(m_gnssSurveyModel.GetModel());
}

void QuarrantModelC::CopyPointToLast()
{
    m_lastPoint = std::exchange(m_point, {});
}

void QuarrantModelC::DropDistance()
{
    TPI::Sensor()->ResetDist();
    m_optSurveyModel.SetModel(new TBL::SurveyModelC);
}

bool QuarrantModelC::IsSetupInForce() const
{
    return GetOptSurveyModel()->GetSetup().GetTime() == m_setup.m_dTime;
}

double QuarrantModelC::GetOrientation() const
{
    if (GMP::IsNAN(m_setup.m_dCircle)) {
        return 0.0;
    }
    double bearing = m_setup.m_dCircle + GetOptSurveyModel()->GetSetup().GetOrientation();
    MAT::AdjustAngle(bearing);
    return bearing;
}

double QuarrantModelC::KeepDirection(double hz)
{
    // With circle 1.1, orientation 0.4 and hz 2.0 the office program gets 2.0 - 1.5 = 0.5, while
    // 2.0 - 0.4 = 1.6 is kept as the circle reading.
    double sent = hz - GetOrientation();
    MAT::AdjustAngle(sent);
    m_direction = {sent, hz - GetOptSurveyModel()->GetSetup().GetOrientation()};
    return sent;
}

void QuarrantModelC::SetStateBits(unsigned mask, bool send)
{
    m_uState |= mask;
    if (send) {
        m_pCommunicator->GetDriverOpt().SendCurrentStatusOpt();
    }
}

void QuarrantModelC::ClearStateBits(unsigned mask, bool send)
{
    m_uState &= ~mask;
    if (send) {
        m_pCommunicator->GetDriverOpt().SendCurrentStatusOpt();
    }
}

void QuarrantModelC::RefreshLaserPointerState(bool send)
{
    if (TPI::Sensor()->IsLaserPointerOn()) {
        SetStateBits(SB_LaserPointer, send);
    } else {
        ClearStateBits(SB_LaserPointer, send);
    }
}

StringC QuarrantModelC::GetStateText() const
{
    constexpr std::pair<StateBitT, const wchar_t*> names[] = {{SB_ReflectorSearch, L"REFLECTORSEARCH;"},
                                                              {SB_ReflectorAcquired, L"REFLECTORACQUIRED;"},
                                                              {SB_LaserPointer, L"LASERPOINTER;"},
                                                              {SB_GuideLight, L"GUIDELIGHT;"},
                                                              {SB_Tracking, L"TRACKING;"}};
    StringC text = L"STATE=";
    // Bits 4 and 16 give "STATE=LASERPOINTER;TRACKING;", no bits at all give "STATE=" alone.
    for (const auto& [bit, name] : names) {
        text += IsStateBitSet(bit) ? name : L"";
    }
    return text;
}

}  // namespace QRT
