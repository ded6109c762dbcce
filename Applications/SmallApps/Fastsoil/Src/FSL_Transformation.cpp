/*
 * Runs the page on which the ground scale is typed in or worked out from a point and a height.
 * User events change the model first; OnUserEvent then chooses between a new calculation and a
 * mere change of the visible lines. Points can also come from the control job (F4) or the GNSS
 * receiver (F5), and both ways end in TakePosition, which fills grid and geodetic lines together.
 * The focused line, kept in the model, decides whether these two keys are offered. Calculations
 * during input keep quiet about problems; F1 calculates once more, reports what is wrong and
 * closes only on a good result.
 */
#include "FSL_Transformation.h"
#include "FSL_Texts.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_Business.h"
#include "ABL_CoordinateSystem.h"
#include "ABL_DataManagementController.h"
#include "ABL_GpsPositionHelper.h"
#include "ABL_JobHelper.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CVT_Error.h"
#include "FSL_Config.h"
#include "FSL_TransformationDialog.h"
#include "GMAT_DateTime.h"
#include "GUI_CheckInputs.h"
#include "GUI_Ctrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_UserEventHandler.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransformationSet.h"

#include <algorithm>

namespace FSL {
namespace {

using M = FastsoilModelC;

constexpr int GNSS = 1;
// TakePosition writes by index, so both point arrays need this order: northing, easting, latitude,
// longitude.
constexpr M::ItemT SCALE_POINT[] = {M::MI_NORTHING, M::MI_EASTING, M::MI_LATITUDE, M::MI_LONGITUDE};
constexpr M::ItemT SITE_POINT[] = {M::MI_SITE_NORTHING, M::MI_SITE_EASTING, M::MI_SITE_LATITUDE, M::MI_SITE_LONGITUDE};
constexpr M::ItemT FACTORS[] = {M::MI_GROUND_SCALE_FACTOR, M::MI_GROUND_PPM_FACTOR, M::MI_COMBINED_SCALE_FACTOR,
                                M::MI_COMBINED_PPM_FACTOR};

bool IsCoordinate(int line)
{
    // Compares ranges of item ids, so it depends on their order in the model's enumeration. An id
    // inserted between these ends would count as a coordinate as well.
    return (line >= M::MI_EASTING && line <= M::MI_HEIGHT) ||
           (line >= M::MI_SITE_EASTING && line <= M::MI_SITE_LATITUDE);
}

/// The job's grid may have a local transformation, which the new system is built without.
SDI::PositionC ToGeodetic(SDI::PositionC place, const ODM::DbDatabaseC* job)
{
    // Converts with the system of the job the point comes from. TakePosition then brings the
    // result into the grid of the new system. A conversion error is left to the caller.
    const CVT::ConverterC converter(ABL::ReadCoordinateSystem(job->GetJob()->GetCoordinateSystem()));
    converter.Convert(place, {SDI::CrsC::CS_Geodetic, SDI::CrsC::GD_Local});  // the height stays
    return place;
}

}  // namespace

TransformationControllerC::TransformationControllerC(FastsoilModelC* model) : m_model(*model), m_calculation(*model)
{
    VERIFY(SetModel(model));
    SetTitle(StringC(APP_ID, T_FSL_SCALE));
    // Called at each change of focus, because F4 and F5 depend on the line.
    m_pDialog = new TransformationDialogC(m_model, [this](int line) {
        m_model.m_iFocusedLine = line;
        SetKeys();
    });
    AddDialog(1, m_pDialog, true);
    // Without an active GNSS sensor, or if the created object lacks the position interface, the
    // pointer stays null. The other methods test this, and F5 stays hidden.
    if (ABL_SystemState()->IsSensorActive(GNSS)) {
        m_pReceiver = std::dynamic_pointer_cast<ABL::GpsPositionHelperI>(ABL::CreateBusiness(0));
    }
    SetKeys();
}

TransformationControllerC::~TransformationControllerC()
{
    if (m_pReceiver != nullptr) {
        m_pReceiver->Stop();
    }
}

void TransformationControllerC::SetKeys()
{
    SetKey(F1, StringC(0, HT_Continue));
    // The key names what it switches to, not what is shown now.
    SetKey(F2, StringC(APP_ID, m_model.IsOn(M::MI_SHOW_PPM) ? K_FSL_FACTOR : K_FSL_PPM));
    const GUI::CtrlC* line = m_pDialog->GetCtrl(m_model.m_iFocusedLine);
    // The remembered line may have been hidden since by another method or coordinate type, so its
    // id alone is not enough.
    const bool takesPoint = IsCoordinate(m_model.m_iFocusedLine) && line != nullptr && !line->IsHidden();
    SetKey(F4, StringC(APP_ID, K_FSL_POINT));
    SetKey(F5, StringC(APP_ID, K_FSL_GNSS));
    // Removed keys would still reach their handlers.
    ShowKey(F4, takesPoint);
    ShowKey(F5, takesPoint && m_pReceiver != nullptr);
    RefreshKeys();
}

void TransformationControllerC::OnInitController()
{
    GControllerC::OnInitController();
    SetUserEventHandler(new GUI::UserEventHandlerC);
    // Set to zero first, so that an empty item does not leave the scale of an earlier visit in
    // place.
    m_model.m_dGroundScale = 0.0;
    m_model.GetItemVal(M::MI_GROUND_SCALE_FACTOR, m_model.m_dGroundScale);
    UpdateControlStates();
    if (m_pReceiver != nullptr) {
        // The observer is attached before the receiver starts, or a position reported right away
        // could be missed.
        m_receiverObserver.Attach(m_pReceiver->GetSubject());
        m_pReceiver->Start();
    }
    m_settingsObserver.Attach(&m_model.GetConfigModel()->m_changeSubject);
    m_settingsObserver.Attach(ABL::AppSystemInfoC::Instance()->GetSubject());
    // A typed scale is the user's own and is kept as it is, with only the shift worked out from
    // it. With the other methods the factors are derived again, as the stored ones may not suit
    // the present system or settings.
    if (m_model.GetChoice(M::MI_SCALE_METHOD) != M::SM_Entered) {
        m_calculation.CalculateScaleFactors();
    } else {
        m_model.m_dTypedScale = m_model.m_dGroundScale;
        m_calculation.CalculateGroundShift();
    }
}

void TransformationControllerC::UpdateControlStates()
{
    m_pDialog->ShowLines(m_model.GetConfigModel()->m_bShowCombinedScale);
    // Keys come after the lines, as SetKeys asks whether the focused line is hidden.
    SetKeys();
}

void TransformationControllerC::OnUserEvent(int event, int line)
{
    GControllerC::OnUserEvent(event, line);
    if (event != EV_Chosen && event != EV_Entered && event != EV_Ticked) {
        return;
    }
    switch (line) {
        case M::MI_SCALE_METHOD:
            // The result is not shown here: right after a change of method, a missing value is
            // normal.
            m_calculation.CalculateScaleFactors();
            UpdateControlStates();
            break;
        case M::MI_COORD_TYPE:
        case M::MI_SITE_COORD_TYPE:
        case M::MI_SHIFT_GROUND_COORD:
            // These choices affect only what is visible, so no number is calculated again.
            UpdateControlStates();
            break;
        case M::MI_GROUND_SCALE_FACTOR:
        case M::MI_GROUND_PPM_FACTOR:
        case M::MI_COMBINED_SCALE_FACTOR:
        case M::MI_COMBINED_PPM_FACTOR:
            // The four factors are brought into line with the edited one first, so that the shift
            // is calculated from matching values.
            m_calculation.SynchronizeFactors(line);
            m_calculation.CalculateGroundShift();  // gives the point in the other coordinates, too
            break;
        case M::MI_HOLD_LOCAL_SITE:
            m_calculation.CalculateGroundShift();
            UpdateControlStates();
            break;
        case M::MI_HOLD_SCALE_POINT:
        case M::MI_SITE_EASTING:
        case M::MI_SITE_NORTHING:
        case M::MI_SITE_LONGITUDE:
        case M::MI_SITE_LATITUDE:
            m_calculation.CalculateGroundShift();
            break;
        case M::MI_EASTING_OFFSET:
        case M::MI_NORTHING_OFFSET:
            // Listed so that an entered offset does not reach the default branch, where a
            // calculation would follow.
            break;
        default:
            // Covers the remaining inputs, such as the coordinates and heights of the scale point.
            if (event == EV_Entered) {
                m_calculation.CalculateScaleFactors();
            }
    }
}

void TransformationControllerC::Tell(const GroundScaleC::ResultT& result)
{
    // Only the first problem is told, in this order, as a missing value can be the cause of the
    // others. m_iMissing is the id of the line to fill in, and 0 means that none is missing.
    if (result.m_iMissing != 0) {
        GUI::ShowInfoText(GUI::GetMissingText(*m_pDialog->GetCtrl(result.m_iMissing)));
        m_pDialog->SetFocus(result.m_iMissing);
    } else if (result.m_bUseless) {
        GUI::Tell(9005, StringC(APP_ID, M_FSL_USELESS_SCALE));
        // Only one of the two lines is visible at a time, and the focus has to go to that one.
        m_pDialog->SetFocus(m_model.IsOn(M::MI_SHOW_PPM) ? M::MI_GROUND_PPM_FACTOR : M::MI_GROUND_SCALE_FACTOR);
    } else if (result.m_iConversionCode != 0) {
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(result.m_iConversionCode));
    }
}

