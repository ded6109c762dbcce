/*
 * Keeps the resection set of the measurement job: loads it, makes one where the job has none, and
 * stores it once it is accepted. LoadOrCreateSet copies the set of the job named in the
 * configuration or, failing that, makes a new one with the configured defaults. The record is then
 * marked as a proposal, and points copied along with it are tied to that record. AcceptSet writes
 * the set and unties the points, while DropProposal deletes the record. The two Visit templates
 * hold the lists of values through which sets, records and defaults are filled.
 */
#include "FWT_ResectionModel.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelper.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "FWT_AppConfigModel.h"
#include "FWT_Point.h"
#include "FWT_Texts.h"
#include "ODM_DbError.h"
#include "ODM_DbVariant.h"
#include "ODM_StoreWhole.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace FWT {
namespace {

/// Each value once, in the order of the record: its getter and setter in the set, then those in the record.
template <class VisitT>
void VisitValues(VisitT visit)
{
    using SetT = ResectionSet;
    using RecordT = DbResectionSetAccessor;
    // The lambdas in ReadSetRecord and CreateSetAccessor pick their pointers by place, so each
    // call must keep the order get, set, load, store. A value left out here is neither read nor
    // written, unless ReadSetFields and WriteSetFields carry it.
    visit(&SetT::GetMethod, &SetT::SetMethod, &RecordT::GetMethod, &RecordT::SetMethod);
    visit(&SetT::GetIsAutomatic, &SetT::SetIsAutomatic, &RecordT::GetIsAutomatic, &RecordT::SetIsAutomatic);
    visit(&SetT::GetInterval, &SetT::SetInterval, &RecordT::GetInterval, &RecordT::SetInterval);
    visit(&SetT::GetShowResults, &SetT::SetShowResults, &RecordT::GetShowResults, &RecordT::SetShowResults);
    visit(&SetT::GetCQ_On, &SetT::SetCQ_On, &RecordT::GetCQ_On, &RecordT::SetCQ_On);
    visit(&SetT::GetTolOri, &SetT::SetTolOri, &RecordT::GetTolOri, &RecordT::SetTolOri);
    visit(&SetT::GetTolPos, &SetT::SetTolPos, &RecordT::GetTolPos, &RecordT::SetTolPos);
    visit(&SetT::GetTolHeight, &SetT::SetTolHeight, &RecordT::GetTolHeight, &RecordT::SetTolHeight);
    visit(&SetT::GetMinReflectors, &SetT::SetMinReflectors, &RecordT::GetMinReflectors, &RecordT::SetMinReflectors);
    visit(&SetT::GetCalcScale, &SetT::SetCalcScale, &RecordT::GetCalcScale, &RecordT::SetCalcScale);
}

/// The same for what the set of a new job starts with.
template <class VisitT>
void VisitDefaults(VisitT visit)
{
    using SetT = ResectionSet;
    // The third argument is a pointer to a data member, so one list serves both directions:
    // ApplyConfiguredSettings reads through it and StoreAsConfiguredSettings assigns through it.
    visit(&SetT::GetMethod, &SetT::SetMethod, &ResectionDefaults::Method);
    visit(&SetT::GetUseTwoFaces, &SetT::SetUseTwoFaces, &ResectionDefaults::UseTwoFaces);
    visit(&SetT::GetIsAutomatic, &SetT::SetIsAutomatic, &ResectionDefaults::IsAutomatic);
    visit(&SetT::GetInterval, &SetT::SetInterval, &ResectionDefaults::Interval);
    visit(&SetT::GetShowResults, &SetT::SetShowResults, &ResectionDefaults::ShowResults);
    visit(&SetT::GetMinReflectors, &SetT::SetMinReflectors, &ResectionDefaults::MinReflectors);
    visit(&SetT::GetCQ_On, &SetT::SetCQ_On, &ResectionDefaults::CQ_On);
    visit(&SetT::GetTolOri, &SetT::SetTolOri, &ResectionDefaults::TolOri);
    visit(&SetT::GetTolPos, &SetT::SetTolPos, &ResectionDefaults::TolPos);
    visit(&SetT::GetTolHeight, &SetT::SetTolHeight, &ResectionDefaults::TolHeight);
    visit(&SetT::GetCalcScale, &SetT::SetCalcScale, &ResectionDefaults::CalcScale);
}

ODM::DbTechnicalPointRefC FindControlPoint(const StringC& name)
{
    // The qualified name reaches the function with two arguments; unqualified, the one being
    // defined here would hide it.
    return FWT::FindControlPoint(ABL::GetMeasurementJob(), name);
}

/// What this job knows of a point counts, wherever the set came from. False when it is a point of another site.
bool TakeKnownPlace(Position& position)
{
    constexpr double sameSite = 1.0;
    if (const auto known = FindControlPoint(position.GetName()); !known.IsNull()) {
        SDI::PositionC place = known->GetPosition();
        CVT::ConverterC().Convert(place);
        // The negated comparison also refuses a distance that is not a number. With equal
        // northings, 950.0 in the set and 950.5 in this job are 0.5 apart, so the job's 950.5 is
        // taken; 950.0 and 3000.0 are 2050 apart, so the point is refused.
        if (!(Point(place.GetCoordinates()).Distance2DTo(position.GetCoordinates()) < sameSite)) {
            return false;
        }
        position.SetCoordinates(place.GetCoordinates());
    }
    // A point this job does not know gets here too, and its own coordinates become the expected
    // ones.
    position.SetExpected(position.GetCoordinates());
    return true;
}

}  // namespace

