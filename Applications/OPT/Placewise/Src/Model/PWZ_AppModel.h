#pragma once

#include "PWZ_AppConfigModel.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "PWZ_ResectionTarget.h"
#include "PWZ_TechnicalPointSearcher.h"
#include "TPI_Borrowed.h"

#include <memory>
#include <span>
#include <vector>

namespace PWZ {

/// One run: the prisms measured so far, the known points on which they stand, and the station that follows.
///
/// Measured is from the station in force. An instrument without one gets a makeshift station for the time of the run.
class AppModel : public ResectionResultsModel {
public:
    enum ItemT { MI_ControJob = 23, MI_UseSameReflectorDataForNextTarget = 24 };
    using ReflectorT = std::shared_ptr<ResectionTarget>;

    AppModel();

    AppConfigModel* GetConfigModel() const { return static_cast<AppConfigModel*>(m_config.GetModel()); }
    bool GetUseSameReflectorData() const;
    void ResetUseSameReflectorData();

    /// Numbers it.
    void AddReflector(const ReflectorT& reflector);
    /// The prisms of a run that a power cut has ended count again once one of them is measured anew: then the
    /// instrument still stands where it did. Tells how many come with this one.
    int TakeUpReflectors(const ReflectorT& again);
    void ReplaceReflector(const ReflectorT& former, const ReflectorT& again);
    /// With its pictures.
    void RemoveLastReflector();
    int GetReflectorCount() const { return static_cast<int>(m_reflectors.size()); }
    const std::vector<ReflectorT>& GetReflectors() const { return m_reflectors; }
    /// The pictures of the targets belong to a stored station, whatever happens to the reflectors; the others go.
    void KeepImages();
    /// What was measured for this station is no longer needed.
    void Discard();

    // Two measurements of one prism, whatever point id they have.
    bool IsNearFirstReflector(const SDI::OPTMeasDataC& measurement) const;
    bool IsReflectorAlreadyMeasured(const SDI::OPTMeasDataC& measurement) const;
    /// The same prism with another height, of another type, or, where it fitted no point, moved by some centimetres:
    /// only one of both can be right. Null without.
    ReflectorT FindCorrected(const SDI::OPTMeasDataC& measurement) const;
    /// Seen from the first; null without any.
    ReflectorT GetReflectorFarthestClockwise() const;

    /// Why a job without points to compare the prisms with is refused.
    StringC ExplainNoPoints(ODM::DbDatabaseC* job) const;
    void LocateReflectors(ODM::DbDatabaseC* job, GUIEx::ProgressDialog& progress);
    const TechnicalPointSearcher& GetSearcher() const { return m_searcher; }
    /// Other points count since the reflectors were located.
    bool IsFilterChanged() const;
    /// Two that differ in height, or three.
    bool HasEnoughKnownTargets() const;
    /// A station has room for some of those that are located.
    bool IsCounting(const ReflectorT& reflector) const;
    void CalculateStation();
    /// The known points may have been corrected since, or deleted. True when the station was computed anew for that.
    bool FollowKnownPoints();
    void ApplyConfigToResection();
    /// On the way back to measuring: used as the user has chosen, and without those that he took out.
    void RestoreReflectorsFromTargets();

    /// The station from before the run is in force again, or none.
    void RestoreSetup() { m_setupBefore.GiveBack(); }
    bool ActivateComputedSetup();

protected:
    ResectionTargetList GetMeasured() const override;

private:
    void KeepReflectors() const;  ///< on disk, until the run ends
    static void FindReflectorsFromBefore();
    static void ForgetReflectorsFromBefore();
    std::vector<ReflectorT> ReadReflectorsFromBefore() const;
    void AssumeStation();
    /// What it counts as in the station; null when it fits no known point, or the user took it out.
    ReflectorT FindTarget(const ReflectorT& reflector) const;
    /// The located reflectors that a station has room for, best first.
    std::span<const TechnicalPointSearcher::FoundT> GetCountingTargets() const;
    void LogReflector(const ResectionTarget& reflector) const;

    GUI::ModelHandlerC m_config;
    Resection m_resection;
    std::vector<ReflectorT> m_reflectors;
    TechnicalPointSearcher m_searcher;
    TPI::BorrowedC m_setupBefore{TPI::BorrowedC::BS_StationLeft};
};

}  // namespace PWZ
