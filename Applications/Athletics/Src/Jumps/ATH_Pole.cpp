/*
 * Computes the height of a crossbar from the telescope's angles and runs the menu that prepares
 * this. Two set-up steps feed the shared pole configuration: three points give the ground plane,
 * which is stored only once its result dialog is accepted, and two points give the bases of the
 * bar, which are stored at once. The bar is rebuilt from the bases, the offset and the station at
 * each request, the line of sight is brought to it, and the height is counted from the ground
 * plane. Ground and bases may come in either order.
 */
#include "ATH_Pole.h"

#include "API_Assert.h"
#include "ATH_PoleMeas.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TextCtrl.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

#include <utility>

namespace ATH {
namespace {

// Shows how well the ground points fit and lets the user keep or repeat them. It receives the
// deviation only; the plane itself is computed again on acceptance.
class PoleGroundResultDialogC : public SetupResultDialogC {
public:
    enum { LN_Deviation = 4 };

    explicit PoleGroundResultDialogC(double deviation)
        : SetupResultDialogC(Text(T_ATH_VLT_GROUNDRESULT)), m_dDeviation(deviation)
    {
    }

    void OnInitDialog() override
    {
        constexpr double level = 0.001;
        // The explanation appears from one millimetre upwards: 0.0010 brings it, 0.0009 does not.
        // The deviation itself is shown in both cases.
        if (m_dDeviation >= level) {
            AddCtrl(new GUI::TextCtrlC(Text(P_ATH_VLT_GROUNDDEVIATION)));
        }
        auto* deviation = new GUI::ComboLineCtrlC(LN_Deviation, Text(P_ATH_VLT_DEVIATIONMAXIMUN), GUI::IC_Distance);
        deviation->SetValue(m_dDeviation);
        deviation->SetCtrlState(GUI::CS_ReadOnly);
        deviation->SetAnswer();
        AddCtrl(deviation);
        AddCtrl(new GUI::TextCtrlC(Text(L_ATH_VLT_SAVERESULT)));
        AddCtrl(new GUI::TextCtrlC(Text(L_ATH_VLT_REMEASURE)));
        SetupResultDialogC::OnInitDialog();
    }

private:
    double m_dDeviation;
};

}  // namespace

StringC PoleModelC::FormatMark() const
{
    StringC block;
    block.Format(L"\n>> %s crossbar height measure (%s)\n Athlete ID: %s\n Height: %f\n", GetEventName(),
                 FormatTime(GetEvent().m_dTime), GetEvent().m_strAthleteId, GetEvent().m_dMark);
    return block;
}

bool PoleModelC::WriteSetupToLog(int kind) const
{
    if (!GetConfigModel().m_bWriteLog) {
        return true;
    }
    const bool isGround = kind == SK_Ground;
    // Refuses kinds that belong to other events, so the caller sees a failure instead of a block
    // under the wrong title.
    if (!isGround && kind != SK_Bases) {
        return false;
    }
    StringC block;
    block.Format(isGround ? L"\nGround plane measurement (%s):\n" : L"\n Crossbar base measurement (%s):\n",
                 GetNowText());
    int number = 0;
    // Writes whatever points the last measurement left, so it must run before another one replaces
    // them. The numbers start at 0.
    for (const GMP::Point3DC& point : m_points) {
        StringC line;
        line.Format(L"  Point %u: \t X = %f \t Y = %f \t Z = %f\n", number++, point.GetX(), point.GetY(), point.GetZ());
        block += line;
    }
    return AppendToLog(block);
}

void PoleModelC::StoreBasePoints()
{
    PoleConfigModelC& config = GetSetups().m_pole;
    // Access through at() throws when fewer than two points are there, so the caller checks the
    // ends first.
    config.m_base1 = m_points.at(0);
    config.m_base2 = m_points.at(1);
}

std::optional<CrossbarC> PoleModelC::GetCrossbar() const
{
    const PoleConfigModelC& config = GetSetups().m_pole;
    TPI::InstrumentSetupC setup;
    // The station may be read only after Get() has succeeded; the order of the two tests also
    // spares that call when there are no bases.
    if (!config.HasBases() || !setup.Get()) {
        return std::nullopt;
    }
    const SDI::PositionC& station = setup.GetStationPosition();
    return CrossbarC::Create(config.m_base1, config.m_base2, m_dOffset,
                             {station.GetEasting(), station.GetNorthing(), station.GetHeight()});
}

// Brings the line of sight to the bar and measures from there down to the ground plane. Missing
// bases, station, angles, intersection or ground height each give nullopt, so a caller never gets
// a height that rests on half the data.
std::optional<PoleModelC::SightT> PoleModelC::ComputeBarHeight() const
{
    constexpr double smallest = 0.0001;
    const auto crossbar = GetCrossbar();
    TPI::InstrumentSetupC setup;
    SDI::OPTMeasDataC angles;
    if (!crossbar || !setup.Get() || !TPI::Sensor()->GetAngles(angles)) {
        return std::nullopt;
    }
    const SDI::PositionC& station = setup.GetStationPosition();
    // The sight starts at the telescope, not at the ground mark: a station height of 100.0 and an
    // instrument height of 1.6 put the eye at 101.6.
    const GMP::Point3DC eye(station.GetEasting(), station.GetNorthing(),
                            station.GetHeight() + static_cast<double>(setup.GetInstrumentHeight()));
    // The correction brings the instrument's horizontal reading into the direction of the
    // coordinates in which the bar is known.
    const auto sighted = crossbar->Sight(eye, angles.GetHz() + setup.GetDeltaAzimuthCorrection(), angles.GetV());
    if (!sighted) {
        return std::nullopt;
    }
    // Only the rise from the eye is scaled, not the whole height: with a scale of 0.9996 a rise of
    // 4.998 becomes 5.0, while the eye stays where it is.
    const double rise = (sighted->GetZ() - eye.GetZ()) / GetPlanScale();
    const double height = GetSetups().m_pole.m_ground.GetHeightAbove(eye.GetZ() + rise);
    if (IsNone(height)) {
        return std::nullopt;
    }
    const double offset = GMP::PlanDistance(*sighted, crossbar->GetMiddle());
    // Small and negative heights become exactly 0.0, so a sight at -0.25 below the ground reads
    // 0.0. The measuring screen refuses to store such a height.
    return SightT{height < smallest ? 0.0 : height, offset < smallest ? 0.0 : offset};
}

std::vector<MenuControllerC::ItemT> PoleControllerC::GetItems() const
{
    return {{MI_MeasGroundPlane, L_ATH_VLT_MEAS_GROUND, "PoleVault/MeasureGroundPlane"},
            {MI_MeasBasePoints, L_ATH_VLT_MEAS_BASE, "PoleVault/MeasureBasePoints"},
            {MI_MeasBar, L_ATH_VLT_MEAS_BAR, "PoleVault/MeasureBar"}};
}

bool PoleControllerC::IsSetUp() const
{
    const PoleConfigModelC& config = AppModelC::GetSetups().m_pole;
    // Either part can be measured first, so one of them alone does not open the way to heights.
    return config.m_bDefined && config.HasBases();
}

void PoleControllerC::OnMenuNotification(int item)
{
    if (item == MI_MeasGroundPlane) {
        MeasurePoints(CID_MeasGroundPlaneCtrl, 3, T_ATH_VLT_GROUNPLANE, L_ATH_VLT_AINGROUNDPLANE);
    } else if (item == MI_MeasBasePoints) {
        MeasurePoints(CID_MeasBasePointsCtrl, 2, T_ATH_VLT_BASEPOINT, L_ATH_VLT_AINBASEPOINT);
    } else if (VERIFY(item == MI_MeasBar)) {
        Open<PoleMeasControllerC>(CID_MeasCtrl, &GetPoleModel());
    }
}

void PoleControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    MenuControllerC::OnActiveControllerClosed(id, exitCode);
    // Leaving a measurement in any other way keeps the stored ground and bases.
    if (exitCode != EC_KEY_CONT) {
        return;
    }
    if (id == CID_MeasGroundPlaneCtrl) {
        ShowGround();
    } else if (id == CID_MeasBasePointsCtrl && CheckEnds()) {
        GetPoleModel().StoreBasePoints();
        AppModelC::GetConfigModel().Save();
        // The outcome is kept until the menu has moved on: a log that fails neither takes back the
        // saved bases nor holds up the next step.
        const bool isLogged = GetAppModel().WriteSetupToLog(AppModelC::SK_Bases);
        SelectAfter(MI_MeasBasePoints);
        TellUnlessLogged(isLogged);
    }
}