PositionSetModel::SetPtrT ResectionModel::CreateSet() const
{
    const auto set = ResectionSet::Create();
    set->SetDefaultReflector(GetPrismInUse());
    return set;
}

StringC ResectionModel::GetUseOfPoints(const PositionSet&) const
{
    return StringC(AT_AppId, M_FWT_SETUP_STANDS_ON_POINT);
}

ResectionModel::ResectionSetPtrT ResectionModel::GetResectionSet() const
{
    auto set = std::dynamic_pointer_cast<ResectionSet>(GetSet());
    VERIFY(set != nullptr);
    return set;
}

void ResectionModel::ReadSetRecord(const ODM::DbApplicationRefC& entry, const SetPtrT& set) const
{
    const auto resection = std::dynamic_pointer_cast<ResectionSet>(set);
    if (!VERIFY(!entry.IsNull()) || !VERIFY(resection != nullptr)) {
        return;
    }
    DbResectionSetAccessor accessor;
    accessor.Attach(*entry);
    ReadSetFields(accessor, *resection);
    VisitValues([&](auto, auto take, auto load, auto) { std::invoke(take, *resection, std::invoke(load, accessor)); });
}

std::unique_ptr<DbPositionSetAccessor> ResectionModel::CreateSetAccessor(const SetPtrT& set) const
{
    auto accessor = std::make_unique<DbResectionSetAccessor>();
    WriteSetFields(*accessor, *set);
    const auto resection = std::dynamic_pointer_cast<ResectionSet>(set);
    // A set of another type still yields an accessor, filled with the common fields alone.
    if (!VERIFY(resection != nullptr)) {
        return accessor;
    }
    VisitValues([&](auto get, auto, auto, auto store) { std::invoke(store, *accessor, std::invoke(get, *resection)); });
    // Saving through this accessor clears the mark of a proposal. LoadOrCreateSet therefore sets
    // the mark after the set was saved, and AcceptSet needs no step of its own to remove it.
    accessor->SetIsProposal(false);
    return accessor;
}

// An accepted set is left as it is. Otherwise a proposal from before is deleted and made anew,
// with the set, its points and its mark written inside one StoreWhole.
void ResectionModel::LoadOrCreateSet()
{
    if (Load(StringC(), GetAppId()) == E_OK && !IsProposal()) {
        return;
    }
    DropProposal();  // the power went before anybody decided about it
    ODM::StoreWhole(ABL::GetMeasurementJob(), [this] {
        if (!CopyFromPreviousJob()) {
            NewSet(DB_APPL_RESECTION_SET);
            ApplyConfiguredSettings(GetResectionSet());
        }
        if (GetApplicationRef().IsInDB()) {
            DbResectionSetAccessor accessor;
            accessor.Attach(*GetApplicationRef());
            accessor.SetIsProposal(true);
        }
    });
}

bool ResectionModel::IsProposal() const
{
    if (!GetApplicationRef().IsInDB()) {
        return false;
    }
    DbResectionSetAccessor accessor;
    accessor.Attach(*GetApplicationRef());
    return accessor.GetIsProposal();
}

