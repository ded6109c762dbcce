/*
 * Supplies the host's commands for the context menu of maps and registers a maker for each under
 * its id. A command asks the map control for the place where the menu was opened or for the
 * selection; CanExecute tells whether that is there, and Execute acts on it. Points are edited,
 * deleted or aimed at, objects of the building model are hidden or shown through IfcFeedC. Ids for
 * which jobs here have nothing get a command that can't be executed.
 */
#include "ABL_MapCommands.h"

#include "ABL_Business.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DMPointNewController.h"
#include "ABL_DataManagementController.h"
#include "ABL_IfcFeed.h"
#include "ABL_MapCommandIds.h"
#include "ABL_OptSensorHelper.h"
#include "ABL_PointUse.h"
#include "ABL_PositTelescopeHelper.h"
#include "ABL_RunApplication.h"
#include "ABL_TapMapCommand.h"
#include "API_HostTexts.h"
#include "GMP_Point3D.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_Selection.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_SingleControllerApp.h"
#include "SDI_Position.h"

#include <cmath>

namespace ABL {
namespace {

// Wraps a single controller into an application, since only applications can be run. The result
// tells whether the start succeeded.
bool RunScreen(GUI::ControllerC* controller)
{
    auto* application = new GUI::SingleControllerAppC;
    application->SetController(controller);
    return RunApplication(application, nullptr, 0, 0, 0) != 0;
}

/// Horizontally only: the height of the instrument is not known here.
bool TurnTo(const GMP::Point3DC& target)
{
    constexpr int sensorHelper = 6;
    constexpr int telescopeHelper = 9;
    constexpr int towards = 1;  // in either face
    const auto sensor = std::dynamic_pointer_cast<OptSensorHelperI>(CreateBusiness(sensorHelper));
    const auto telescope = std::dynamic_pointer_cast<PositTelescopeHelperI>(CreateBusiness(telescopeHelper));
    SDI::PositionC station;
    // Without an instrument, or before its station is known, there is no direction to turn to, and
    // the telescope stays where it is.
    if (sensor == nullptr || telescope == nullptr || !sensor->GetStationPosition(station)) {
        return false;
    }
    // East comes first and north second, which gives the angle clockwise from north. A target 10 m
    // east and 10 m south gives atan2(10, -10), about 2.356 or 135 degrees.
    const double bearing = std::atan2(target.GetX() - station.GetEasting(), target.GetY() - station.GetNorthing());
    // atan2 gives negative angles for targets in the west. Due west is -1.571, which becomes 4.712
    // or 270 degrees, so the telescope gets a value from 0 to a full circle.
    return telescope->Position(bearing < 0.0 ? bearing + 2.0 * M_PI : bearing, -1.0, towards);
}

/// Base of commands for the place on the ground where the menu was opened.
class PlaceCommandC : public TapMapCommandC {
public:
    // A northing that is not a number marks a menu opened where the map has no ground coordinates.
    bool CanExecute() const override { return !GMP::IsNAN(GetGsvCtrl()->GetMenuPlace().GetNorthing()); }
};

class NewPointCommandC : public PlaceCommandC {
public:
    bool Execute() override
    {
        const GSV::CoordPntC place = GetGsvCtrl()->GetMenuPlace();
        SDI::PositionC position;
        // The map's coordinates are those of the job's local grid with a height above the geoid.
        // The position has to say so, or the editor couldn't tell them from global ones.
        position.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
        position.SetCoordinates(place);
        auto* model = new DMPointNewModelC;
        // New points go to the measurement job, whichever job the map shows besides.
        model->SetDatabase(GetMeasurementJob());
        model->SetPosition(position);
        auto* editor = new DMPointNewControllerC(0);
        editor->SetModel(model);
        return RunScreen(editor);
    }
};

class TurnHereCommandC : public PlaceCommandC {
public:
    bool Execute() override
    {
        const GSV::CoordPntC place = GetGsvCtrl()->GetMenuPlace();
        // The height goes along only to complete the point; TurnTo uses easting and northing.
        return TurnTo(GMP::Point3DC(place.GetEasting(), place.GetNorthing(), place.GetHeight()));
    }
};

/// Base of commands for the job point selected last.
class PointCommandC : public TapMapCommandC {
public:
    bool CanExecute() const override { return !GetPoint().IsNull(); }

protected:
    ODM::DbTechnicalPointRefC GetPoint() const
    {
        const GSV::SelectionC* selection = GetSelection();
        // A map without a selection counts as one with nothing selected.
        const unsigned count = selection != nullptr ? selection->GetCount(GSV::OT_Point) : 0;
        // The last item is the one selected last: of three points it is index 2. The test for zero
        // keeps count - 1 from wrapping round to a huge unsigned index.
        return count > 0 ? selection->GetItem(GSV::OT_Point, count - 1).GetPointRef() : ODM::DbTechnicalPointRefC();
    }
};

class TurnToPointCommandC : public PointCommandC {
public:
    bool Execute() override
    {
        GMP::Point3DC place;
        // If no coordinates can be got for the point, the telescope isn't moved.
        return DBCommonFunctionsC::GetPoint3dFromTechPointRef(GetPoint(), place, 0, 0) && TurnTo(place);
    }
};

class EditPointCommandC : public PointCommandC {
public:
    bool Execute() override
    {
        const ODM::DbTechnicalPointRefC point = GetPoint();
        if (point.IsNull()) {
            return false;
        }
        // Works in the database the point comes from, which needn't be the measurement job.
        auto* model = new DataManagementModelC(point.GetDatabase());
        model->SetSelectedPoint(point);
        return RunScreen(new DMPointEditControllerC(model));
    }
};

class DeletePointCommandC : public PointCommandC {
public:
    bool Execute() override
    {
        const ODM::DbTechnicalPointRefC point = GetPoint();
        // The question comes before the deletion, and a null reference ends it before either.
        return !point.IsNull() && ConfirmDeletePoint(point) &&
               DBCommonFunctionsC::DeletePoint(point.GetDatabase(), point) == OD_DeleteSuccess;
    }
};

class DeletePointsCommandC : public PointCommandC {
public:
    bool Execute() override
    {
        // All references are gathered first, so that the deletions below don't depend on a
        // selection that may change as points vanish.
        std::vector<ODM::DbTechnicalPointRefC> points;
        for (unsigned i = 0; i < GetSelection()->GetCount(GSV::OT_Point); ++i) {
            points.push_back(GetSelection()->GetItem(GSV::OT_Point, i).GetPointRef());
        }
        // One point that can't be deleted stops the whole command before the user is asked, so he
        // never confirms something that could only be done in part.
        if (!std::ranges::all_of(points, &CanDeletePoint) ||
            !GUI::Ask(HT_ConfirmDeletePoints, StringC(0, HT_ConfirmDeletePoints))) {
            return false;
        }
        bool isAll = true;
        for (const ODM::DbTechnicalPointRefC& point : points) {
            // The deletion stands before isAll on purpose. The other way round, && would skip the
            // remaining points after the first failure; like this each one is tried and the result
            // still tells of the failure. A point that is gone already counts as done.
            isAll = (!point->IsInDB() ||  // a mean goes with its measurements
                     DBCommonFunctionsC::DeletePoint(point.GetDatabase(), point) == OD_DeleteSuccess) &&
                    isAll;
        }
        return isAll;
    }
};

class IfcCommandC : public TapMapCommandC {
public:
    bool CanExecute() const override { return !GetIds().empty(); }

protected:
    std::vector<unsigned> GetIds() const
    {
        std::vector<unsigned> ids;
        const GSV::SelectionC* selection = GetSelection();
        // The null test is part of the loop's condition, so a map without a selection gives an
        // empty list and the entry can't be executed.
        for (unsigned i = 0; selection != nullptr && i < selection->GetCount(GSV::OT_Ifc); ++i) {
            ids.push_back(selection->GetItem(GSV::OT_Ifc, i).GetUniqueId());
        }
        return ids;
    }
};

class HideIfcCommandC : public IfcCommandC {
public:
    bool Execute() override
    {
        // The ids have to be read before the selection is cleared, or there would be nothing left
        // to hide.
        IfcFeedC::Get().Hide(GetIds());
        GetSelection()->Clear(GSV::OT_Ifc);                    // nobody means what he doesn't see,
        GetSelection()->GetSubject()->Notify(0, GSV::OT_Ifc);  // nor wants to read about it
        return true;
    }
};

class HideOtherIfcCommandC : public IfcCommandC {
public:
    // HideAllBut returns nothing, hence the comma to report success. The selection is kept,
    // because the selected objects are the ones still shown.
    bool Execute() override { return IfcFeedC::Get().HideAllBut(GetIds()), true; }
};

class ShowIfcCommandC : public TapMapCommandC {
public:
    bool Execute() override { return IfcFeedC::Get().ShowAll(), true; }
    // Needs no selection: the entry depends only on whether something is hidden.
    bool CanExecute() const override { return IfcFeedC::Get().HidesAny(); }
};

/// An entry of the menu for something that jobs here don't have.
class NeverCommandC : public TapMapCommandC {
public:
    // Both answers are no, so the entry does nothing even if it is called without asking
    // CanExecute.
    bool Execute() override { return false; }
    bool CanExecute() const override { return false; }
};

template <class CommandT>
GSV::ContextMenuCommandI* Make()
{
    // Gives a new command on each call. As a template it yields one plain function per command
    // class, whose address the registry can keep.
    return new CommandT;
}

}  // namespace

void RegisterMapCommands()
{
    // The number given here is what ties a menu entry to its class; two classes under one id would
    // compete for the same entry.
    CommandRegistryC& registry = *CommandRegistryC::Instance();
    registry.RegisterMapCommand(1009, &Make<NewPointCommandC>);
    registry.RegisterMapCommand(1010, &Make<TurnHereCommandC>);
    registry.RegisterMapCommand(1012, &Make<TurnToPointCommandC>);
    registry.RegisterMapCommand(1019, &Make<EditPointCommandC>);
    registry.RegisterMapCommand(1020, &Make<DeletePointCommandC>);
    registry.RegisterMapCommand(1061, &Make<DeletePointsCommandC>);
    registry.RegisterMapCommand(CMD_CLEAR_SELECTED_OBJECT, &Make<ClearSelectedObjectCommandC>);
    registry.RegisterMapCommand(CMD_CLEAR_SELECTED_OBJECTS, &Make<ClearSelectedObjectsCommandC>);
    registry.RegisterMapCommand(CMD_HIDE_IFC_OBJECTS, &Make<HideIfcCommandC>);
    registry.RegisterMapCommand(CMD_HIDE_UNSELECTED_IFC_OBJECTS, &Make<HideOtherIfcCommandC>);
    registry.RegisterMapCommand(CMD_SHOW_ALL_HIDDEN, &Make<ShowIfcCommandC>);
    // A braced list in a loop needs a single element type, so the named ids are turned into int to
    // stand beside the plain numbers. An id that gets a real command must leave this list, or it
    // would be registered twice.
    for (const int id : {int{CMD_IMPORT_CAD_ENTITY},
                         int{CMD_HIDE_LAYERS},
                         int{CMD_SHOW_CAD_ENTITY_INFORMATION},
                         int{CMD_MANAGE_CAD_LAYERS},
                         int{CMD_IMPORT_IFC_GEOMETRY},
                         int{CMD_IMPORT_IFC_POI},
                         int{CMD_OPEN_IFC_TREE_VIEW},
                         1013,
                         1014,
                         1015,
                         1023,
                         1024,
                         1025,
                         1027,
                         1040,
                         1041,
                         1042,
                         1043,
                         1045,
                         1046,
                         1063,
                         1064,
                         1065,
                         1066,
                         1067,
                         1068,
                         1069,
                         1070,
                         1071,
                         1072,
                         4051,
                         4052,
                         4053,
                         4054,
                         4055,
                         4056,
                         4057,
                         4058,
                         4059,
                         4060,
                         4061,
                         4062,
                         4063,
                         4064}) {
        registry.RegisterMapCommand(id, &Make<NeverCommandC>);
    }
}

}  // namespace ABL
