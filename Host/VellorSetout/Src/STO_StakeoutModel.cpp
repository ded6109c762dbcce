/*
 * Holds the target of a stakeout and compares it with where the surveyor stands. Both go through
 * ToGrid first, so that plan distances are taken between like coordinates. The standpoint is asked
 * of the position source at each call.
 */
#include "STO_StakeoutModel.h"

#include "ABL_GridConverter.h"
#include "ABL_PointPlace.h"
#include "ABL_SurveyModelPosition.h"
#include "STO_ConfigModel.h"
#include "STO_Grid.h"

#include <cmath>

namespace STO {

StakeoutModelC::StakeoutModelC(ConfigModelC* config)
{
    m_config.SetModel(config != nullptr ? config : new ConfigModelC);
}

StakeoutModelC::~StakeoutModelC() = default;

ConfigModelC* StakeoutModelC::GetConfigModel() const
{
    return static_cast<ConfigModelC*>(m_config.GetModel());
}

// The height value goes onto a copy, so that repeated calls do not add it up: 101 with a value of
// 0.5 gives 101.5 each time.
SDI::PositionC StakeoutModelC::GetTargetPosition() const
{
    SDI::PositionC position = m_targetPosition;
    if (GetConfigModel()->GetHeightValueUse() == 0 && position.GetNumOfDimensions() > 2) {
        position.SetHeight(position.GetHeight() + GetConfigModel()->GetHeightValue());
    }
    return position;
}

void StakeoutModelC::SetTarget(const ODM::DbTechnicalPointRefC& target)
{
    m_target = target;
    m_strTargetId = target.IsNull() ? StringC() : target->GetName();
    m_targetPosition = target.IsNull() ? SDI::PositionC() : ToGrid(ABL::GetPlace(target));
}

void StakeoutModelC::SetTarget(const SDI::PositionC& position, const StringC& id)
{
    // A bare position belongs to no point, so the earlier one must not stay behind it.
    m_target = {};
    m_strTargetId = id;
    m_targetPosition = ToGrid(position);
}

SDI::PositionC StakeoutModelC::GetStandpoint() const
{
    return m_pSource != nullptr ? ToGrid(m_pSource->GetCurrentPosition()) : SDI::PositionC();
}

int StakeoutModelC::FindGridFault() const
{
    return m_pSource != nullptr ? ABL::GridConverterC::FindFault(m_pSource->GetCurrentPosition()) : 0;
}

bool StakeoutModelC::GetStakeDeviation(double& metres) const
{
    // NaN when there is no distance to tell; metres then stays as the caller had it.
    const double distance = GetPlanDistance(GetStandpoint(), m_targetPosition);
    if (std::isnan(distance)) {
        return false;
    }
    metres = distance;
    return true;
}

bool StakeoutModelC::IsJustStaked(const SDI::PositionC& position) const
{
    constexpr double samePlace = 0.001;
    // A NaN distance compares as false, thus as not staked.
    return GetPlanDistance(ToGrid(position), m_justStaked) <= samePlace;
}

}  // namespace STO
