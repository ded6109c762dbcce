#pragma once

#include "ABL_JobHelper.h"
#include "GUI_LockSetupCmdExecute.h"
#include "GUI_ModelHandler.h"
#include "HRN_ItemIdGenerator.h"
#include "HRN_LevelPoint.h"
#include "HRN_StationBefore.h"
#include "ODM_StoreWhole.h"
#include "TBL_SurveyModel.h"

namespace TBL {
class StationSetupC;
}

namespace HRN {

class ConfigModelC;
class LineListIteratorC;
class PointListIteratorC;

/// The levelling line that is being measured and the station at which the surveyor stands. Every screen of the
/// application has it. What goes wrong in the job is told here, and the answer is false or nothing.
class ModelC : public TBL::SurveyModelC {
public:
    enum WelcomeChoiceT { WC_NewLine = 1, WC_ExistingLine = 2 };
    enum SightKindT { SK_None = 0, SK_Backsight = 1, SK_Foresight = 2, SK_Intermediate = 3 };
    enum LineEndChoiceT { LE_KeepPoints = 1, LE_DeleteLastStation = 2, LE_MeasureForesight = 3, LE_GoOnLater = 4 };

    ModelC();
    ~ModelC() override;

    ConfigModelC* GetConfigModel() const;
    void SetConfigModel(ConfigModelC* config);
    ABL::JobHelperC& GetMeasJobHelper() { return m_oMeasJobHelper; }
    ABL::JobHelperC& GetDataJobHelper() { return m_oDataJobHelper; }  ///< where known points come from
    ODM::DbDatabaseC* GetMeasJobDatabase() const { return m_oMeasJobHelper.GetDatabase(); }  ///< null when closed
    ODM::DbDatabaseC* GetDataJobDatabase() const { return m_oDataJobHelper.GetDatabase(); }  ///< the same

    /// Keeps all that the function writes into the measurement job, or nothing, and tells the user why.
    template <class StoreT>
    bool StoreInJob(StoreT store) const
    {
        return IsJobPresent() && ODM::StoreWhole(GetMeasJobDatabase(), "levelling", store);
    }

    // The lists belong to the model, so that the screens which show them may come and go. Null drops them.
    LineListIteratorC* GetLinesList() const { return m_pLineList.get(); }
    void SetLineList(std::shared_ptr<LineListIteratorC> list) { m_pLineList = std::move(list); }
    PointListIteratorC* GetPointList() const { return m_pPointList.get(); }
    void SetPointList(std::shared_ptr<PointListIteratorC> list) { m_pPointList = std::move(list); }

    // The current line.
    void SelectLine();  ///< that of the line list's current row
    ODM::DbApplicationRefC GetApplication() const { return m_application; }
    void SetApplication(const ODM::DbApplicationRefC& line);
    bool HasNoResults() const;  ///< needs its first backsight still
    bool EndLine();
    /// With all its sights, also one that lacks its foresight. The line is open again. Asks when another line begins at
    /// one of them.
    bool DeleteLastStation();

    // The first backsight of a new line.
    ODM::DbTechnicalPointRefC GetFirstBacksightPoint() const { return m_firstBacksight; }
    void SetFirstBacksightPoint(const ODM::DbTechnicalPointRefC& point) { m_firstBacksight = point; }
    // Points of the measurement job, made when it lacks them. Null when the user keeps the position that is there.
    ODM::DbTechnicalPointRefC CreateKnownHeightPoint(const StringC& pointId, double elevation);
    ODM::DbTechnicalPointRefC CopyControlPoint(const ODM::DbTechnicalPointRefC& controlPoint);
    bool BeginLineAt(const ODM::DbTechnicalPointRefC& firstBacksight);

