#include "STO_Orientation.h"

#include "ABL_JobHelperRef.h"
#include "ABL_PointPlace.h"
#include "GMP_Curve.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"
#include "STO_ConfigModel.h"
#include "STO_Grid.h"
#include "STO_Texts.h"

namespace STO {
namespace {

/// The record that the orientation names, in the stakeout job or in the measurement job.
template <class RecordT>
auto FindNamed(const ConfigModelC& config, ODM::DbDatabaseC* stakeoutJob)
{
    const int orientation = config.GetOrientation();
    const bool isMeasured = orientation == ConfigModelC::OT_MeasPoint || orientation == ConfigModelC::OT_MeasLine;
    ODM::DbDatabaseC* const job = isMeasured ? ABL::JobHelperRefC().GetDatabase() : stakeoutJob;
    using FoundT = decltype(RecordT::Find(job, StringC()));
    return job != nullptr ? RecordT::Find(job, config.GetOrientationReference(orientation)) : FoundT();
}

}  // namespace

void OrientationC::Prepare(const ConfigModelC& config, ODM::DbDatabaseC* stakeoutJob)
{
    m_iKind = config.GetOrientation();
    m_reference = {};
    if (m_iKind == ConfigModelC::OT_Point || m_iKind == ConfigModelC::OT_MeasPoint) {
        const auto point = ABL::FindPlace(FindNamed<ODM::DbAbstractPointC>(config, stakeoutJob));
        m_strReference = config.GetOrientationReference(m_iKind);
        m_reference = point.IsNull() ? SDI::PositionC() : ToGrid(point->GetPosition());
    }
}

void OrientationC::ForgetWalk()
{
    m_walkStart = {};
    m_dWalk = GMP::UNDEFINED;
}

void OrientationC::FollowWalk(const SDI::PositionC& position, const SDI::PositionC& target)
{
    // Long enough that the noise of positions does not turn him.
    constexpr double step = 0.3;
    // Beside the peg one goes back and sideways without turning round.
    constexpr double nearby = 1.0;

    if (position.GetCoordinates().IsEmpty()) {
        return;
    }
    const bool isFirst = m_walkStart.GetCoordinates().IsEmpty();
    if (!isFirst && GetPlanDistance(m_walkStart, position) <= step) {
        return;
    }
    if (!isFirst && (GMP::IsNAN(m_dWalk) || !(GetPlanDistance(m_walkStart, target) < nearby))) {
        m_dWalk = STO::GetBearing(m_walkStart, position);
    }
    m_walkStart = position;
}

void OrientationC::Update(const SDI::PositionC& position, const SDI::PositionC& lastStaked, double sensorAhead)
{
    m_dBearing = GMP::UNDEFINED;
    if (m_iKind == ConfigModelC::OT_North) {
        m_dBearing = 0.0;
        m_strText = STO::GetText(L_STK_AHEAD_NORTH);
    } else if (m_iKind == ConfigModelC::OT_Point || m_iKind == ConfigModelC::OT_MeasPoint) {
        m_dBearing = STO::GetBearing(position, m_reference);
        m_strText.Format(STO::GetText(L_STK_AHEAD_REFERENCE), m_strReference);
    } else if (m_iKind == ConfigModelC::OT_LastStaked) {
        m_dBearing = STO::GetBearing(position, lastStaked);
        m_strText = STO::GetText(L_STK_AHEAD_LAST);
    } else if (m_iKind != ConfigModelC::OT_Walking) {
        m_dBearing = sensorAhead;
        m_strText = STO::GetText(L_STK_AHEAD_INSTRUMENT);
    }
    if (GMP::IsNAN(m_dBearing)) {
        m_dBearing = m_dWalk;
        m_strText = STO::GetText(GMP::IsNAN(m_dWalk) ? L_STK_AHEAD_NORTH : L_STK_AHEAD_WALKING);
    }
}

GMP::LineC FindOrientationLine(const ConfigModelC& config, ODM::DbDatabaseC* stakeoutJob, const SDI::PositionC& place)
{
    constexpr auto along = GMP::CurveC::eProjAlongCurve;
    constexpr auto beyondEnds = GMP::CurveC::eExtendEmbedded;
    constexpr double step = 1.0;

    if (config.GetOrientation() != ConfigModelC::OT_Line && config.GetOrientation() != ConfigModelC::OT_MeasLine) {
        return {};
    }
    const auto feature = FindNamed<ODM::DbFeatureC>(config, stakeoutJob);
    const auto geometry = feature.IsNull() ? GMP::RefCountPtrC<GMP::GeometryBaseC>() : feature->GetGeometry();
    const auto* const curve = dynamic_cast<const GMP::CurveC*>(geometry.Get());
    GMP::Point3DC foot, ahead;
    double distance = 0.0, offset = 0.0;
    GMP::LineC line;
    if (curve != nullptr &&
        curve->ProjectPoint({place.GetEasting(), place.GetNorthing(), GMP::UNDEFINED}, along, foot, beyondEnds,
                            distance, offset) == S_OK &&
        curve->ComputePointAlongCurve(distance + step, 0.0, ahead, along, beyondEnds) == S_OK) {
        line.Create(foot, ahead);
    }
    return line;
}

}  // namespace STO
