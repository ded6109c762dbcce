// The point to stake, and the way to the lines in use.

#include "API_Assert.h"
#include "GSV_GeospatialViewCtrl.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadMapHandlerData.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"

namespace WP {

namespace {

/// All these show the same items.
bool IsPlanView(GSV::GeospatialViewTypeT view)
{
    // Relies on the order of the view enumeration: any view placed before VT_Navigation would
    // share the plan items, the peg among them.
    return view <= GSV::VT_Navigation || view == GSV::VT_Stake;
}

// For these types, staked or checked, GetPegOffset takes the stake offset whatever MVI_ApplyTogHos
// says.
bool IsXSlopeOrCrown(int setoutType)
{
    return setoutType == SO_StakeXSlope || setoutType == SO_StakeCrown || setoutType == SO_CheckXSlope ||
           setoutType == SO_CheckCrown;
}

/// Offset at which the peg stands in the cross section.
RCL::DoubleC GetPegOffset(const SetoutModelC& model, int setoutType)
{
    if (IsSlopeType(setoutType)) {
        // The measured offset plus what is left to go: 5.2 and -0.3 put the peg at 4.9.
        return model.GetDouble(MVI_ActHosPntCtl) + model.GetDouble(MVI_DelHosPntStk);
    }
    if (!model.GetBool(MVI_ApplyTogHos) || IsXSlopeOrCrown(setoutType)) {
        return model.GetDouble(MVI_StkOff);
    }
    const RCL::DoubleC away = model.GetDouble(MVI_DefOff);
    // Offsets count positive to the right. With a shift of 0.5 and MVI_DefOff at 4.0 the peg
    // stands at 4.5 on the right side and at -3.5 on the left; the shift keeps its own sign on
    // both.
    return model.GetDouble(MVI_DesOffShf) + (model.GetBool(MVI_RefSideRht) ? away : -away);
}

}  // namespace

void RoadMapHandlerC::UpdateTrackedObjects()
{
    // Model, wizard and map are tested here once for the three steps below, which use them without
    // testing again.
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    if (VERIFY(configs.GetActiveSetoutModel() != nullptr) && VERIFY(configs.GetActiveObjectWizardModel() != nullptr) &&
        VERIFY(GetGsvCtrl() != nullptr)) {
        UpdateGuidanceLines();
        UpdatePeg();
        FollowPoint();
    }
}

/// Where a point is staked, the map shows the way to it by itself.
void RoadMapHandlerC::FollowPoint()
{
    constexpr double radius = 20.0;
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const GMP::Point3DC point = configs.GetActiveSetoutModel()->GetPt3D(MVI_ActPnt);
    // The map moves once the point is 10 or more from the place last shown, or when the view has
    // changed, even if the point has not.
    const bool isInSight =
        GetGsvType() == m_pData->m_eLastView && GMP::PlanDistance(point, m_pData->m_followed) < radius / 2.0;
    if (configs.IsCheckSetoutActive() && IsPlanView(GetGsvType()) && !point.IsEmpty() && !isInSight) {
        GetGsvCtrl()->ShowPlace(point, radius);
        // Remembered only when the map has moved, so small steps add up: after two steps of 6 in
        // one direction the distance is 12 and the map follows.
        m_pData->m_followed = point;
    }
}

void RoadMapHandlerC::UpdateGuidanceLines()
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC& model = *configs.GetActiveSetoutModel();
    const GMP::Point3DC position = model.GetPt3D(MVI_ActPnt);
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    // The layer is tested last, so its absence is reported only when lines are wanted at all.
    if (position.IsEmpty() || !IsShowNormalLines() || configs.GetActiveSetoutType() == SO_CheckDtm ||
        !VERIFY(!layer.IsNull())) {
        return;
    }
    // Without a foot point the list is empty, which UpdateLine takes as the order to remove the
    // line.
    const auto getWay = [&position](const GMP::Point3DC& foot) {
        return foot.IsEmpty() ? GSV::CoordPntVecT() : GSV::CoordPntVecT(position, foot);
    };
    const GMP::Point3DC foot = model.GetPt3D(MVI_ActPrjPntCtl);
    UpdateLine(getWay(foot), m_pData->m_workingNormal);
    ExtendLine(layer->GetCentreline(), foot, m_pData->m_centrelineExtension);
    if (configs.GetActiveObjectWizardModel()->IsCalcProjToSecondLine()) {
        const GMP::Point3DC secondFoot = model.GetPt3D(MVI_ActPrjPnt2ndLine);
        UpdateLine(getWay(secondFoot), m_pData->m_additionalNormal);
        // The way to the second line needs only its foot point, but the extension needs the line
        // itself and so a valid id.
        if (m_pData->m_additionalLine.m_id.IsValid()) {
            ExtendLine(layer->GetStringlineByIdentity(m_pData->m_additionalLine.m_id), secondFoot,
                       m_pData->m_additionalExtension);
        }
    }
}

