/*
 * Puts an instrument on a known point: Set() brings the station into grid coordinates, derives the
 * orientation from azimuth and backsight, records the setup in the job and finally activates it on
 * the instrument. The setters have to run before it, and ShowFailure() shows what the last Set()
 * left in m_strFailure. The setup helper further down switches the instrument to prism measurement
 * for this work and back again afterwards, through one shared TPI::BorrowedC.
 */
#include "TBL_StationSetup.h"

#include "API_HostTexts.h"
#include "CVT_Converter.h"
#include "GMAT_Constants.h"
#include "GMAT_DateTime.h"
#include "GUI_Message.h"
#include "MAT_Angle.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbTransaction.h"
#include "SDI_Position.h"
#include "TBL_OptJobContext.h"
#include "TPI_Borrowed.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_MeasData.h"

namespace TBL {
namespace {

/// Where the instrument stands in the job's system; false without plan coordinates.
bool GetGridPosition(const ODM::DbTechnicalPointRefC& station, SDI::PositionC& position)
{
    position = station->GetPosition();
    if (position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Grid) {
        try {
            CVT::ConverterC().Convert(position);
        } catch (const CVT::ErrorC&) {
            return false;
        }
    }
    return !position.GetCoordinates().IsEmpty();
}

}  // namespace

void StationSetupC::SetStation(const ODM::DbPointResultRefC& station)
{
    m_station = station.IsNull() ? ODM::DbTechnicalPointRefC() : station->GetTechnicalPoint();
}

bool StationSetupC::Set()
{
    // Holds for the early return below; later failures replace it, and only a complete run clears
    // it.
    m_strFailure = StringC(0, HT_NoStationComputed);
    SDI::PositionC position;
    if (m_station.IsNull() || !GetGridPosition(m_station, position)) {
        return false;
    }
    TPI::InstrumentSetupC before;
    before.Get();

    // The backsight was read in the orientation before.
    const bool isInFace2 = m_backsight.GetFaceKind() == SDI::OPTMeasDataC::FK_Face2;
    // Hz was read with the former orientation in it, so that one is added back. With an azimuth of
    // 1.5, Hz 0.8 and a former orientation of 0.2 the result is 0.9; in face 2 the same target
    // reads 0.8 + PI, and the added PI gives 0.9 again.
    double orientation = m_dAzimuth - m_backsight.GetHz() + (isInFace2 ? GMAT::PI : 0.0) + before.GetOrientation();
    MAT::AdjustAngle(orientation);
    TPI::InstrumentSetupC setup;
    setup.SetSetupStatus(SDI::OPTSetupDataC::ISS_Set);
    setup.SetStationId(m_station->GetName());
    setup.SetStationPosition(position);
    setup.SetInstrumentHeight(m_fInstrumentHeight);
    setup.SetInstrHeightSource(SDI::OPTMeasDataC::DS_UserSpecified);
    setup.SetOrientation(orientation);
    setup.SetMethod(m_strBacksightId.IsEmpty() ? SDI::OPTSetupDataC::SM_KnownAzimuth
                                               : SDI::OPTSetupDataC::SM_KnownBacksight);
    setup.SetTime(GMAT::Now());

    ODM::DbDatabaseC* const job = m_station.GetDatabase();
    OptJobContextC* const context = OptJobContextC::Get(job);
    ODM::DbTransactionC transaction(job);
    try {
        transaction.Begin();
        const auto record = ODM::DbOPTInstrumentSetupC::Create(m_station, setup, context->GetInstrument());
        const auto backsight = ODM::DbTechnicalPointC::Find(job, m_strBacksightId);
        if (!m_strBacksightId.IsEmpty() && !backsight.IsNull()) {
            record->SetBacksightPoint(backsight);
        }
        context->SetSetup(record);
        transaction.Commit();
        // Last, so that the instrument never has a station that the job lacks.
        if (!setup.Activate()) {
            // The commit is done, so the transaction can no longer undo the record; it has to be
            // deleted by itself.
            record->Delete();
            m_strFailure = StringC(0, HT_NotAvailable);
            return false;
        }
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error, 0);
        m_strFailure = StringC(error.what());
        return false;
    }
    m_strFailure = StringC();
    return true;
}

void StationSetupC::ShowFailure()
{
    if (!m_strFailure.IsEmpty()) {
        GUI::ShowMessageBox(0, HT_NoStationComputed, m_strFailure);
    }
}

namespace STP {
namespace {

TPI::BorrowedC& SurveyConfig()
{
    static auto& config = *new TPI::BorrowedC(TPI::BorrowedC::BS_Configuration);
    return config;
}

}  // namespace

bool SetupHelperC::ActivateSetupMeasConfig()
{
    TPI::MeasDataC config;
    if (!config.Get()) {
        return false;
    }
    // Has to precede Activate(), which overwrites the configuration that is to be kept. A second
    // call before the give-back still leaves the user's first configuration to return to.
    SurveyConfig().Borrow();
    config.SetEDMKind(SDI::OPTMeasDataC::EK_IR);
    config.SetEDMMode(SDI::OPTMeasDataC::EM_Standard);
    config.SetATRMode(SDI::OPTMeasDataC::AM_On);
    return config.Activate();
}

void SetupHelperC::ActivateSurveyConfig()
{
    SurveyConfig().GiveBack();
}

}  // namespace STP
}  // namespace TBL
