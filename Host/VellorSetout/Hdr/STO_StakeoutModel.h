#pragma once

#include "ABL_DataExchange.h"
#include "API_Export.h"
#include "GMP_Line.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_Position.h"

namespace ABL {
class SurveyModelPositionI;
}

namespace STO {

class ConfigModelC;

/// What is being staked. The models of the two sensors join it with their survey model.
class VELLOR_EXPORT StakeoutModelC : public ABL::DataExchangeC {
public:
    explicit StakeoutModelC(ConfigModelC* config);  ///< held; null makes one
    ~StakeoutModelC() override;

    ConfigModelC* GetConfigModel() const;

    // The point to stake, and its position in the job's grid; null and empty without one.
    ODM::DbTechnicalPointRefC GetTarget() const { return m_target; }
    StringC GetTargetId() const { return m_strTargetId; }
    SDI::PositionC GetTargetPosition() const;
    void SetTarget(const ODM::DbTechnicalPointRefC& target);
    /// A place that no job has.
    void SetTarget(const SDI::PositionC& position, const StringC& id);

    /// Where the surveyor stands, in the job's grid.
    SDI::PositionC GetStandpoint() const;
    /// The host message that says why the sensor's position isn't in the grid; 0 when it is, or when there is none.
    int FindGridFault() const;
    /// Plan distance from there to the target; false when either is missing.
    bool GetStakeDeviation(double& metres) const;

    /// In plan; what counts as ahead. Empty at first.
    const GMP::LineC& GetOriLine() const { return m_oriLine; }
    void SetOriLine(const GMP::LineC& line) { m_oriLine = line; }

    /// The point staked last lies there, within a millimetre in plan: the step to the next point passes over it.
    bool IsJustStaked(const SDI::PositionC& position) const;
    /// @param peg where it stands, in the job's grid
    void SetJustStaked(const SDI::PositionC& peg)
    {
        m_justStaked = m_targetPosition;
        m_lastPeg = peg;
    }
    const SDI::PositionC& GetLastPeg() const { return m_lastPeg; }

    /// Null without a sensor.
    ABL::SurveyModelPositionI* GetPositionSource() const { return m_pSource; }

protected:
    /// The survey model that a derived class also is.
    void SetPositionSource(ABL::SurveyModelPositionI* source) { m_pSource = source; }

private:
    GUI::ModelHandlerC m_config;
    ABL::SurveyModelPositionI* m_pSource = nullptr;
    ODM::DbTechnicalPointRefC m_target;
    StringC m_strTargetId;
    SDI::PositionC m_targetPosition;
    SDI::PositionC m_justStaked;
    SDI::PositionC m_lastPeg;
    GMP::LineC m_oriLine;
};

}  // namespace STO
