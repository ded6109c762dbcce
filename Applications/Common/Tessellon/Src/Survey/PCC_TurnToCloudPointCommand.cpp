/*
 * Aims the total station at the point whose coordinates the model holds, and puts two items with
 * the same text into a map's menu. One turns to the point in both angles; the other is the host's
 * command, which can run just where the first can't, so the two exclude each other.
 * AddTurnToPoint() gives both the same model, and Execute() works out the angles from the station
 * and hands them to the positioning helper.
 */
#include "PCC_TurnToCloudPointCommand.h"

#include "ABLEx_GsvTool.h"
#include "ABL_CommandRegistry.h"
#include "ABL_PositTelescopeHelper.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "MAT_Inverse.h"
#include "PCC_AppModel.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace PCC {

namespace {

/// The three coordinates; false when one is missing.
bool ReadPoint(const GUI::GModelC& model, Point& point)
{
    // Reading ends at the first coordinate that is missing, so the point may be partly filled when
    // the result is false.
    return model.GetItemVal(AppModel::MI_Easting, point.x) && model.GetItemVal(AppModel::MI_Northing, point.y) &&
           model.GetItemVal(AppModel::MI_Height, point.z);
}

// Serves twice: to create the host's command and as the id of its menu item.
constexpr int TURN_TO_POINT = 1012;
constexpr int TURN_TO_CLOUD_POINT = 770;

/// The host's command, where the application's own can't aim.
class TurnSidewaysCommand : public GSV::ContextMenuCommandI {
public:
    // The model goes to the aiming command, which is here just to be asked whether it could run;
    // Execute() doesn't use it.
    explicit TurnSidewaysCommand(GUI::ModelC* model) { m_aiming.SetModel(model); }

    void SetGsvCtrl(GSV::GeospatialViewCtrlC* map) override { m_pTurning->SetGsvCtrl(map); }
    bool Execute() override { return m_pTurning->Execute(); }
    bool CanExecute() const override { return !m_aiming.CanExecute() && m_pTurning->CanExecute(); }

private:
    std::unique_ptr<GSV::ContextMenuCommandI> m_pTurning{
        ABL::CommandRegistryC::Instance()->CreateMapCommand(TURN_TO_POINT)};
    TurnToCloudPointCommand m_aiming;
};

}  // namespace

bool TurnToCloudPointCommand::CanExecute() const
{
    if (!ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Opt)) {
        return false;
    }
    // A model of another kind isn't an error: it has no picking mode, and the test is skipped.
    const auto* appModel = dynamic_cast<AppModel*>(GetModel());
    if (appModel != nullptr && appModel->m_CurrentPoint.m_mode == AppModel::CurrentPointT::PickingTriangle) {
        return false;
    }
    const auto* model = dynamic_cast<GUI::GModelC*>(GetModel());
    Point point;
    // A missing coordinate is an ordinary case here and disables the command. In Execute() the
    // same finding is asserted, as CanExecute() should have ruled it out.
    return VERIFY(model != nullptr) && ReadPoint(*model, point);
}

bool TurnToCloudPointCommand::Execute()
{
    constexpr int telescope = 9;

    const auto* model = dynamic_cast<GUI::GModelC*>(GetModel());
    const auto helper = std::dynamic_pointer_cast<ABL::PositTelescopeHelperI>(ABL::CreateBusiness(telescope));
    TPI::InstrumentSetupC setup;
    Point point;
    if (!VERIFY(model != nullptr) || !VERIFY(ReadPoint(*model, point)) || !VERIFY(helper != nullptr) ||
        !VERIFY(setup.Get())) {
        return false;
    }
    // Begins as a copy of the station's position, so whatever a position carries besides its
    // coordinates agrees for both ends.
    SDI::PositionC target = setup.GetStationPosition();
    target.SetCoordinates(point.ToSensorPoint());
    MAT::InverseC direction;
    const double scale = SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm());
    // Without a full 3D solution there is no vertical angle to aim with; the function then returns
    // false and the telescope isn't moved.
    return MAT::Inverse(direction, setup.GetStationPosition(), target, setup.GetDeltaAzimuthCorrection(),
                        setup.GetInstrumentHeight(), 0.0, scale) == MAT::MAT_3DSolution &&
           helper->Position(direction.hz, direction.v);
}

void AddTurnToPoint(GSV::GeospatialViewCtrlC& map, GUI::ModelC* model)
{
    const StringC text(0, CM_TURN_TO_POINT_TOK);
    auto sideways = std::make_unique<TurnSidewaysCommand>(model);
    auto aiming = std::make_unique<TurnToCloudPointCommand>();
    aiming->SetModel(model);
    ABLEx::GsvTool menu(&map);
    // Once the item is added, the menu has the command and the pointer must let go of it;
    // otherwise the pointer deletes it.
    if (menu.AddPlainItem(sideways.get(), text, TURN_TO_POINT)) {
        sideways.release();
    }
    if (menu.AddPlainItem(aiming.get(), text, TURN_TO_CLOUD_POINT)) {
        aiming.release();
    }
}

}  // namespace PCC
