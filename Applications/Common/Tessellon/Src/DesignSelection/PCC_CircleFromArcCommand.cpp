/*
 * Takes the radius or the centre of a tapped arc as input for the primitive builder. CanExecute
 * and Execute both get the arc through GetTappedSegment, and m_bUseRadius decides between
 * UseRadius and UseCenter. A radius goes straight into the model, whereas a centre must first
 * exist as a point in the job database, so UseCenter finds a fitting one or stores a new one. The
 * selection has to last until then, because the point's name is made from the selected line.
 */
#include "PCC_CircleFromArcCommand.h"

#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "GMP_CircularArc.h"
#include "GMP_Polycurve.h"
#include "GSV_Selection.h"
#include "ODM_DbError.h"
#include "ODM_DbFeature.h"
#include "ODM_StoreWhole.h"
#include "PCC_PrimitiveBuilderInputPage.h"
#include "PCC_PrimitiveBuilderModel.h"

#include <cmath>

namespace PCC {

using M = PrimitiveBuilderModel;

GMP::RefCountPtrC<GMP::SegmentC> CircleFromArcCommand::GetTappedSegment() const
{
    GMP::RefCountPtrC<GMP::SegmentC> segment;
    // Two conditions are needed: one item in all, and that item a line.
    if (GetSelection() == nullptr || GetSelection()->GetItemCount() != 1 ||
        GetSelection()->GetCount(GSV::OT_Line) != 1) {
        return segment;
    }
    const GLL::SelectionItemC item = GetSelection()->GetItem(0);
    try {
        const auto line = ODM::DbFeatureExtentC(item.GetDatabase()).Find(item.GetUniqueId());
        const auto geometry = line.IsNull() ? nullptr : line->GetGeometry().Cast<GMP::Polyline2DC>();
        if (geometry) {
            // Only the first segment is looked at, so an arc further along the line isn't found.
            geometry->GetSegment(0, segment);
        }
    } catch (const ODM::DbErrorC& error) {
        // After a database error the user is told and the segment stays null, which CanExecute
        // takes as a no.
        ABL::ReportDbError(error);
    }
    return segment;
}

bool CircleFromArcCommand::CanExecute() const
{
    const auto* builderModel = dynamic_cast<const M*>(GetModel());
    return VERIFY(builderModel != nullptr) && builderModel->HasItem(M::MI_Distances) &&
           GetTappedSegment().Cast<GMP::CircularArcC>();
}

bool CircleFromArcCommand::Execute()
{
    const auto arc = GetTappedSegment().Cast<GMP::CircularArcC>();
    auto* builderModel = dynamic_cast<M*>(GetModel());
    if (!VERIFY(arc) || !VERIFY(builderModel != nullptr)) {
        return false;
    }
    const bool isTaken = m_bUseRadius ? UseRadius(*builderModel, *arc) : UseCenter(*builderModel, *arc);
    // Cleared only after the arc is used, since GetCenterPointName reads the first selected item.
    // The arc itself is held by its own counted pointer.
    GetSelection()->Clear();
    // The same input again: its point gets its mark back.
    builderModel->SetSelectedItemId(isTaken && !m_bUseRadius ? builderModel->GetNextItemId()
                                                             : builderModel->GetSelectedItemId());
    return isTaken;
}

bool CircleFromArcCommand::UseRadius(M& builderModel, const GMP::CircularArcC& arc)
{
    // A selected point has its own radius when there is one for each point.
    int target = builderModel.GetSelectedItemId();
    // Moves from the point's id to the distance at the same position: the third point leads to the
    // third distance. If the model has no such distance, the first one, MI_Distances, takes the
    // radius.
    if (builderModel.ItemPointExist(target)) {
        target += M::MI_Distances - M::MI_Points;
    }
    if (!builderModel.ItemDistanceExist(target)) {
        target = M::MI_Distances;
    }
    // The sign of the arc's radius is dropped: -5.0 is passed on as 5.0.
    return builderModel.SetItemDistance(target, std::abs(arc.GetRadius()));
}

bool CircleFromArcCommand::UseCenter(M& builderModel, const GMP::CircularArcC& arc) const
{
    constexpr double samePlace = 0.001;

    ODM::DbDatabaseC* database = builderModel.GetJob().GetDatabase();
    GMP::Point3DC center = arc.GetCenter();
    // The centre gets the mean height of the two ends, so 10.0 and 12.0 give 11.0. If either
    // height is missing as NaN, the sum is NaN too, and the check below ends the command before
    // anything is stored.
    center.SetZ((arc.GetFromPoint()->GetZ() + arc.GetToPoint()->GetZ()) / 2.0);
    if (GMP::IsNAN(center.GetZ())) {
        ShowHeightMissing(GetCenterPointName(1));
        return false;
    }

    // Lines whose names begin alike share the name of their centres; another line's centre is no centre of this one.
    ODM::DbTechnicalPointRefC point;
    // Tries one name after the other until a point is settled. A free name is used for a new
    // point; a name in use is accepted only if its point lies at this centre, otherwise the next
    // number is tried. Tapping the same arc again therefore finds the earlier point instead of
    // storing a second.
    for (int attempt = 1; point.IsNull(); ++attempt) {
        const StringC name = GetCenterPointName(attempt);
        const auto id = ODM::DbAbstractPointC::Find(database, name);
        if (id.IsNull()) {
            point = StoreCenterPoint(name, center, database);
            if (point.IsNull()) {
                // A failed store ends the search, as otherwise the loop would go on to further
                // names.
                return false;
            }
        } else if (const auto found = ABL::FindPlace(id); !found.IsNull()) {
            const SDI::PositionC position = found->GetPosition();
            // Compared in plan only: offsets of 0.0006 in both directions give about 0.00085 and
            // count as the same place, 0.0008 in both give about 0.00113 and don't.
            if (std::hypot(position.GetEasting() - center.GetX(), position.GetNorthing() - center.GetY()) < samePlace) {
                point = found;
            }
        }
    }
    return builderModel.SetItemPoint(builderModel.GetPointItemId(), point, database);
}

// The line's name is shortened by the length of the ending, so the whole never exceeds
// MAX_POINT_ID_SIZE and the number is never cut off. The first attempt ends in "_CT", the second
// in "_CT2", the twelfth in "_CT12".
StringC CircleFromArcCommand::GetCenterPointName(int attempt) const
{
    const StringC ending = attempt == 1 ? StringC("_CT") : StringC("_CT" + std::to_string(attempt));
    return GetSelection()->GetItem(0).GetName().Left(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE - ending.GetLength()) +
           ending;
}

ODM::DbTechnicalPointRefC CircleFromArcCommand::StoreCenterPoint(const StringC& name, const GMP::Point3DC& center,
                                                                 ODM::DbDatabaseC* database)
{
    ODM::DbTechnicalPointRefC point;
    const bool isStored = ODM::StoreWhole(database, [&] {
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Estimated);
        position.SetCoordinateSubClass(SDI::PositionC::CSC_PositionAndHeight);
        position.SetCoordinateSourcePos(SDI::PositionC::CSRC_Application);
        position.SetCoordinateSourceHgt(SDI::PositionC::CSRC_Application);
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        // Northing comes first here, hence Y before X.
        position.SetCoordinates({center.GetY(), center.GetX(), center.GetZ()});
        point = ODM::DbTechnicalPointC::Create(database, ODM::DbAbstractPointC::Create(database, name), position);
    });
    // The point may have been set before a later failure, so it is handed out only if the whole
    // was stored.
    return isStored ? point : ODM::DbTechnicalPointRefC();
}

}  // namespace PCC
