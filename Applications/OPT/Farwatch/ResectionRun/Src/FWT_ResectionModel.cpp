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
#include <utility>

namespace FWT {
namespace {

ODM::DbTechnicalPointRefC FindControlPoint(const StringC& name)
{
    return ODM::DbTechnicalPointC::Find(ABL::GetMeasurementJob(), name, SDI::PositionC::CCF_Control);
}

/// What this job knows of a point counts, wherever the set came from. False when it is a point of another site.
bool TakeKnownPlace(Position& position)
{
    constexpr double sameSite = 1.0;
    if (const auto known = FindControlPoint(position.GetName()); !known.IsNull()) {
        SDI::PositionC place = known->GetPosition();
        CVT::ConverterC().Convert(place);
        if (!(Point(place.GetCoordinates()).Distance2DTo(position.GetCoordinates()) < sameSite)) {
            return false;
        }
        position.SetCoordinates(place.GetCoordinates());
    }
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
    resection->SetMethod(accessor.GetMethod());
    resection->SetIsAutomatic(accessor.GetIsAutomatic());
    resection->SetInterval(accessor.GetInterval());
    resection->SetShowResults(accessor.GetShowResults());
    resection->SetCQ_On(accessor.GetCQ_On());
    resection->SetTolOri(accessor.GetTolOri());
    resection->SetTolPos(accessor.GetTolPos());
    resection->SetTolHeight(accessor.GetTolHeight());
    resection->SetMinReflectors(accessor.GetMinReflectors());
    resection->SetCalcScale(accessor.GetCalcScale());
}

std::unique_ptr<DbPositionSetAccessor> ResectionModel::CreateSetAccessor(const SetPtrT& set) const
{
    auto accessor = std::make_unique<DbResectionSetAccessor>();
    WriteSetFields(*accessor, *set);
    const auto resection = std::dynamic_pointer_cast<ResectionSet>(set);
    if (!VERIFY(resection != nullptr)) {
        return accessor;
    }
    accessor->SetMethod(resection->GetMethod());
    accessor->SetIsAutomatic(resection->GetIsAutomatic());
    accessor->SetInterval(resection->GetInterval());
    accessor->SetShowResults(resection->GetShowResults());
    accessor->SetCQ_On(resection->GetCQ_On());
    accessor->SetTolOri(resection->GetTolOri());
    accessor->SetTolPos(resection->GetTolPos());
    accessor->SetTolHeight(resection->GetTolHeight());
    accessor->SetMinReflectors(resection->GetMinReflectors());
    accessor->SetCalcScale(resection->GetCalcScale());
    accessor->SetIsProposal(false);
    return accessor;
}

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

void ResectionModel::DropProposal()
{
    if (IsProposal()) {
        ODM::StoreWhole(ABL::GetMeasurementJob(), [this] { DeleteSet(StringC(), GetAppId()); });
    }
}

int ResectionModel::AcceptSet()
{
    int result = E_FAILED;
    ODM::StoreWhole(ABL::GetMeasurementJob(), [&] {
        result = UpdateSet();
        for (const StringC& name : m_proposedPoints) {
            if (const auto point = FindControlPoint(name); !point.IsNull()) {
                point->SetApplication({});
            }
        }
        return result == E_OK;
    });
    return result;
}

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
    set->SetMethod(defaults.Method);
    set->SetUseTwoFaces(defaults.UseTwoFaces);
    set->SetIsAutomatic(defaults.IsAutomatic);
    set->SetInterval(defaults.Interval);
    set->SetShowResults(defaults.ShowResults);
    set->SetMinReflectors(defaults.MinReflectors);
    set->SetCQ_On(defaults.CQ_On);
    set->SetTolOri(defaults.TolOri);
    set->SetTolPos(defaults.TolPos);
    set->SetTolHeight(defaults.TolHeight);
    set->SetCalcScale(defaults.CalcScale);
}

void ResectionModel::StoreAsConfiguredSettings(const ResectionSetPtrT& set) const
{
    if (!VERIFY(set != nullptr)) {
        return;
    }
    using JobsT = ABL::AppSystemInfoC;
    AppConfigModel config;
    config.Load();
    config.SetResectionDefaults({
        .Method = static_cast<unsigned short>(set->GetMethod()),
        .UseTwoFaces = set->GetUseTwoFaces(),
        .IsAutomatic = set->GetIsAutomatic(),
        .Interval = set->GetInterval(),
        .ShowResults = set->GetShowResults(),
        .MinReflectors = set->GetMinReflectors(),
        .CQ_On = set->GetCQ_On(),
        .TolOri = set->GetTolOri(),
        .TolPos = set->GetTolPos(),
        .TolHeight = set->GetTolHeight(),
        .CalcScale = set->GetCalcScale(),
        .JobDevice = static_cast<unsigned short>(JobsT::Instance()->GetJobDevice(JobsT::JM_MeasJob)),
        .JobName = JobsT::Instance()->GetJobName(JobsT::JM_MeasJob),
    });
    VERIFY(config.Store());
}

bool ResectionModel::CopyFromPreviousJob()
{
    AppConfigModel config;
    config.Load();
    const ResectionDefaults& defaults = config.GetResectionDefaults();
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
        if (!std::ranges::all_of(positions, [](const PositionPtrT& position) { return TakeKnownPlace(*position); })) {
            return false;
        }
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