void RoadMapHandlerC::UpdateLine(const GSV::CoordPntVecT& points, BasicLineInfoT& line)
{
    if (!IsPlanView(GetGsvType())) {
        return;
    }
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager();
    // Two points draw the line, any other number removes it. The exchange sets the id to 0 in the
    // same step, so the next two points make a new item.
    if (points.size() != 2) {
        manager.RemoveAppData(std::exchange(line.m_iItem, 0));
    } else if (line.m_iItem == 0) {
        line.m_iItem = manager.AddLine(points, line.m_iStyle, line.m_colour.c_str());
    } else {
        // An existing item is moved instead of replaced, so its id stays the same between updates.
        VERIFY(manager.UpdateAppData(line.m_iItem, points, line.m_iStyle, line.m_colour.c_str()));
    }
}

void RoadMapHandlerC::ExtendLine(const GMP::RefCountPtrC<RCL::StringlineC>& stringline, const GMP::Point3DC& foot,
                                 BasicLineInfoT& line)
{
    const auto roadLine = stringline.Cast<RoadStringlineC>();
    if (roadLine.IsNull()) {
        return;
    }
    const RCL::ExtStatusT status = roadLine->GetHorizExtStatus();
    // Only a position off the ends has an extension. On a line from 100 to 500, a foot at 520 is
    // joined to the end point and one at 80 to the start point; at 300 the end stays empty and an
    // earlier extension goes.
    const GMP::Point3DC end = status == RCL::EXT_BeforeStart ? roadLine->GetStartPoint()
                              : status == RCL::EXT_BeyondEnd ? roadLine->GetEndPoint()
                                                             : GMP::Point3DC();
    UpdateLine(end.IsEmpty() || foot.IsEmpty() ? GSV::CoordPntVecT() : GSV::CoordPntVecT(foot, end), line);
}

void RoadMapHandlerC::UpdatePeg()
{
    const GSV::GeospatialViewTypeT view = GetGsvType();
    // Each group of views keeps its own peg, as its coordinates or symbol differ. The pointer lets
    // the code below add, move or remove whichever belongs to the present view; views outside
    // these groups have none.
    int* const item = IsPlanView(view)               ? &m_pData->m_iPegInPlan
                      : view == GSV::VT_Camera       ? &m_pData->m_iPegInCamera
                      : view == GSV::VT_CrossSection ? &m_pData->m_iPegInSection
                                                     : nullptr;
    if (item == nullptr) {
        return;
    }
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager(view);
    GSV::CoordPntC place;
    const SetoutModelC& model = *ConfigContainerC::Instance()->GetActiveSetoutModel();
    // The peg goes when there is no valid MVI_DefSta or no place for it in this view, and is made
    // anew when both are back.
    if (!model.GetChainage(MVI_DefSta).IsValid() || !GetPegCoordinates(place)) {
        if (*item > 0) {
            manager.RemoveAppData(std::exchange(*item, 0));
        }
        return;
    }
    if (*item == 0) {
        const bool isSection = view == GSV::VT_CrossSection;
        *item = manager.AddSymbol(place, view == GSV::VT_Camera ? GSV::SYM_CameraPeg : GSV::SYM_Peg, StringC(),
                                  isSection ? GSV::ADF_CrossSection : GSV::ADF_Selectable);
    } else {
        VERIFY(manager.UpdateAppData(*item, place));
    }
    SelectPeg(*item);
}

