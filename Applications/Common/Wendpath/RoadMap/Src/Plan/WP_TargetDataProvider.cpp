/*
 * Answers the map's question where the target is, from the values of the active setout model. Plan
 * views get grid coordinates, and the cross section gets offset and height in the frame in which
 * the section is drawn. The corrected position builds on the plain one: it goes through the
 * instrument station first and is then moved by the vector of the setout method. Both give false
 * if no position can be told.
 */
#include "WP_TargetDataProvider.h"

#include "API_Assert.h"
#include "GMP_Vector.h"
#include "MAT_Inverse.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadMapHandler.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"

namespace WP {

namespace {

bool IsPlan(GSV::GeospatialViewTypeT view)
{
    return view == GSV::VT_Plan || view == GSV::VT_Orbital || view == GSV::VT_Navigation || view == GSV::VT_Stake;
}

}  // namespace

bool TargetDataProviderC::GetTargetData(SDI::PositionC& target)
{
    const SetoutModelC* const model = ConfigContainerC::Instance()->GetActiveSetoutModel();
    if (m_pMapHandler == nullptr || model == nullptr) {
        return false;  // the map asks on while its screen closes
    }
    target.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    const RCL::DoubleC height = model->GetDouble(MVI_ActHgt) + RCL::DoubleC(model->GetVerticalOffset());
    if (IsPlan(GetViewType())) {
        target.SetCoordinates(
            {model->GetDouble(MVI_ActNor).GetDbl(), model->GetDouble(MVI_ActEst).GetDbl(), height.GetDbl()});
        return !target.GetCoordinates().IsEmpty();
    }
    const RCL::DoubleC offset = model->GetDouble(MVI_ActHosPntCtl);
    if (GetViewType() != GSV::VT_CrossSection || !height.IsValid() || !offset.IsValid()) {
        return false;
    }
    // The section is drawn with the centreline node at height 0, and mirrored if reversed. With
    // that node at 100 the height offset is -100, so a target at 105 appears at 5.
    target.SetCoordinates({0.0, (m_pMapHandler->IsDrawReversedXSec() ? -offset : offset).GetDbl(),
                           (height + m_pMapHandler->GetCrossSectionHeightOffset()).GetDbl()});
    return true;
}

bool TargetDataProviderC::GetCorrectedTargetData(SDI::PositionC& target)
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    SDI::PositionC measured;
    // The order matters: the station is tested for null before it is used, and the measured
    // position is filled before it is converted.
    if (!VERIFY(method != nullptr) || !VERIFY(model != nullptr) || GetStation() == nullptr ||
        !GetTargetData(measured) ||
        MAT::OffsetTarget(measured, 0.0, 0.0, model->GetTargetHeight(), *GetStation(), target) != 0) {
        return false;
    }
    GMP::VectorC way;
    RCL::DoubleC offset;
    RCL::DoubleC height;
    if (!method->CalcVectoToApplyMeasCoord(model->GetPt3D(MVI_ActPnt), way, &offset, &height)) {
        // Without a correction the position as the instrument has it stands.
        return true;
    }
    if (IsPlan(GetViewType())) {
        // The vector has east as x and north as y, while the coordinates start with northing.
        target.SetCoordinates(
            {target.GetNorthing() - way.GetY(), target.GetEasting() - way.GetX(), target.GetHeight() - way.GetZ()});
        return true;
    }
    if (!VERIFY(offset.IsValid() && height.IsValid())) {
        return false;
    }
    target.SetCoordinates(
        {target.GetNorthing(), target.GetEasting() - offset.GetDbl(), target.GetHeight() - height.GetDbl()});
    return true;
}

}  // namespace WP
