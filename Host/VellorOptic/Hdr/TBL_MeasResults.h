#pragma once

#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "API_Export.h"
#include "GUI_ModelHandler.h"
#include "OBS_Command.h"
#include "ODM_DbApplication.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTransaction.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace TBL {

/// In the job's grid, where the points of both sensors meet; as it is when that can't be.
VELLOR_EXPORT SDI::PositionC ToGrid(SDI::PositionC position);

/// What the next point is stored under, and what was stored last; serves total station and receiver. A store is one
/// transaction with measurement, point, result and mean: true means committed, false means that nothing stays.
class VELLOR_EXPORT MeasResultsC : public OBS::CommandC, public GUI::ModelHandlerC {
public:
    MeasResultsC();
    ~MeasResultsC() override;

    /// Source code in the stored position.
    void SetSource(int code) { m_iSource = code; }
    /// The record of this name, kind and application in the measurement job, made when missing, committed. Null without
    /// a job, and while its card is out: then the next point that is stored gets it.
    ODM::DbApplicationRefC GetApplicationRecord(const StringC& name, int kind, int applicationId, unsigned version);
    /// Always a new one.
    static ODM::DbApplicationRefC CreateApplicationRecord(const StringC& name, int kind, int applicationId,
                                                          unsigned version);

    /// The record to which stored points belong.
    void SetApplication(const ODM::DbApplicationRefC& application) { m_application = application; }
    ODM::DbApplicationRefC GetApplication() const { return m_application; }
    /// Tries once more when the job could not give the record that the application asked for. False when it still
    /// can't, which the user was told.
    bool ReachApplication();
    void SetOption(int, int = 0) {}
    /// Time of the next point; else the present one.
    void SetTime(double dateTime) { m_time = dateTime; }

    /// Makes measurement and point in an open transaction, so that a task can hang its own result on them. When true,
    /// Complete or Abort has to follow. First it asks when the id was measured at another place before; what is stored
    /// then is what was measured when it asked.
    bool Check();
    bool Complete();
    void Abort();
    /// The user has answered "No" to a question about the point, that of Check or the application's own.
    virtual void OnRefused() {}
    /// Both in one.
    bool Store();
    /// The point with the application's own records, which can't know its mean yet; all or nothing. False when nothing
    /// stays: the function answered false, or the job failed, which the user was told.
    bool StoreWith(const std::function<bool(const ODM::DbTechnicalPointRefC& stored)>& addRecords);
    /// After each store: reports the mean, which may open a screen.
    void Finish();
    /// Off for who measures the same points for years, or when nobody is there to answer: their mean says nothing, and
    /// reads all of them for each new one.
    void SetAveraging(bool on) { m_bAveraging = m_bAsking = on; }
    /// The question alone, for what has no mean and must not get the id of another place all the same.
    void SetAsking(bool on) { m_bAsking = on; }

    /// Points that the next one isn't compared with, though they have its id. It takes the place of those among them
    /// that were measured: they are hidden.
    /// @param better gives way only after a question
    void SetReplaced(std::vector<ODM::DbTechnicalPointRefC> points, const ODM::DbTechnicalPointRefC& better = {})
    {
        m_replaced = std::move(points);
        m_better = better;
    }

    /// The measurement itself; with those before it, ABL::FindPlaceOfRow says where the point is. Null when nothing was
    /// stored.
    ODM::DbTechnicalPointRefC GetStoredPoint() const { return m_point; }
    ODM::DbPointResultRefC GetPointResultRef() const { return m_pointResult; }
    /// A notice that never blocks.
    bool ShowPointStoreMessage();

    /// The point has been measured before, and is at the mean now.
    bool TakesPartInAveraging() const { return m_mean.m_iMeasurements > 1; }
    int GetAveragingMode() const { return 1; }
    /// A measurement lies more than 0.05 m in plan or height off the mean, which the user has agreed to.
    bool IsAveragingWanted() const { return m_mean.m_dFarthest > ABL::FAR_FROM_MEAN; }
    /// 0 measurements of the point, 1 those in the mean.
    int GetAveragingCount(int index) const { return index == 0 ? m_mean.m_iMeasurements : m_mean.m_iInMean; }
    ODM::DbTechnicalPointRefC GetAveragedPoint() const { return m_mean.m_record; }

    /// Sends the current measurement through port 0; true when it went out whole.
    virtual bool WriteKvtOutput();

    /// Called by Finish when the point takes part in averaging.
    void SetAveragingReporter(std::function<void()> reporter) { m_reportAveraging = std::move(reporter); }

protected:
    /// Writes what the instrument has measured by now, as a record of the new point. Base: a total station's.
    using WriterT = std::function<void(const ODM::DbTechnicalPointRefC& point)>;
    virtual WriterT TakeMeasurement();

private:
    struct WantedT {
        StringC m_strName;
        int m_iKind, m_iApplicationId;
        unsigned m_uVersion;
    };

    bool ConfirmPlace(const SDI::PositionC& position);
    void StorePoint(ODM::DbDatabaseC* job, SDI::PositionC position);
    void StoreMean();

    int m_iSource = 0;
    ODM::DbApplicationRefC m_application;
    std::optional<WantedT> m_missing;  ///< what the application asked for and the job could not give
    std::optional<double> m_time;
    std::unique_ptr<ODM::DbTransactionC> m_pTransaction;  ///< between Check and Complete
    bool m_bInModel = false;  ///< the survey model names the point, which is not committed yet
    ODM::DbTechnicalPointRefC m_point;
    ODM::DbPointResultRefC m_pointResult;
    std::vector<ODM::DbTechnicalPointRefC> m_replaced;
    ODM::DbTechnicalPointRefC m_better;
    bool m_bAveraging = true;
    bool m_bAsking = true;  ///< when the id was measured at another place before
    ABL::PointMeanT m_mean;
    std::function<void()> m_reportAveraging;
};

}  // namespace TBL
