#pragma once

#include "RDT_SectionMethod.h"
#include "WP_SetoutType.h"

namespace RDT {

/// Stakes a line by chainage, and points beside it by their offset; or one point of a job, wherever it lies. Or checks
/// how far measured points lie from all that.
class LineMethodC : public SectionMethodC {
public:
    explicit LineMethodC(int setoutType = WP::SO_StakeStringline);

    void Init() override;
    void Deactivate() override;
    int CalculateDefinedPoint(bool dropCaches) override;
    int SetDefChainageToDefCoords() override;
    void CalculateSpecificResults() override;

protected:
    WP::LineRoleT GetLineRole(const WP::ObjectWizardModelC&) const override { return WP::LINE_Mid; }

private:
    /// A point of a job: it takes the place of the line until another chainage is staked.
    struct SinglePointT {
        RCL::ChainageC m_chainage;
        RCL::DoubleC m_offset;
        unsigned m_uLine;         ///< that was staked before
        RCL::ChainageC m_before;  ///< and where: the task keeps it
    };

    void LeaveSinglePoint();
    void EndSinglePoint();
    PlaceT Replace(const PlaceT& line) const;
    RCL::DoubleC GetOffsetToStake(const PlaceT& line) const;

    std::optional<SinglePointT> m_singlePoint;
};

}  // namespace RDT
