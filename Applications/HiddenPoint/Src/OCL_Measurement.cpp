/*
 * Looks after the job records that belong to a rod measurement. RegisterSource creates the
 * application record at the first need and attaches it to the results; DeleteStation removes it
 * again. If the reflectors are to be deleted later, the record is marked as temporary.
 * DeleteInterruptedRod recognises a measurement that was broken off by this mark and removes it
 * with its reflectors.
 */
#include "OCL_Measurement.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "GMAT_DateTime.h"
#include "OCL_Accessors.h"
#include "OCL_Model.h"
#include "ODM_DbApplication.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"

namespace OCL {

void DeleteInterruptedRod(ODM::DbDatabaseC* job)
{
    if (job == nullptr) {
        return;
    }
    ODM::StoreWhole(job, [job] {
        const ODM::DbApplicationTypeFilterC rods(APP_ID);
        const auto newest = ODM::DbApplicationExtentC(job).Query(&rods, ODM::NEWEST_FIRST);
        // A record with point results belongs to a finished rod and is kept. Only the newest
        // record is looked at, so older ones stay untouched.
        if (newest.IsAtEnd() || !newest.Get()->GetPointResults().IsEmpty()) {
            return;
        }
        const ODM::DbApplicationRefC record = newest.Get();
        RodAccessorC rod;
        rod.Attach(*record);
        // Without the mark the reflectors were meant to stay in the job, even though there is no
        // result.
        if (!rod.IsTemporary()) {
            return;
        }
        // The reflectors are collected first and deleted afterwards, so the query doesn't run over
        // points that are being removed. The record goes last, since the points are found through
        // their reference to it.
        std::vector<ODM::DbTechnicalPointRefC> reflectors;
        for (auto point = ODM::DbTechnicalPointExtentC(job).Query(); !point.IsAtEnd(); point.Next()) {
            if (point.Get()->GetApplication() == record) {
                reflectors.push_back(point.Get());
            }
        }
        std::ranges::for_each(reflectors, [](const auto& reflector) { reflector->Delete(); });
        record->Delete();
    });
}

// Tells whether the id already belongs to a point with a place that was not merely a reflector of
// this application. A point without a place does not count.
bool IsOfAnotherPoint(const StringC& id)
{
    try {
        const auto point = ODM::DbAbstractPointC::Find(ABL::GetMeasurementJob(), id);
        if (ABL::FindPlace(point).IsNull()) {
            return false;
        }
        for (auto record = point->GetTechnicalPoints().Query(); !record.IsAtEnd(); record.Next()) {
            const ODM::DbApplicationRefC application = record.Get()->GetApplication();
            // One measurement from elsewhere, or one with results of its own, is enough. Plain
            // reflectors of this application have neither and let the loop go on.
            if (application.IsNull() || application->GetApplType() != APP_ID ||
                !record.Get()->GetPointResults().IsEmpty()) {
                return true;
            }
        }
        return false;
    } catch (const ODM::DbErrorC&) {
        return false;  // storing the point will tell
    }
}

void HiddenPtMeasurementC::SetOclModel(OCLModelC* model)
{
    SetSurveyModel(model);
}

OCLModelC& HiddenPtMeasurementC::GetOclModel() const
{
    return static_cast<OCLModelC&>(*GetSurveyModel());
}

bool HiddenPtMeasurementC::RegisterSource()
{
    OCLModelC& model = GetOclModel();
    // The reflectors of a measurement share one record, so it is created once and then found in
    // the model.
    if (model.m_source.IsNull()) {
        ABL::VersionC version;
        VERIFY(ABL::AppConfigModelC::ReadAppVersion(APP_ID, version));
        model.m_source =
            CreateApplicationRecord("Occlusio", ODM::DbApplicationC::RK_TotalStation, APP_ID, version.GetNumber());
        // Marked right after creation, so that an interruption at any later time leaves a record
        // that can be recognised.
        if (!model.m_source.IsNull() && model.GetSettings().m_bDeleteReflectors) {
            ODM::StoreWhole(model.m_source.GetDatabase(), [&model] {
                RodAccessorC rod;
                rod.Attach(*model.m_source);
                rod.SetTemporary();
            });
        }
    }
    GetMeasResults()->SetApplication(model.m_source);
    GetMeasResults()->SetSource(SDI::PositionC::CSRC_PointSurvey);
    GetMeasResults()->SetTime(GMAT::Now());
    return !model.m_source.IsNull();
}

void HiddenPtMeasurementC::DeleteStation()
{
    ODM::DbApplicationRefC& source = GetOclModel().m_source;
    if (!source.IsNull()) {
        ODM::StoreWhole(source.GetDatabase(), [&source] { source->Delete(); });
        // Cleared so that RegisterSource creates a new record instead of using the deleted one.
        source = {};
    }
}

}  // namespace OCL