bool RoadMapHandlerC::IsStakePeg(int id) const
{
    // Only the peg of the present view matches: the id of the plan peg is not recognised in the
    // cross section. In a view without a peg, -1 is compared.
    const GSV::GeospatialViewTypeT view = GetGsvType();
    return id == (view == GSV::VT_CrossSection ? m_pData->m_iPegInSection
                  : view == GSV::VT_Camera     ? m_pData->m_iPegInCamera
                  : IsPlanView(view)           ? m_pData->m_iPegInPlan
                                               : -1);
}

bool RoadMapHandlerC::GetPegCoordinates(GSV::CoordPntC& point) const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC* const model = configs.GetActiveSetoutModel();
    if (!VERIFY(model != nullptr)) {
        return false;
    }
    point.SetHeight(CalcPegHeight());
    if (GetGsvType() == GSV::VT_CrossSection) {
        const RCL::DoubleC offset = GetPegOffset(*model, configs.GetActiveSetoutType());
        point.SetNorthing(0.0);
        // The section uses offset as easting and 0 as northing. When it is drawn reversed, an
        // offset of 4.5 becomes -4.5, to match the mirrored nodes and edges.
        point.SetEasting((IsDrawReversedXSec() ? -offset : offset).GetDbl());
        // A section cannot place a peg of undefined height, whereas the other views go without
        // this test.
        return !point.IsEmpty() && !GMP::IsNAN(point.GetHeight());
    }
    // In any other view northing and easting stay as the caller passed them.
    if (GetGsvType() <= GSV::VT_Camera || GetGsvType() == GSV::VT_Stake) {
        point.SetNorthing(model->GetDouble(MVI_DefNor).GetDbl());
        point.SetEasting(model->GetDouble(MVI_DefEst).GetDbl());
    }
    return !point.IsEmpty();
}

double RoadMapHandlerC::CalcPegHeight() const
{
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    const SetoutModelC& model = *configs.GetActiveSetoutModel();
    const ObjectWizardModelC* const wizard = configs.GetActiveObjectWizardModel();
    const bool isSection = GetGsvType() == GSV::VT_CrossSection;
    RCL::DoubleC height;
    if (IsSlopeType(configs.GetActiveSetoutType())) {
        const GMP::Point3DC catchPoint = model.GetPt3D(MVI_CatPnt);
        // The catch point gives the height only when no slope method is chosen; otherwise it is
        // the present height plus the difference, such as 101.2 and -0.4 for 100.8.
        const bool isCatchPoint = wizard != nullptr && wizard->GetSlopeMethod() == SLM_None && !catchPoint.IsEmpty();
        height = isCatchPoint ? RCL::DoubleC(catchPoint.GetZ())
                              : model.GetDouble(MVI_DefHgtDif) + model.GetDouble(MVI_ActHgt);
    } else if (isSection) {
        height = model.GetDouble(MVI_DesHgtStk) + model.GetDouble(MVI_DefHgtDif);
    } else {
        height = model.GetDouble(MVI_DefHgt);
    }
    // Section heights are relative to the centreline: with it at 250.0 the offset is -250.0, and a
    // peg at 251.5 is drawn at 1.5.
    return (isSection ? height + GetCrossSectionHeightOffset() : height).GetDbl();
}

}  // namespace WP