/// Heights follow once both are measured, in whatever order, or the surveyor goes on with those from before.
void PoleControllerC::SelectAfter(int measured)
{
    const int other = measured == MI_MeasGroundPlane ? MI_MeasBasePoints : MI_MeasGroundPlane;
    // Ground measured first finds 0 here and leads to the bases, unless GoesOn() holds; the bases
    // then find the ground and lead to the bar. Ground measured twice in a row leads to the bases
    // again, since the step before was not the other one.
    const bool isOtherThere = std::exchange(m_iMeasured, measured) == other || GoesOn();
    Select(isOtherThere && IsSetUp() ? MI_MeasBar : other);
}

void PoleControllerC::ShowGround()
{
    const auto ground = GetPoleModel().ComputeGroundPlane();
    // Points that give no plane end here with a message, and the ground stored before stays in
    // use.
    if (!ground) {
        constexpr unsigned noGround = 8608;
        GUI::Tell(noGround, Text(M_ATH_NO_GROUND), GUI::MessageDialogC::MT_Error);
        return;
    }
    ShowResult(new PoleGroundResultDialogC(ground->m_dDeviation));
}

/// Until the new ground is accepted the one before holds.
void PoleControllerC::OnActiveDialogClosed(int id, int exitCode)
{
    if (id == DID_Result && exitCode == EC_KEY_CONT) {
        AppConfigModelC& config = AppModelC::GetConfigModel();
        // Works from the same points as the dialog did, as nothing was stored while the question
        // was open.
        if (const auto ground = GetPoleModel().ComputeGroundPlane(); VERIFY(ground.has_value())) {
            AppModelC::GetSetups().m_pole.m_ground = ground->m_ground;
            AppModelC::GetSetups().m_pole.m_bDefined = true;
            config.Save();
        }
        const bool isLogged = GetAppModel().WriteSetupToLog(AppModelC::SK_Ground);
        SelectAfter(MI_MeasGroundPlane);
        TellUnlessLogged(isLogged);
    } else if (id == DID_Result && exitCode == PoleGroundResultDialogC::EC_Again) {
        // Goes through the menu's own entry, so the repeat is the same three-point measurement as
        // the first.
        OnMenuNotification(MI_MeasGroundPlane);
    }
    MenuControllerC::OnActiveDialogClosed(id, exitCode);
}

}  // namespace ATH
