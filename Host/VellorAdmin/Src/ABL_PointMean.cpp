#include "ABL_PointMean.h"

#include "ABL_GridConverter.h"
#include "GMAT_DateTime.h"
#include "GMP_Undefined.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "SDI_Position.h"

namespace ABL {

ODM::DbTechnicalPointRefC FindPointMean(const ODM::DbAbstractPointRefC& id)
{
    const ODM::DbTechPointClassFilterC averaged(SDI::PositionC::CCF_Averaged);
    const auto found = id->GetTechnicalPoints().Query(&averaged);
    return found.IsAtEnd() ? ODM::DbTechnicalPointRefC() : found.Get();
}

void SetToMean(SDI::PositionC& position, const std::vector<SDI::PositionC>& measured)
{
    const auto count = static_cast<double>(measured.size());
    double north = 0.0, east = 0.0, height = 0.0;
    int heights = 0;
    for (const SDI::PositionC& each : measured) {
        north += each.GetNorthing() / count;
        east += each.GetEasting() / count;
        if (!GMP::IsNAN(each.GetHeight())) {
            height += each.GetHeight();
            ++heights;
        }
    }
    position.SetCoordinates({north, east, heights > 0 ? height / heights : GMP::UNDEFINED});
    position.SetCoordinateClass(SDI::PositionC::CC_Averaged);
}

void RenewPointMean(const ODM::DbTechnicalPointRefC& mean)
{
    SDI::PositionC position = mean->GetPosition();
    std::vector<SDI::PositionC> positions;
    int measurements = 0;
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    for (auto point = mean->GetAbstractPoint()->GetTechnicalPoints().Query(&notDeleted); !point.IsAtEnd();
         point.Next()) {
        if (point.Get()->GetCoordinateClass() != SDI::PositionC::CC_Measured) {
            continue;
        }
        ++measurements;
        SDI::PositionC measured = point.Get()->GetPosition();
        GridConverterC().ToLocalGrid(measured);
        if (measured.GetNumOfDimensions() >= 2 && measured.GetCRS() == position.GetCRS()) {
            positions.push_back(measured);
        }
    }
    if (measurements < 2) {
        mean->Delete();
    } else if (!positions.empty()) {
        SetToMean(position, positions);
        mean->SetPosition(position);
        mean->SetTimeStamp(GMAT::Now());
    }
}

}  // namespace ABL
