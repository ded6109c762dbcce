/*
 * Lets the model try another reference and still return to the comparison it had. KeepComparison
 * notes source, design job and whether the results were complete, but moves nothing.
 * PutResultsAside and PutReferenceAside move results and reference into the same record when
 * something is about to take their place. BringBackComparison returns them to the model,
 * ForgetComparison drops the record. Without a KeepComparison before, the other steps change
 * nothing.
 */
#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "ODM_DbDatabaseInfo.h"
#include "PCC_AppModel.h"
#include "PCC_PointCloud.h"
#include "PCC_Reference.h"

#include <array>
#include <optional>

namespace PCC {

namespace {

using JobC = ABL::AppSystemInfoC;

/// Maps and records look up the design there.
struct DesignJobT {
    JobC::JobModeT m_mode;
    ODM::DbDatabaseInfoC m_info;
    JobC::eDevicesT m_device;
};

// Takes the info by value, as another job may be active by the time it is needed. Empty when there
// is no info for the job mode or the model has no reference.
std::optional<DesignJobT> FindDesignJob(const AppModel& model)
{
    const JobC::JobModeT mode = GetDesignJobMode(model.GetReferenceSource());
    const ODM::DbDatabaseInfoC* info = JobC::Instance()->GetJobInfo(mode);
    if (info == nullptr || model.GetReference() == nullptr) {
        return std::nullopt;
    }
    return DesignJobT{mode, *info, JobC::Instance()->GetJobDevice(mode)};
}

PointCloudI::ResultsT TakeResults(PointCloudI* cloud)
{
    return cloud != nullptr ? cloud->TakeScalars() : PointCloudI::ResultsT();
}

void PutBackResults(PointCloudI* cloud, PointCloudI::ResultsT& results)
{
    if (cloud != nullptr) {
        cloud->PutBackScalars(std::move(results));
    }
}

}  // namespace

// The model holds it by shared_ptr, whose deleter is fixed in KeepComparison, so code that sees
// only the forward declaration can still destroy the model.
struct AppModel::KeptT {
    unsigned char m_source = RS_Undefined;
    std::optional<DesignJobT> m_job;
    bool m_bHasResults = false;

    // From the moment on when something takes their place.
    bool m_bAside = false;
    std::unique_ptr<ReferenceI> m_pReference;  ///< null when it stayed
    std::shared_ptr<ReferenceI> m_pAlignment;
    StringC m_strName;
    unsigned m_uPoints = 0;
    unsigned m_uTriangles = 0;
    unsigned m_uLayer = 0;
    bool m_bShifted = false;
    double m_dAppliedOffset = 0.0;
    double m_dPicturesFrom = 0.0;
    std::vector<unsigned> m_scans;
    std::vector<unsigned> m_points;
    std::array<PointCloudI::ResultsT, 2> m_results;  ///< of the compared and the measured cloud
};

void AppModel::KeepComparison()
{
    m_pKept = std::make_shared<KeptT>();
    m_pKept->m_source = GetReferenceSource();
    m_pKept->m_job = FindDesignJob(*this);
    m_pKept->m_bHasResults = HasCompleteResults();
}

bool AppModel::HasKeptResults() const
{
    return m_pKept != nullptr && m_pKept->m_bHasResults;
}

void AppModel::ForgetComparison()
{
    m_pKept.reset();
}

void AppModel::PutResultsAside()
{
    // Only the first call takes anything: a later one would overwrite the kept values with those
    // of the reference being tried.
    if (m_pKept != nullptr && !m_pKept->m_bAside) {
        KeptT& kept = *m_pKept;
        kept.m_bAside = true;
        kept.m_pAlignment = m_pAlignment;
        kept.m_strName = GetItemWStr(MI_ReferenceName);
        GetItemVal(MI_ReferenceTotalPoints, kept.m_uPoints);
        GetItemVal(MI_ReferenceTotalTriangles, kept.m_uTriangles);
        GetItemVal(MI_ReferenceRoadLayerId, kept.m_uLayer);
        GetItemVal(MI_UseProjectionOffset, kept.m_bShifted);
        kept.m_dAppliedOffset = m_dAppliedOffset;
        kept.m_dPicturesFrom = m_Images.GetStartTime();
        kept.m_scans = m_Settings.m_ReferenceScanIds;
        kept.m_points = m_ReferencePoints;
        kept.m_results = {TakeResults(m_pComparedCloud.get()), TakeResults(m_pSurveyCloud.get())};
        BeginPictures();
    }
}

/// Only the first one: whoever comes after it is no more than tried.
void AppModel::PutReferenceAside()
{
    PutResultsAside();
    if (m_pKept != nullptr && m_pKept->m_pReference == nullptr) {
        m_pKept->m_pReference = std::move(m_pReference);
    }
}

void AppModel::BringBackComparison()
{
    // With m_pKept emptied first, PutResultsAside and PutReferenceAside do nothing from here on,
    // so the reference that was tried isn't kept in turn.
    const std::shared_ptr<KeptT> kept = std::move(m_pKept);
    if (kept == nullptr) {
        return;
    }
    SetReferenceSource(kept->m_source);
    if (kept->m_job) {
        const auto& [mode, info, device] = *kept->m_job;
        JobC::Instance()->ActivateJob(&info, device, mode);
    }
    // Nothing was put aside, so there is nothing to move back.
    if (!kept->m_bAside) {
        return;
    }
    // Null after PutResultsAside alone: name, counts and scans then stay as they are, and only
    // what follows this block comes back.
    if (kept->m_pReference != nullptr) {
        // Read before release gives the object away; set again after SetReference, so that the
        // sign fits the kept distances.
        const bool isInverted = kept->m_pReference->IsSignInverted();
        SetReference(nullptr, StringC());
        m_Settings.m_ReferenceScanIds = kept->m_scans;
        m_Settings.SaveScanSelection();
        SetReferenceRoadLayerId(kept->m_uLayer);  // first: maps look for it when they hear of the reference
        SetReference(kept->m_pReference.release(), kept->m_strName);
        m_pReference->SetSignInverted(isInverted);
        m_ReferencePoints = kept->m_points;
        SetReferenceTotalPoints(kept->m_uPoints);
        SetReferenceTotalTriangles(kept->m_uTriangles);
        VERIFY(SetItemVal(MI_UseProjectionOffset, kept->m_bShifted));
    }
    m_pAlignment = kept->m_pAlignment;
    m_dAppliedOffset = kept->m_dAppliedOffset;
    m_Images.SetStartTime(kept->m_dPicturesFrom);
    // Only after SetReference, which drops the results of both clouds.
    PutBackResults(m_pComparedCloud.get(), kept->m_results[0]);
    PutBackResults(m_pSurveyCloud.get(), kept->m_results[1]);
    ApplyProjectionSign();  // which may have been changed meanwhile
}

}  // namespace PCC
