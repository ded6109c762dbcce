/*
 * Makes a point chosen on the map or from a list the one to stake. The controller shows the list
 * of points, remembers the choice when the user continues, and hands it to StakePoint once it has
 * closed. StakePoint reads and converts the coordinates, sets them as the defined point with its
 * chainage and may take over the height. The settings from before are backed up first, so that a
 * point that can't be used leaves the setout as it was.
 */
#include "WP_SetoutPointController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementController.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CVT_Converter.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadMapHandler.h"
#include "WP_SetoutMethod.h"
#include "WP_SetoutModel.h"
#include "WP_SetoutType.h"
#include "WP_Tokens.h"

#include <optional>

namespace WP {

namespace {

// Filled by ReadPoint after the conversion, so easting and northing can go straight into the
// model. The name serves the message for a point outside the alignment.
struct PlaceT {
    StringC m_strPointId;
    SDI::PositionC m_position;  ///< in the job's grid
};

// Two dimensions are easting and northing; a position with fewer can't be staked.
bool HasPlan(const SDI::PositionC& position)
{
    constexpr int plan = 2;
    return position.GetNumOfDimensions() >= plan;
}

/// Nothing, after telling the user, when the point can't be read or converted.
std::optional<PlaceT> ReadPoint(const ODM::DbTechnicalPointRefC& point)
{
    if (point.IsNull()) {
        GUI::ShowHostMessage(HT_ChoosePoint);
        return std::nullopt;
    }
    try {
        const ODM::DbTechnicalPointRefC chosen = ABL::FindPlaceOfTap(point);
        PlaceT place{chosen->GetName(), ABL::GetPlace(chosen)};
        // Convert changes the position in place and is tried just when there are plan coordinates
        // to convert.
        if (HasPlan(place.m_position) && CVT::ConverterC().Convert(place.m_position)) {
            return place;
        }
        GUI::ShowHostMessage(HT_NoPlanCoordinates);
    } catch (const CVT::ErrorC&) {
        GUI::ShowHostMessage(HT_CheckCoordinateSystem);
    } catch (const ODM::DbErrorC&) {
        // The negated text is false, so a database error is reported by the assertion, and the
        // function goes on to return nothing.
        VERIFY(!"the point");
    }
    return std::nullopt;
}

bool SetDefinedPoint(SetoutModelC& model, SetoutMethodI& method, const PlaceT& place)
{
    // The old coordinates are kept, because the chainage can be computed only after the new ones
    // stand in the model.
    const RCL::DoubleC easting = model.GetDouble(MVI_DefEst);
    const RCL::DoubleC northing = model.GetDouble(MVI_DefNor);
    model.SetDouble(MVI_DefEst, place.m_position.GetEasting());
    model.SetDouble(MVI_DefNor, place.m_position.GetNorthing());
    // This type needs no chainage on a line, so the coordinates are enough.
    if (ConfigContainerC::Instance()->GetActiveSetoutType() == SO_CheckDtm) {
        return true;
    }
    // Zero means that a chainage was found. Any other result refuses the point, tells the user and
    // puts the old coordinates back.
    if (method.SetDefChainageToDefCoords() == 0) {
        method.CalculateDefinedPoint(true);
        return true;
    }
    GUI::Tell(0, GUI::FormatText(TEXTS, M_WP_INDV_POINT_OUT_ALIGNMENT_TOK, place.m_strPointId),
              GUI::MessageDialogC::MT_Information);
    model.SetDouble(MVI_DefEst, easting);
    model.SetDouble(MVI_DefNor, northing);
    return false;
}

/// The height of the point, if the user wants it.
void AskForHeight(SetoutMethodI& method, double height)
{
    // A point without height has NaN here; the present height then stays, and the user is told so.
    if (GMP::IsNAN(height)) {
        GUI::ShowInfoText(StringC(TEXTS, L_WP_2D_POINT_DEF_HEIGHT_UNCHANGED_TOK));
        return;
    }
    if (GUI::Ask(6630, StringC(TEXTS, M_WP_SET_POINT_HGT_AS_MANUAL_HGT_TOK))) {
        method.SetSinglePointHeight(height);
    }
}

}  // namespace

ODM::DbTechnicalPointRefC GetMapSelectedPoint(const RoadMapHandlerC& map)
{
    const GLL::SelectionItemC item = map.GetSelectedPointItem();
    return item.GetDatabase() == nullptr ? ODM::DbTechnicalPointRefC()
                                         : ODM::DbTechnicalPointExtentC(item.GetDatabase()).Find(item.GetUniqueId());
}

// False when the point can't be read, no setout is active or the point lies outside the alignment.
// Both the map commands and the point list end up here.
bool StakePoint(const ODM::DbTechnicalPointRefC& point)
{
    const auto place = ReadPoint(point);
    const ConfigContainerC& configs = *ConfigContainerC::Instance();
    SetoutModelC* const model = configs.GetActiveSetoutModel();
    SetoutMethodI* const method = configs.GetActiveSetoutMethod();
    if (!place || !VERIFY(model != nullptr && method != nullptr)) {
        return false;
    }
    // Asked before the backup, since it is about the point staked before this one.
    const bool isNext = method->IsSinglePointStaked();
    method->BackupSettingsOnStakePoint();
    if (!SetDefinedPoint(*model, *method, *place)) {
        // A refused first point ends single point staking again. If another point was staked
        // already, that one goes on.
        if (!isNext) {
            method->RestoreSettingsExitStakePoint();
        }
        return false;
    }
    if (isNext) {
        // The height of the single point before was for that one alone.
        method->RestoreSettingsExitStakePoint();
        method->BackupSettingsOnStakePoint();
        // Restoring brings earlier settings back, so the point is set once more. It was accepted
        // above, hence the VERIFY.
        VERIFY(SetDefinedPoint(*model, *method, *place));
    }
    // Comes after the restore, which would otherwise undo the height the user just accepted.
    AskForHeight(*method, place->m_position.GetHeight());
    method->OnRoadModelChanged(SetoutMethodI::RM_Recalculate, 0);
    return true;
}

SetoutPointControllerC::SetoutPointControllerC(const RoadMapHandlerC* map) : m_pRoadMapHandler(map)
{
    AddPointsController();
}

// Sets exactly one of the two list pointers and clears the other; GetSelectedPoint relies on that
// to know which list is open.
void SetoutPointControllerC::AddPointsController()
{
    constexpr unsigned withPosition = SDI::PositionC::CCF_Control | SDI::PositionC::CCF_Adjusted |
                                      SDI::PositionC::CCF_Reference | SDI::PositionC::CCF_Averaged |
                                      SDI::PositionC::CCF_Measured;
    const ABL::DMPointFilterSettingC filter(withPosition);
    m_poPointList = nullptr;
    m_poSelectionList = nullptr;
    GUI::ControllerC* points = nullptr;
    if (ConfigContainerC::ControlDataSetUsed()) {
        points = m_poSelectionList = new ABL::CdatPointSelectionListC(filter);
    } else {
        ODM::DbDatabaseC* job = ABL::AppSystemInfoC::Instance()->GetJobDatabase(ABL::AppSystemInfoC::JM_DataJob);
        // Without a data job the points come from the measurement job.
        job = job == nullptr ? ABL::GetMeasurementJob() : job;
        points = m_poPointList =
            new ABL::DataManagementControllerC(job, std::make_unique<ABL::PointListIteratorC>(job, filter));
    }
    VERIFY(AddController(CTL_Points, points, true));
}

void SetoutPointControllerC::ReopenPointsController()
{
    // The list pointers refer to the controller removed here and must not be used until
    // AddPointsController has set them anew.
    RemoveController(CTL_Points);
    AddPointsController();
    VERIFY(SetActiveController(CTL_Points, true));
}

ODM::DbTechnicalPointRefC SetoutPointControllerC::GetSelectedPoint() const
{
    // A point selected on the map goes before the one marked in the list.
    if (m_pRoadMapHandler != nullptr && m_pRoadMapHandler->HasSelectedPointItem()) {
        return GetMapSelectedPoint(*m_pRoadMapHandler);
    }
    return m_poPointList != nullptr ? m_poPointList->GetModel()->GetSelectedPoint()
                                    : m_poSelectionList->GetSelectedPoint();
}

void SetoutPointControllerC::OnActiveControllerClosed(int, int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        m_point = GetSelectedPoint();
        // A point without plan coordinates is refused while the list can still be shown again. No
        // point at all passes, and ReadPoint then asks the user to choose one.
        if (!m_point.IsNull() && !HasPlan(m_point->GetPosition())) {
            GUI::ShowHostMessage(HT_NoPlanCoordinates);
            ReopenPointsController();
            return;
        }
    }
    VERIFY(Close(exitCode));
}

void SetoutPointControllerC::OnControllerClosed(int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        // Staking waits until this controller has closed, which is why the choice is kept in
        // m_point. Leaving by another key stakes nothing.
        StakePoint(m_point);
    }
    ControllerC::OnControllerClosed(exitCode);
}

}  // namespace WP
