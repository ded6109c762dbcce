/*
 * Supplies the job records that a stored measurement refers to: instrument, calibration,
 * correction and setup. The getters for instrument, calibration and setup compare what the
 * instrument reports with what the job holds, and create a record when the two differ. GetSetup
 * builds on the others, as a new setup needs a station point and the instrument record. Records
 * made in a transaction may be undone, so cached references are tested with IsInDB before they are
 * used again.
 */
#include "TBL_OptJobContext.h"

#include "ABL_PointPlace.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbOPTCalibration.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbTransaction.h"
#include "SDI_Position.h"
#include "TPI_Calibration.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_InstrumentSetup.h"

#include <algorithm>
#include <map>

namespace TBL {
namespace {

/// The station as a point of the job.
ODM::DbTechnicalPointRefC GetStation(ODM::DbDatabaseC* job, const SDI::OPTSetupDataC& setup)
{
    const auto known = ODM::DbTechnicalPointC::Find(job, setup.GetStationId(), SDI::PositionC::CCF_Reference);
    // A known point is reused just when its reference position is exactly the same; otherwise the
    // same id gets a further position, and the old one stays for the setups that use it.
    if (!known.IsNull() && known->GetPosition() == setup.GetStationPosition()) {
        return known;
    }
    return CreateStation(job, setup.GetStationId(), setup.GetStationPosition());
}

bool IsSameSetup(const SDI::OPTSetupDataC& a, const SDI::OPTSetupDataC& b)
{
    // Compared without tolerance: an instrument height changed from 1.600 to 1.605 makes a new
    // setup.
    return a.GetStationId() == b.GetStationId() && a.GetStationPosition() == b.GetStationPosition() &&
           a.GetOrientation() == b.GetOrientation() && a.GetInstrumentHeight() == b.GetInstrumentHeight();
}

bool IsSameCalibration(const SDI::OPTCalibrationC& a, const SDI::OPTCalibrationC& b)
{
    using DataT = SDI::OPTCalibrationC;
    // A value missing from this table could change without a new calibration record being made, so
    // a new getter has to be entered here as well.
    constexpr double (DataT::*values[])() const = {
        &DataT::GetCompensatorLengthIndex,
        &DataT::GetCompensatorCrossIndex,
        &DataT::GetVerticalIndex,
        &DataT::GetHzCollimation,
        &DataT::GetTiltingAxis,
        &DataT::GetATRHz,
        &DataT::GetATRV,
        &DataT::GetCameraHz,
        &DataT::GetCameraV,
    };
    return std::ranges::all_of(values, [&](auto value) { return (a.*value)() == (b.*value)(); });
}

}  // namespace

ODM::DbTechnicalPointRefC CreateStation(ODM::DbDatabaseC* job, const StringC& id, SDI::PositionC position,
                                        const ODM::DbApplicationC& application)
{
    auto point = ODM::DbAbstractPointC::Find(job, id);
    if (point.IsNull()) {
        point = ODM::DbAbstractPointC::Create(job, id);
    }
    // The position was passed by value, so the caller's keeps its own class.
    position.SetCoordinateClass(SDI::PositionC::CC_Reference);
    const auto station = ODM::DbTechnicalPointC::Create(job, point, position, application);
    if (!ABL::FindLastMeasurement(point).IsNull()) {
        station->SetStatus(ODM::DbTechnicalPointC::TS_OwnCode, 0);
    }
    return station;
}

OptJobContextC* OptJobContextC::Get(ODM::DbDatabaseC* job)
{
    // By the file, because another job may get the memory of one that was closed.
    static auto& contexts = *new std::map<StringC, OptJobContextC>;
    const auto [place, isNew] = contexts.try_emplace(job->GetPath(), OptJobContextC(job));
    // The same file was opened again as another database object. The cached references belong to
    // the old one and are dropped with it. Pointers to the entry stay valid, as a map does not
    // move its elements.
    if (place->second.m_pJob != job) {
        place->second = OptJobContextC(job);
    }
    return &place->second;
}

void OptJobContextC::SetInstrument(const TPI::InstrumentInfoC& instrument)
{
    const std::string serialNumber = instrument.GetSerialNumber().ToUtf8();
    for (auto known = ODM::DbInstrumentExtentC(m_pJob).Query(); !known.IsAtEnd(); known.Next()) {
        // Name and serial number must both agree, so two instruments of the same type get a record
        // each.
        if (known.Get()->GetName() == instrument.GetName() && serialNumber == known.Get()->GetSerialNumber()) {
            m_instrument = known.Get();
            return;
        }
    }
    m_instrument = ODM::DbInstrumentC::Create(m_pJob, instrument.GetName());
    m_instrument->SetSerialNumber(serialNumber.c_str());
}

void OptJobContextC::SetCalibration(const TPI::CalibrationC& calibration)
{
    const ODM::DbInstrumentRefC instrument = GetInstrument();
    const auto newest = ODM::DbOPTCalibrationExtentC(m_pJob).Query(nullptr, ODM::NEWEST_FIRST);
    // Just the newest record is compared. Calibrations A, B and A again therefore give three
    // records, which keeps their order in time.
    if (!newest.IsAtEnd() && newest.Get()->GetInstrument() == instrument &&
        IsSameCalibration(newest.Get()->GetCalibration(), calibration)) {
        m_calibration = newest.Get();
    } else {
        m_calibration = ODM::DbOPTCalibrationC::Create(instrument, calibration);
    }
}

void OptJobContextC::SetSetup(const ODM::DbOPTInstrumentSetupRefC& setup)
{
    // Those before are needed only as long as this one can be undone.
    if (ODM::DbTransactionC::Current() == nullptr) {
        m_setups.clear();
    }
    // Within a transaction the list grows: after A, a new B gives A, B. If B is undone, GetSetup
    // takes it off and finds A again.
    m_setups.push_back(setup);
}

ODM::DbInstrumentRefC OptJobContextC::GetInstrument()
{
    TPI::InstrumentInfoC instrument;
    // If the instrument cannot be read, the cached record serves on. Should that be gone from the
    // database as well, one is found or created from the data as it stands.
    if (instrument.Get() || !m_instrument.IsInDB()) {
        SetInstrument(instrument);
    }
    return m_instrument;
}

ODM::DbOPTCalibrationRefC OptJobContextC::GetCalibration()
{
    TPI::CalibrationC calibration;
    if (calibration.Get() || !m_calibration.IsInDB()) {
        SetCalibration(calibration);
    }
    return m_calibration;
}

ODM::DbOPTCorrectionRefC OptJobContextC::GetCorrection()
{
    // The job's newest correction takes precedence; the instrument is asked just for a job that
    // has none.
    if (const auto newest = ODM::DbOPTCorrectionExtentC(m_pJob).Query(nullptr, ODM::NEWEST_FIRST); !newest.IsAtEnd()) {
        return newest.Get();
    }
    TPI::CorrectionC correction;
    correction.Get();
    return ODM::DbOPTCorrectionC::Create(m_pJob, correction);
}

ODM::DbOPTInstrumentSetupRefC OptJobContextC::GetSetup()
{
    // Setups whose transaction was undone are no longer in the database and are taken off until a
    // valid one is on top.
    while (!m_setups.empty() && !m_setups.back().IsInDB()) {
        m_setups.pop_back();
    }
    if (m_setups.empty()) {
        const auto newest = ODM::DbOPTInstrumentSetupExtentC(m_pJob).Query(nullptr, ODM::NEWEST_FIRST);
        // A job without setups gets a null reference, so that back() below has an element to
        // return.
        m_setups.push_back(newest.IsAtEnd() ? ODM::DbOPTInstrumentSetupRefC() : newest.Get());
    }
    const ODM::DbOPTInstrumentSetupRefC current = m_setups.back();
    TPI::InstrumentSetupC inForce;
    // Without a station in the instrument there is nothing to compare, and the job's last setup is
    // returned, which may be null.
    if (!inForce.Get() || inForce.GetStationId().IsEmpty()) {
        return current;
    }
    if (current.IsNull() || !IsSameSetup(current->GetSetupData(), inForce)) {
        SetSetup(ODM::DbOPTInstrumentSetupC::Create(GetStation(m_pJob, inForce), inForce, GetInstrument()));
    }
    // Read from the list again, since SetSetup may have put a new setup on top.
    return m_setups.back();
}

}  // namespace TBL
