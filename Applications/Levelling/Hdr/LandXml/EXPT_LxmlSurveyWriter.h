#pragma once

#include "EXPT_LxmlWriter.h"
#include "ODM_DbGpsReferenceStation.h"
#include "ODM_DbOPTMeasurement.h"

namespace EXPT {

/// Writes what total stations and GNSS receivers measured. Observations belong into an InstrumentSetup element.
class LxmlSurveyWriterC : public LxmlWriterC {
public:
    using LxmlWriterC::LxmlWriterC;

    /// Behind the Backsight that it is, for the measurements of a station setup.
    void WriteTagRawObservation(const ODM::DbOPTMeasurementRefC& measurement, unsigned calibrationId);

    void WriteTagEquipmentGps(const ODM::DbInstrumentRefC& receiver);
    void WriteTagEquipmentGpsUnknown(const char* id);
    void WriteTagGPSSetup(const ODM::DbGpsReferenceStationRefC& station);
    /// @param receiverId number of the Equipment in the same survey, 0 for the unknown "GPS_0"
    void WriteTagGPSRoverSetup(const ODM::DbTechnicalPointRefC& point, unsigned receiverId);
    /// From the reference station; nothing for a point that knows none.
    void WriteTagGPSVector(const ODM::DbTechnicalPointRefC& point);

private:
    void WriteTagBacksight(const SDI::OPTMeasDataC& data, const StringC& setupId,
                           const ODM::DbTechnicalPointRefC& backsight);
    void WriteTagPoint(const char* element, const ODM::DbTechnicalPointRefC& record);
    void WriteFeatureObservationInfo(const ODM::DbOPTMeasurementRefC& measurement, const SDI::OPTMeasDataC& data);
    void WriteTagGPSPosition(const ODM::DbTechnicalPointRefC& record, bool withQuality);
    void WriteQuality(const ODM::DbTechnicalPointRefC& record);
};

/// All that were measured with a receiver and not deleted.
std::vector<ODM::DbTechnicalPointRefC> FindGnssPoints(ODM::DbDatabaseC* job);

}  // namespace EXPT