void TransformationControllerC::OnF1Pressed()
{
    const GroundScaleC::ResultT result = m_calculation.CalculateScaleFactors();
    if (result.IsOk()) {
        Close(EC_KEY_CONT);
    } else {
        Tell(result);
    }
}

void TransformationControllerC::OnF2Pressed()
{
    VERIFY(m_model.SetItemVal(M::MI_SHOW_PPM, !m_model.IsOn(M::MI_SHOW_PPM)));
    UpdateControlStates();
}

void TransformationControllerC::OnF4Pressed()
{
    ABL::JobHelperC controlJob;
    ODM::DbDatabaseC* job = controlJob.Open(ABL::JobHelperC::JUT_DataJob);
    ODM::DbTransformationSetC system;
    if (!VERIFY(job != nullptr && !m_model.GetItemWStr(M::MI_COORD_SYSTEM).IsEmpty())) {
        return;
    }
    // Coordinates from a job with another system would not match the grid chosen here, so the
    // names have to be equal before the point list opens.
    if (!controlJob.GetJobTrfSet(system) || system.GetName() != m_model.GetItemWStr(M::MI_COORD_SYSTEM)) {
        GUI::Tell(9009, GUI::FormatText(APP_ID, M_FSL_OTHER_SYSTEM, controlJob.GetJobName()));
        return;
    }
    Open(CTL_ControlDataMng,
         std::make_unique<ABL::DataManagementControllerC>(job, std::make_unique<ABL::PointListIteratorC>(job)));
}

void TransformationControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (id == CTL_ControlDataMng && exitCode == EC_KEY_CONT) {
        try {
            const auto point =
                static_cast<ABL::DataManagementControllerC*>(GetController(id))->GetModel()->GetSelectedPoint();
            if (!point.IsNull()) {
                // Conversion errors from the job's own system end up in the handler below;
                // TakePosition deals with those of the new system itself.
                TakePosition(ToGeodetic(ABL::GetPlace(point), point.GetDatabase()));
            }
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
        } catch (const CVT::ErrorC& error) {
            GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
        }
    }
    GControllerC::OnActiveControllerClosed(id, exitCode);
    // Brings the user back to the line for which the point was fetched; 0 means that no line had
    // the focus.
    if (m_model.m_iFocusedLine != 0) {
        m_pDialog->SetFocus(m_model.m_iFocusedLine);
    }
}

void TransformationControllerC::OnGnssPosition(int a, int b)
{
    GnssPositionT received{SDI::PositionC(), GMAT::Now()};
    // Dropped before reading, so that a failed reading does not leave an old position behind for
    // F5.
    m_gnssPosition.reset();
    if (m_pReceiver->GetPosition(a, b, received.m_position)) {
        m_gnssPosition = received;
    }
}

void TransformationControllerC::OnF5Pressed()
{
    constexpr double oneDay = 1.0;
    // Times are counted in days: a position from 23 hours ago, about 0.96, is still taken, while
    // one from 25 hours ago, about 1.04, is refused.
    if (m_gnssPosition && GMAT::Now() - m_gnssPosition->m_dTime < oneDay) {
        TakePosition(m_gnssPosition->m_position);
    } else {
        GUI::ShowInfoText(StringC(APP_ID, I_FSL_NO_POSITION));
    }
}

/// Into the lines of the point that is being asked for.
void TransformationControllerC::TakePosition(const SDI::PositionC& position)
{
    const bool isSite = m_model.GetChoice(M::MI_SCALE_METHOD) == M::SM_Entered;
    const auto& items = isSite ? SITE_POINT : SCALE_POINT;
    const bool takesHeight = m_model.GetChoice(M::MI_SCALE_METHOD) == M::SM_PointHeight;
    try {
        // Both conversions are done before the first item is written, so an error cannot leave a
        // new grid point next to old geodetic values.
        const SDI::PositionC grid = m_calculation.ToGrid(position);
        const SDI::PositionC geodetic = m_calculation.ToGeodetic(position);
        m_model.SetReal(items[0], grid.GetNorthing());
        m_model.SetReal(items[1], grid.GetEasting());
        // In a geodetic position, northing is the latitude and easting the longitude, which fits
        // places 2 and 3 of the arrays.
        m_model.SetReal(items[2], geodetic.GetNorthing());
        m_model.SetReal(items[3], geodetic.GetEasting());
        if (takesHeight) {
            m_model.SetReal(M::MI_HEIGHT, grid.GetHeight());
        }
    } catch (const CVT::ErrorC& error) {
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
        // The old point is removed as well, or it would look like the one just chosen. Calculated
        // factors go with it, as they would belong to that old point; a typed scale does not
        // depend on the site point and stays.
        std::ranges::for_each(items, [this](auto item) { m_model.SetItemEmpty(item); });
        if (takesHeight) {
            m_model.SetItemEmpty(M::MI_HEIGHT);
        }
        if (!isSite) {
            std::ranges::for_each(FACTORS, [this](auto item) { m_model.SetItemEmpty(item); });
        }
        return;
    }
    if (!isSite) {
        m_calculation.CalculateScaleFactors();
    }
}

}  // namespace FSL
