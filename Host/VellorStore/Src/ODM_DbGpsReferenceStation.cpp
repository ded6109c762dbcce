/*
 * Creates GPS reference stations as records that hold an antenna height and a reference to their
 * point.
 */
#include "ODM_DbGpsReferenceStation.h"

#include "ODM_DbRecord.h"

namespace ODM {

DbGpsReferenceStationRefC DbGpsReferenceStationC::Create(const DbTechnicalPointC& point, float antennaHeight)
{
    // The record and its two fields form one step, so Commit comes only after both are written.
    DbStepC step;
    DbGpsReferenceStationRefC station(point.GetDatabase(),
                                      InsertRecord(point.GetDatabase(), DK_ReferenceStation, StringC()));
    station.SetValue(".AntennaHeight", antennaHeight);
    station.SetReference(".TechnicalPoint", point, API::VT_Point);
    step.Commit();
    return station;
}

DbTechnicalPointRefC DbGpsReferenceStationC::GetTechnicalPoint() const
{
    return {GetDatabase(), GetReference(".TechnicalPoint")};
}

}  // namespace ODM
