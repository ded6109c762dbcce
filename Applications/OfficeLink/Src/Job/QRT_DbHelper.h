#pragma once

#include "API_String.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbTechnicalPoint.h"
#include "QRT_Model.h"

#include <optional>
#include <vector>

namespace SDI {
class PositionC;
}

namespace QRT {

/// An easting of the office program as the job has it, without the number of the zone.
double ToJobEasting(double easting);

/// What was measured there for the office program, the newest first: PU_Office with the total station, PU_Point with
/// the receiver.
std::vector<ODM::DbTechnicalPointRefC> FindMeasured(const ODM::DbAbstractPointRefC& id,
                                                    std::vector<ODM::DbTechnicalPointC::PurposeT> purposes);

/// All that the link reads and writes in jobs; each operation is one transaction in the measurement job. Eastings come
/// and go with the number of the zone before them where the job's projection has zones; the job stores them without.
class DbHelperC {
public:
    explicit DbHelperC(QuarrantModelC& model) : m_model(model) {}

    /// The model's current point with its code.
    /// @param synchronise leaves a point alone that is there already
    bool StorePoint(bool synchronise);
    /// In the job's own plane; nothing when the job does not know the point.
    std::optional<SDI::PositionC> GetGridPosition(const StringC& pointId) const;
    /// False when the job does not know the point; what it has no value for is undefined.
    bool GetPointCoordinates(const StringC& pointId, double& easting, double& northing, double& height) const;
    /// False when there is a point of the new name, or none that the office program may change.
    bool RenamePoint(const StringC& before, const StringC& after);
    /// 0 when there is none.
    unsigned GetPointObjectId(const StringC& pointId) const;
    /// The model's station set-up into the job and into force; false when nobody knows where the station is.
    bool SetInstrumentSetup();

    // Up to when the project file is known to the job.
    bool ReadJobUpdateTime();
    bool StoreJobUpdateTime();

private:
    bool StorePointRecord(const PointInfoC& point, bool synchronise);
    static void StorePointCoding(const PointInfoC& info, const ODM::DbTechnicalPointC& point);
    bool StoreStation(ODM::DbDatabaseC* job, const PointInfoC& info, ODM::DbTechnicalPointRefC& station);
    ODM::DbApplicationRefC GetApplicationRecord();

    QuarrantModelC& m_model;
};

}  // namespace QRT