    // The station.
    void ResetSights();
    /// Its backsight is the last foresight of the line, or the first backsight. A station that was left without its
    /// foresight keeps its sights, and the new one begins at the same backsight: the instrument may have been moved.
    /// Sights that a power cut has left open are there again. False when there is no backsight with a height.
    bool StartStation();
    /// The instrument still stands where a stored backsight was measured, and its foresight comes from there.
    void ReturnToStation();
    void LeaveStation();  ///< it was carried away, and the sights are given up
    /// The one before has lost its foresight.
    bool IsStationMeasuredAgain() const { return m_station.m_bMeasuredAgain; }
    LevelPointC& GetBacksightPoint() { return m_station.m_oBacksightPoint; }
    LevelPointC& GetForesightPoint() { return m_station.m_oForesightPoint; }
    LevelPointC& GetIntermediateSightPoint() { return m_station.m_oIntermediatePoint; }
    LevelPointC& GetCurrentSightPoint();
    SightKindT GetSightKind() const { return m_sightKind; }
    void SetSightKind(SightKindT kind) { m_sightKind = kind; }
    static bool IsMotorised();  ///< the instrument that is on now
    /// For the second face of a sight.
    bool TurnsFaceByItself() const;
    double GetInstrumentElevation() const { return m_station.m_dInstrumentElevation; }
    /// Station and backsight are in the job already, the foresight isn't.
    bool HasIntermediateResults() const;
    /// Something is measured and not stored.
    bool HasOpenSights() const;
    /// Those on the screen outlast the program, until they are stored or given up.
    void KeepSights();

    /// Takes the instrument's measurement into the current sight; false when there was nothing to measure.
    bool ComputeSight();
    void UpdateHeights();
    /// Between the two faces, when it is beyond the limit.
    std::optional<double> FindFaceDifference(const LevelPointC& sight) const;
    /// False when the faces differ too much and the user doesn't accept it.
    bool CheckFaceDifference(LevelPointC& sight) const;

    // All or nothing. The sights stay until they are reset, so that the user can measure again.
    bool StoreForesight();  ///< with station and backsight, unless an intermediate sight brought them
    bool StoreIntermediateSight();

    void ResumeStation();  ///< the job's last one, when the instrument has none
    StationBeforeC& GetStationBefore() { return m_stationBefore; }

    // Help with points.
    bool PointExists(const StringC& pointId) const;
    /// As it is there when a point has this id in other letters; else as it was typed.
    StringC GetSpelling(const StringC& pointId) const;
    /// The known point of this id, else of one in other letters: from the job, with which the line began, before that
    /// of the job with the known points.
    ODM::DbTechnicalPointRefC FindBenchMark(const StringC& pointId) const;
    /// The same for a line that begins there: where no height is known, what was levelled last, else measured there.
    /// Null without a height.
    ODM::DbTechnicalPointRefC FindStart(const StringC& pointId) const;
    /// In the job's grid, or a height alone. Nothing, and the user is told, for a point without a height.
    std::optional<SDI::PositionC> GetPointGridPosition(const ODM::DbTechnicalPointRefC& point) const;
    /// What was levelled at a point, and how far that is off when the height of the point is known.
    StringC DescribeElevation(const StringC& pointId, double elevation) const;
    /// The same for the last foresight of a line; empty before there is one.
    StringC DescribeLineEnd(const ODM::DbApplicationRefC& line) const;
    /// Another height that the job with the known points has for this one, corrected since it was copied; else empty.
    StringC DescribeLentHeight(const ODM::DbTechnicalPointRefC& known) const;
    StringC GetLastForesightId() const;  ///< empty before there is one

    // What screens hand each other.
    WelcomeChoiceT GetWelcomeChoice() const { return m_welcomeChoice; }
    void SetWelcomeChoice(WelcomeChoiceT choice) { m_welcomeChoice = choice; }
    LineEndChoiceT GetLineEndChoice() const { return m_lineEndChoice; }
    void SetLineEndChoice(LineEndChoiceT choice) { m_lineEndChoice = choice; }
    StringC& GetLastCode() { return m_strLastCode; }  ///< offered for the next point

