/*
 * Draws the station and its sight lines on a map, either while measuring or for the computed
 * result. The mode given to the constructor fixes the menu and view, and later decides in Refresh
 * which drawing is made. Refresh empties the application's drawing and builds it anew from the
 * AppModel, each time the view reports that it is shown or when called from outside. It needs the
 * model, so SetModel must come before the first show event.
 */
#include "PWZ_ResectionMapController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelperRef.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GSV_GeospatialViewDialog.h"
#include "PWZ_AppModel.h"
#include "PWZ_Texts.h"
#include "TBL_SurveyModel.h"
#include "TPI_Sensor.h"

namespace PWZ {
namespace {

constexpr const char* ORANGE = "#f7931e";

// Map points take northing first, then easting. The rise lifts the point from the ground to the
// instrument or prism: height 100.0 with a rise of 1.5 gives 101.5.
GSV::CoordPntC ToMap(const SDI::PositionC& position, double rise)
{
    return {position.GetNorthing(), position.GetEasting(), position.GetHeight() + rise};
}

// Writes easting before northing, the reverse of the order in ToMap.
void LogDrawing(const char* what, const ResectionTarget& target, const SDI::PositionC& position)
{
    API::Log(CHANNEL, 3, "Drawing %s: %S Pos(%f;%f)", what, target.GetPointId(), position.GetEasting(),
             position.GetNorthing());
}

}  // namespace

ResectionMapController::ResectionMapController(MapModeT mode)
    : m_mode(mode), m_shownObserver([this](int kind, int view) {
          API::Log(CHANNEL, 3, "OnGsvShowEvent (%d;%d)", kind, view);
          Refresh();
      })
{
    enum CommandT {
        CMD_CREATE_POINT_HERE = 1009,
        CMD_TURN_TO_HERE = 1010,
        CMD_EDIT_POINT = 1019,
        CMD_DELETE_POINT = 1020,
        CMD_DELETE_OBJECTS = 1061,
    };

    auto* const dialog = new GSV::GeospatialViewDialogC;
    m_pGsvCtrl = dialog->GetGsvCtrl();
    ABLEx::GsvTool menu(m_pGsvCtrl);
    if (mode == MM_Survey) {
        m_pGsvCtrl->SetObjects({});
        m_pGsvCtrl->OfferViewType(GSV::VT_Plan);
        // The camera view is offered only if the instrument reports this device.
        if (TPI::Sensor()->IsDeviceAvailable(CFA::CT_OVC)) {
            m_pGsvCtrl->OfferViewType(GSV::VT_Camera);
        }
        menu.AddItem(CMD_TURN_TO_HERE, StringC(0, CM_TURN_TO_HERE_TOK));
    } else {
        GSV::GeospatialViewCtrlSetupHelperC::SetupTemplate4(m_pGsvCtrl, ABL::JobHelperRefC());
        menu.AddItem(CMD_CREATE_POINT_HERE, StringC(0, CM_CREATE_POINT_HERE_TOK));
        menu.AddItem(CMD_EDIT_POINT, StringC(0, CM_EDIT_POINT_TOK));
        menu.AddItem(CMD_DELETE_POINT, StringC(0, CM_DELETE_POINT_TOK));
        menu.AddItem(CMD_DELETE_OBJECTS, StringC(0, CM_DELETE_OBJECTS_TOK));
    }
    // Nothing is drawn in the constructor, as there is no model yet; the first show event does it.
    m_shownObserver.Attach(m_pGsvCtrl->GetShownSubject());
    VERIFY(AddDialog(1, dialog, true));
}

bool ResectionMapController::SetModel(GUI::ModelC* model)
{
    // A model of another type is refused and never reaches the base class. The static_cast in
    // GetAppModel relies on this.
    return VERIFY(dynamic_cast<AppModel*>(model) != nullptr) && ControllerC::SetModel(model);
}

AppModel* ResectionMapController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void ResectionMapController::Refresh()
{
    GSV::AppDataManagerC* const drawing = m_pGsvCtrl->GetAppDataManager();
    if (!VERIFY(drawing != nullptr) || !VERIFY(GetAppModel() != nullptr)) {
        return;
    }
    // Clearing comes before the choice of mode, so a result without a valid position leaves an
    // empty drawing instead of an outdated one.
    drawing->Clear();
    if (m_mode == MM_Results && GetAppModel()->GetResection()->Results()->IsPositionValid()) {
        DrawResults(*drawing);
    } else if (m_mode == MM_Survey) {
        DrawReflectors(*drawing);
    }
}

void ResectionMapController::DrawReflectors(GSV::AppDataManagerC& drawing) const
{
    // While measuring, the station is that of the survey model's setup, not a computed one.
    const TPI::InstrumentSetupC setup = GetAppModel()->GetSurveyModel()->GetSetup();
    const GSV::CoordPntC station = ToMap(setup.GetStationPosition(), setup.GetInstrumentHeight());
    drawing.AddSymbol(station, GSV::SYM_Station);
    for (const auto& reflector : GetAppModel()->GetReflectors()) {
        // Reflectors with no use are left out here, whereas DrawResults still shows such targets,
        // with light grey lines.
        if (reflector->GetUsage() == ResectionTarget::TU_None) {
            continue;
        }
        // Both ends of the sight line are raised, the station by the instrument height and this
        // end by the reflector height.
        const GSV::CoordPntC place =
            ToMap(reflector->GetMeasuredPosition(), reflector->GetMeasurement().GetReflectorHeight());
        LogDrawing("reflector", *reflector, reflector->GetMeasuredPosition());
        drawing.AddSymbol(place, GSV::SYM_Reflector, reflector->GetPointId());
        drawing.AddLine({station, place}, GSV::LS_DashDotted, ORANGE);
    }
}

// Joins every target to every solution, so that two possible stations can be compared: 2 solutions
// and 5 targets give 10 lines. Without a solution only the target symbols appear.
void ResectionMapController::DrawResults(GSV::AppDataManagerC& drawing) const
{
    const Resection& resection = *GetAppModel()->GetResection();
    std::vector<GSV::CoordPntC> stations;
    for (const SDI::OPTSetupDataC* setup : resection.Results()->GetSolutions()) {
        stations.push_back(ToMap(setup->GetStationPosition(), setup->GetInstrumentHeight()));
    }
    for (const auto& target : resection.Targets()->GetAll()) {
        const char* const colour = target->GetUsage() == ResectionTarget::TU_None ? "lightgray" : "black";
        // Targets are drawn at their source position, while DrawReflectors uses the measured one.
        const GSV::CoordPntC place = ToMap(target->GetSourcePosition(), target->GetMeasurement().GetReflectorHeight());
        LogDrawing("target", *target, target->GetSourcePosition());
        for (const GSV::CoordPntC& station : stations) {
            drawing.AddLine({station, place}, GSV::LS_DashDotted, colour);
        }
        // The job labels its own points.
        const bool isInJob = !ODM::DbTechnicalPointC::Find(ABL::GetMeasurementJob(), target->GetPointId()).IsNull();
        drawing.AddSymbol(place, GSV::SYM_Target, isInJob ? StringC() : target->GetPointId());
    }
    // Kept out of the target loop so that each station gets one symbol, however many targets there
    // are.
    for (const GSV::CoordPntC& station : stations) {
        drawing.AddSymbol(station, GSV::SYM_Station);
    }
}

}  // namespace PWZ