// Does nothing without a proposal, so it can be called whenever an editor closes: an accepted set
// has lost its mark and stays. It goes by the record and not by m_proposedPoints, so a model that
// has just loaded the set can drop it as well.
void ResectionModel::DropProposal()
{
    if (IsProposal()) {
        ODM::StoreWhole(ABL::GetMeasurementJob(), [this] { DeleteSet(StringC(), GetAppId()); });
    }
}

int ResectionModel::AcceptSet()
{
    // Remains a failure if the lambda does not get as far as setting it.
    int result = E_FAILED;
    ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        result = UpdateSet();
        for (const StringC& name : m_proposedPoints) {
            if (const auto point = FindControlPoint(name); !point.IsNull()) {
                // Once untied from the record, the point is no longer removed along with the set.
                point->SetApplication({});
            }
        }
        return result == E_OK;
    });
    return result;
}

// Unlike LoadOrCreateSet this creates nothing. A proposal does not count as stored, and the record
// must also have the field IsAutomatic; the value read from it is not used.
bool ResectionModel::LoadStoredSet()
{
    ODM::DbVariantC value;
    return Load(StringC(), GetAppId()) == E_OK && !IsProposal() &&
           GetApplicationRef()->GetGenericResult()->GetField("IsAutomatic", value);
}

void ResectionModel::ApplyConfiguredSettings(const ResectionSetPtrT& set) const
{
    if (!VERIFY(set != nullptr)) {
        return;
    }
    AppConfigModel config;
    config.Load();
    const ResectionDefaults& defaults = config.GetResectionDefaults();
    VisitDefaults([&](auto, auto take, auto value) { std::invoke(take, *set, defaults.*value); });
}

// Besides the settings this notes the device and name of the current job, from which
// CopyFromPreviousJob takes the set for the next one. Call it after AcceptSet has succeeded, so
// that the job noted holds an accepted set.
void ResectionModel::StoreAsConfiguredSettings(const ResectionSetPtrT& set) const
{
    if (!VERIFY(set != nullptr)) {
        return;
    }
    using JobsT = ABL::AppSystemInfoC;
    AppConfigModel config;
    config.Load();
    ResectionDefaults defaults;
    VisitDefaults([&](auto get, auto, auto value) { defaults.*value = std::invoke(get, *set); });
    defaults.JobDevice = static_cast<unsigned short>(JobsT::Instance()->GetJobDevice(JobsT::JM_MeasJob));
    defaults.JobName = JobsT::Instance()->GetJobName(JobsT::JM_MeasJob);
    config.SetResectionDefaults(defaults);
    VERIFY(config.Store());
}

bool ResectionModel::CopyFromPreviousJob()
{
    AppConfigModel config;
    config.Load();
    const ResectionDefaults& defaults = config.GetResectionDefaults();
    // Declared before the model that loads from its database, and so destroyed after it.
    ABL::JobHelperC previous;
    if (defaults.JobName.IsEmpty() || defaults.JobDevice == 0 ||
        previous.Open(defaults.JobName, static_cast<ABL::AppSystemInfoC::eDevicesT>(defaults.JobDevice)) == nullptr) {
        return false;
    }
    ResectionModel stored;
    if (stored.Load(StringC(), GetAppId(), previous.GetDatabase()) != E_OK) {
        return false;
    }
    try {
        const PositionCollection& positions = *stored.GetSet()->GetCollection();
        // Moves the positions to where this job has them, in the loaded copy alone. One point of
        // another site rejects the whole set before anything is saved.
        if (!std::ranges::all_of(positions, [](const PositionPtrT& position) { return TakeKnownPlace(*position); })) {
            return false;
        }
        // The names must be gathered before SaveSet, which puts the missing points into the job;
        // afterwards they could not be told from the job's own.
        m_proposedPoints.clear();
        for (const PositionPtrT& position : positions) {
            if (FindControlPoint(position->GetName()).IsNull()) {
                m_proposedPoints.push_back(position->GetName());
            }
        }
        SaveSet(stored.GetSet(), GetAppId());
        for (const StringC& name : m_proposedPoints) {  // they go with the set, until it is accepted
            FindControlPoint(name)->SetApplication(GetApplicationRef());
        }
        return ReloadSet() == E_OK;
    } catch (const ODM::DbErrorC& error) {
        API::Log(LOG, 6, "DbError: %d - %.240s", error.GetCode(), error.what());
    } catch (const CVT::ErrorC& error) {
        API::Log(LOG, 6, "CvtError: %d - %.240s", error.GetCode(), error.what());
    }
    return false;
}

}  // namespace FWT
