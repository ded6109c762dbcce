#pragma once

#include "ODM_DbApplication.h"
#include "ODM_DbImgImage.h"
#include "ODM_DbOPTInstrumentSetup.h"
#include "ODM_DbTechnicalPoint.h"
#include "SDI_OPTMeasData.h"
#include "SDI_Position.h"

#include <memory>
#include <vector>

namespace PWZ {

class DbImageCollection;
class Resection;
class ResectionResultsModel;
class ResectionTarget;

/// Writes one resection into a job, with all that was measured for it. Runs inside the transaction of its caller: on
/// false, and when the database throws, nothing may stay.
class DbManager {
public:
    DbManager(ResectionResultsModel& model, ODM::DbDatabaseC& job);
    virtual ~DbManager() = default;

    void UpdateInstrumentAndCalibration();
    /// The instrument's correction in force.
    bool StoreCorrection();
    /// Once only.
    bool Store();
    /// The targets forget the records of a store that was undone.
    void RestoreTargets();
    /// The job has another station of this id, or a point that is elsewhere: whoever looks for it would find this one.
    static bool IsTakenForStation(ODM::DbDatabaseC* job, const StringC& id, const SDI::PositionC& station);

private:
    struct PointsT {
        std::shared_ptr<ResectionTarget> m_pTarget;
        StringC m_strId;
        ODM::DbTechnicalPointRefC m_source;
        ODM::DbTechnicalPointRefC m_computed;
    };

    bool CreateApplication();
    bool CreateTargetSourcePoints();
    ODM::DbTechnicalPointRefC FindCopy(StringC& id, const ODM::DbTechnicalPointRefC& known) const;
    bool CreateStationPoint();
    bool CreateInstrumentSetup();
    bool CreateTargetPoints();
    bool CreateMeasurements();
    bool CreatePointResults();
    bool StoreSetupResult();
    bool CreateImages();

    StringC GetFreeStationId(const StringC& id) const;
    StringC FormatFreeId(const StringC& id, int number) const;
    ODM::DbTechnicalPointRefC CreateTechnicalPoint(const StringC& id, const SDI::PositionC& position);
    /// In the station's scale.
    SDI::OPTMeasDataC GetScaledMeasurement(const ResectionTarget& target) const;
    double AdjustHz(double hz) const;
    void AttachImages(const DbImageCollection& images, const ODM::DbTechnicalPointRefC& point);
    void MarkPosition(SDI::PositionC& position, int coordinateClass) const;

    ResectionResultsModel& m_model;
    Resection& m_resection;
    ODM::DbDatabaseC& m_job;
    int m_iCoordinateSource;
    std::vector<PointsT> m_pointsBefore;
    ODM::DbApplicationRefC m_refApplication;
    ODM::DbTechnicalPointRefC m_refStationTechPoint;
    ODM::DbOPTInstrumentSetupRefC m_refInstrumentSetup;
};

}  // namespace PWZ
