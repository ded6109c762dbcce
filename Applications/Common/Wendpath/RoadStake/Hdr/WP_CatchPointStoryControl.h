#pragma once

#include "ODM_DbTechnicalPoint.h"
#include "RCL_Stringline.h"

namespace WP {

/// Where a slope meets the ground, and up to two pegs beside it: what is known of them while they are staked. Writes it
/// into the values of the setout.
class CatchPointStoryControlC {
public:
    enum StateT { CPS_CatchPoint = 0, CPS_FirstOffsetPoint = 1, CPS_SecondOffsetPoint = 2 };
    /// The story has closed so that an offset point can be staked.
    static constexpr int CMD_ID_STAKE_CATCH_POINT_OFFSET = 5018;

    /// The point stored last, as what the state says.
    bool RecordData(const ODM::DbTechnicalPointRefC& point);
    /// Makes the catch point the defined point.
    bool PrepareOffsetStakeout();
    /// Back to the catch point, with the chainage that was defined before.
    void Reset();

    StateT GetState() const { return m_eState; }
    void SetState(StateT state) { m_eState = state; }
    bool IsOffsetPointState() const { return m_eState != CPS_CatchPoint; }
    /// Null, and reported, before a catch point was recorded.
    const GMP::RefCountPtrC<RCL::StringlineC>& GetHingeLine() const;

private:
    bool RecordHingeLine();
    bool RecordCatchPoint(const ODM::DbTechnicalPointRefC& point);
    bool StoreCatchPointPosition(const ODM::DbTechnicalPointRefC& point);
    void RecordOffsetPoint1();
    void RecordOffsetPoint2();

    StateT m_eState = CPS_CatchPoint;
    GMP::RefCountPtrC<RCL::StringlineC> m_hingeLine;
};

}  // namespace WP