    /// What outlasts the program.
    struct SessionT {
        StringC m_strLineId;
        short m_nExportFormat = 0;  ///< 0 text, 1 LandXML
        short m_nExportDevice = static_cast<short>(ABL::AppSystemInfoC::GetDefaultDevice());
        short m_nExportFolder = 0;
        bool m_bExportAllLines = false;

        template <class VisitT>
        bool Visit(VisitT visit)
        {
            return visit(m_strLineId) && visit(m_nExportFormat) && visit(m_nExportDevice) && visit(m_nExportFolder) &&
                   visit(m_bExportAllLines);
        }
    };
    SessionT m_session;

private:
    struct StationT {
        LevelPointC m_oBacksightPoint;
        LevelPointC m_oForesightPoint;
        LevelPointC m_oIntermediatePoint;
        ODM::DbTechnicalPointRefC m_refBacksight;  ///< the record with the height from which it counts
        StringC m_strKeptSights;                   ///< as the job has them
        ItemIdGeneratorC m_idGenerator;
        StringC m_strStationId;
        ODM::DbTechnicalPointRefC m_refStationPoint;
        double m_dInstrumentElevation = 0.0;
        bool m_bMeasuredAgain = false;
    };

    bool IsJobPresent() const;
    static ODM::DbPointResultRefC FindLastTurningPoint(const ODM::DbApplicationRefC& line);
    bool TakeBacksight();
    double GetRefraction() const;
    StringC PackSights() const;
    void WriteSights();  ///< inside a transaction
    bool TakeUpSights(const ODM::DbPointResultRefC& storedBacksight);
    ODM::DbTechnicalPointRefC FindKnownPoint(const StringC& pointId) const;
    ODM::DbTechnicalPointRefC FindLentPoint(const StringC& pointId) const;
    ODM::DbTechnicalPointRefC StoreKnownPoint(const StringC& pointId, const ODM::DbTechnicalPointRefC& known,
                                              SDI::PositionC position);
    bool CreateNextStationId();
    bool StoreSights(LevelPointC& sight, void (ModelC::*store)());
    void PutInForce(const ODM::DbOPTInstrumentSetupRefC& station);
    bool IsCarriedOn() const;

    // Inside the transaction of StoreSights. They throw what the job throws.
    bool StoreBacksight(TBL::StationSetupC& setup);
    void AddForesight();
    void AddIntermediateSight();
    void StoreSight(LevelPointC& sight, const char* role);
    void CreateStationPoint(double easting);
    bool SetInstrumentStation(TBL::StationSetupC& setup);
    ODM::DbTechnicalPointRefC CreatePoint(const StringC& pointId, const SDI::PositionC& position);
    ODM::DbTechnicalPointRefC CreateHeightPoint(const StringC& pointId, double height);
    ODM::DbOPTMeasurementRefC CreateMeasurementRecord(const TPI::MeasDataC& measurement,
                                                      const ODM::DbTechnicalPointRefC& target);

    void LockSetup() { m_setupLock.emplace(); }
    void UnlockSetup() { m_setupLock.reset(); }

    GUI::ModelHandlerC m_pConfigModel;
    ABL::JobHelperC m_oMeasJobHelper;
    ABL::JobHelperC m_oDataJobHelper;
    std::shared_ptr<LineListIteratorC> m_pLineList;
    std::shared_ptr<PointListIteratorC> m_pPointList;

    ODM::DbApplicationRefC m_application;
    ODM::DbTechnicalPointRefC m_firstBacksight;

    SightKindT m_sightKind = SK_None;
    StationT m_station;
    StationBeforeC m_stationBefore;

    WelcomeChoiceT m_welcomeChoice = WC_NewLine;
    LineEndChoiceT m_lineEndChoice = LE_KeepPoints;
    StringC m_strLastCode;
    std::optional<GUI::LockSetupCmdExecuteC> m_setupLock;
};

}  // namespace HRN
