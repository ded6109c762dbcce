#include "TBL_MeasResults.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_PointMean.h"
#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "GMAT_DateTime.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbLock.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_PointInfo.h"
#include "SDI_Position.h"
#include "TBL_InterfaceOutput.h"
#include "TBL_OptJobContext.h"
#include "TBL_SurveyModelState.h"

#include <cmath>

namespace TBL {
namespace {

constexpr double FAR_FROM_MEAN = 0.05;

/// Metres for one unit of northing and easting.
std::pair<double, double> GetPlanScale(const SDI::PositionC& position)
{
    constexpr double earthRadius = 6371000.0;
    if (position.GetCRS().GetSystemKind() != SDI::CrsC::CS_Geodetic) {
        return {1.0, 1.0};
    }
    return {earthRadius, earthRadius * std::cos(position.GetNorthing())};
}

void GiveCode(ODM::DbDatabaseC* job, const ODM::DbAbstractPointRefC& id, const StringC& name)
{
    const auto code = ODM::DbCodeDescriptorC::FindOrCreate(job, name, ODM::DbCodeDescriptorC::CK_Point, false);
    if (const auto given = id->GetCodeInstances().Query(); !given.IsAtEnd()) {
        given.Get()->SetCode(code);
    } else {
        ODM::DbCodeInstanceC::Create(code, id);
    }
}

ODM::DbApplicationRefC FindApplicationRecord(const StringC& name, int kind, int applicationId)
{
    if (ABL::GetMeasurementJob() == nullptr) {
        return {};
    }
    for (auto record = ODM::DbApplicationExtentC(ABL::GetMeasurementJob()).Query(); !record.IsAtEnd(); record.Next()) {
        const ODM::DbApplicationRefC found = record.Get();
        if (found->GetApplType() == applicationId && found->GetKind() == kind && found->GetName() == name) {
            return found;
        }
    }
    return {};
}

}  // namespace

SDI::PositionC ToGrid(SDI::PositionC position)
{
    try {
        if (CVT::GetActiveSystem() != nullptr) {
            CVT::ConverterC().Convert(position);
        }
    } catch (const CVT::ErrorC& error) {
        API::Log(nullptr, 6, "CvtError: %d - %.240s", error.GetCode(), error.what());
    }
    return position;
}

MeasResultsC::MeasResultsC() = default;

MeasResultsC::~MeasResultsC() = default;

ODM::DbApplicationRefC MeasResultsC::GetApplicationRecord(const StringC& name, int kind, int applicationId,
                                                          unsigned version)
{
    ODM::DbApplicationRefC record;
    try {
        record = FindApplicationRecord(name, kind, applicationId);
        if (record.IsNull()) {
            record = CreateApplicationRecord(name, kind, applicationId, version);
        }
    } catch (const ODM::DbErrorC& error) {
        ODM::DbTransactionC(ABL::GetMeasurementJob()).HandleError(error);
    }
    m_missing.reset();
    if (record.IsNull()) {
        m_missing = WantedT{name, kind, applicationId, version};
    }
    return record;
}

bool MeasResultsC::ReachApplication()
{
    if (m_application.IsNull() && m_missing) {
        const WantedT missing = *m_missing;
        m_application =
            GetApplicationRecord(missing.m_strName, missing.m_iKind, missing.m_iApplicationId, missing.m_uVersion);
    }
    return !m_application.IsNull() || !m_missing;
}

ODM::DbApplicationRefC MeasResultsC::CreateApplicationRecord(const StringC& name, int kind, int applicationId,
                                                             unsigned version)
{
    if (ABL::GetMeasurementJob() == nullptr) {
        return {};
    }
    ODM::DbTransactionC transaction(ABL::GetMeasurementJob());
    try {
        transaction.Begin();
        const auto record = ODM::DbApplicationC::Create(ABL::GetMeasurementJob(), name, kind, applicationId);
        record->SetVersion(version);
        transaction.Commit();
        return record;
    } catch (const ODM::DbErrorC& error) {
        transaction.HandleError(error);
        return {};
    }
}

void MeasResultsC::AddMeasurement(const ODM::DbTechnicalPointRefC& point)
{
    auto* const model = dynamic_cast<SurveyModelC*>(GetModel());
    if (model == nullptr) {
        return;
    }
    OptJobContextC* const context = OptJobContextC::Get(point.GetDatabase());
    const auto measurement = ODM::DbOPTMeasurementC::Create(point, model->GetCurrentMeasurement());
    measurement->SetApplication(m_application);
    measurement->SetSetup(context->GetSetup());
    measurement->SetCalibration(context->GetCalibration());
    measurement->SetCorrection(context->GetCorrection());
    model->m_uStoredMeasurement = measurement.GetUniqueId();
}

void MeasResultsC::StorePoint(ODM::DbDatabaseC* job)
{
    auto* const model = dynamic_cast<ABL::SurveyModelC*>(GetModel());
    SDI::PositionC position = dynamic_cast<ABL::SurveyModelPositionI&>(*model).GetCurrentPosition();
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetCoordinateSourcePos(m_iSource);
    position.SetCoordinateSourceHgt(m_iSource);

    auto id = ODM::DbAbstractPointC::Find(job, model->GetPointId());
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, model->GetPointId());
    }
    m_point = ODM::DbTechnicalPointC::Create(job, id, position, m_application);
    if (m_time) {
        m_point->SetTimeStamp(*m_time);
    }
    AddMeasurement(m_point);
    if (!model->GetCodeName().IsEmpty()) {
        GiveCode(job, id, model->GetCodeName());
    }
    ODM::DbTechnicalPointGenResultAccessorC annotations(m_point);
    for (int i = 0; i < ABL::SurveyModelC::ANNOTATION_COUNT; ++i) {
        if (const StringC text = model->GetAnnotation(i); !text.IsEmpty()) {
            annotations.SetPointAnnotation(i, text.c_str());
        }
    }
    if (const ODM::PointInfoC* info = model->GetPointInfo()) {
        m_point->SetPointInfo(*info);
    }
    if (const ODM::DbGenericResultC* result = model->GetResult(); result != nullptr && !m_application.IsNull()) {
        m_pointResult = ODM::DbPointResultC::Create(job, result->GetTypeName(), m_application, m_point);
        m_pointResult->SetGenericResult(*result);
    }
    model->SetStoredPoint(m_point);
    m_bInModel = true;
}

bool MeasResultsC::Check()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (!VERIFY(dynamic_cast<ABL::SurveyModelC*>(GetModel()) != nullptr) || job == nullptr) {
        return false;
    }
    Abort();
    if (!ReachApplication()) {
        return false;
    }
    m_pTransaction = std::make_unique<ODM::DbTransactionC>(job);
    try {
        m_pTransaction->Begin();
        ODM::LockJob(*job);
        dynamic_cast<ABL::SurveyModelC*>(GetModel())->RenewProposedId();
        StorePoint(job);
        return true;
    } catch (const ODM::DbErrorC& error) {
        m_pTransaction->HandleError(error);
        Abort();
        return false;
    }
}

bool MeasResultsC::Complete()
{
    if (!VERIFY(m_pTransaction != nullptr)) {
        return false;
    }
    try {
        m_pTransaction->Commit();
    } catch (const ODM::DbErrorC& error) {
        m_pTransaction->HandleError(error);
        Abort();
        return false;
    }
    m_pTransaction.reset();
    m_time.reset();
    m_bInModel = false;
    // The annotations belong to the point that got them.
    auto* const model = dynamic_cast<ABL::SurveyModelC*>(GetModel());
    for (int i = 0; i < ABL::SurveyModelC::ANNOTATION_COUNT; ++i) {
        model->SetAnnotation(i, StringC());
    }
    if (auto* const survey = dynamic_cast<SurveyModelC*>(model)) {
        constexpr std::size_t remembered = 100;
        std::deque<StringC>& stored = survey->m_pState->m_storedIds;
        stored.push_back(survey->GetPointId());
        if (stored.size() > remembered) {
            stored.pop_front();
        }
    }
    return true;
}

void MeasResultsC::Abort()
{
    if (m_pTransaction != nullptr && m_pTransaction->Is_active()) {
        m_pTransaction->Abort();
    }
    m_pTransaction.reset();
    if (std::exchange(m_bInModel, false)) {
        // The model must not name a record that was undone.
        if (auto* const model = dynamic_cast<ABL::SurveyModelC*>(GetModel())) {
            model->SetStoredPoint({});
        }
        if (auto* const model = dynamic_cast<SurveyModelC*>(GetModel())) {
            model->m_uStoredMeasurement = 0;
        }
    }
    m_point = {};
    m_pointResult = {};
    m_averaged = {};
    m_iMeasurements = m_iInMean = 0;
    m_bFarFromMean = false;
}

bool MeasResultsC::Store()
{
    return Check() && Complete();
}

bool MeasResultsC::StoreWith(const std::function<bool(const ODM::DbTechnicalPointRefC& stored)>& addRecords)
{
    if (!Check()) {
        return false;
    }
    bool isWhole = false;
    try {
        isWhole = addRecords(m_point);
    } catch (const ODM::DbErrorC& error) {
        m_pTransaction->HandleError(error);
    }
    if (!isWhole) {
        Abort();
        return false;
    }
    if (!Complete()) {
        return false;
    }
    Finish();
    return true;
}

void MeasResultsC::Finish()
{
    if (m_point.IsNull() || !m_bAveraging) {
        return;
    }
    try {
        ODM::DbTransactionC transaction(m_point.GetDatabase());
        transaction.Begin();
        Average();
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        ODM::DbTransactionC(m_point.GetDatabase()).HandleError(error);
        return;
    }
    if (TakesPartInAveraging() && m_reportAveraging) {
        m_reportAveraging();
    }
}

/// The mean of all measurements of this id, as a point of its own.
void MeasResultsC::Average()
{
    SDI::PositionC mean = ToGrid(m_point->GetPosition());
    std::vector<SDI::PositionC> positions;
    ODM::DbTechnicalPointRefC averaged;
    m_iMeasurements = m_iInMean = 0;
    m_bFarFromMean = false;
    const ODM::DbTechPointStatusFilterC notDeleted(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    for (auto point = m_point->GetAbstractPoint()->GetTechnicalPoints().Query(&notDeleted); !point.IsAtEnd();
         point.Next()) {
        const auto found = point.Get();
        if (found->GetCoordinateClass() == SDI::PositionC::CC_Averaged) {
            averaged = found;
        } else if (found->GetCoordinateClass() == SDI::PositionC::CC_Measured) {
            ++m_iMeasurements;
            const SDI::PositionC position = ToGrid(found->GetPosition());
            if (position.GetNumOfDimensions() >= 2 && position.GetCRS() == mean.GetCRS()) {
                positions.push_back(position);
            }
        }
    }
    if (!TakesPartInAveraging() || positions.empty()) {
        return;
    }
    ABL::SetToMean(mean, positions);
    m_iInMean = static_cast<int>(positions.size());
    m_bFarFromMean = std::ranges::any_of(positions, [&mean](const SDI::PositionC& position) {
        const auto [toNorth, toEast] = GetPlanScale(mean);
        return std::hypot((position.GetNorthing() - mean.GetNorthing()) * toNorth,
                          (position.GetEasting() - mean.GetEasting()) * toEast) > FAR_FROM_MEAN ||
               std::abs(position.GetHeight() - mean.GetHeight()) > FAR_FROM_MEAN;
    });
    if (averaged.IsNull()) {
        averaged = ODM::DbTechnicalPointC::Create(m_point.GetDatabase(), m_point->GetAbstractPoint(), mean);
    } else {
        averaged->SetPosition(mean);
        averaged->SetTimeStamp(GMAT::Now());
    }
    m_averaged = averaged;
}

bool MeasResultsC::ShowPointStoreMessage()
{
    if (m_point.IsNull()) {
        return false;
    }
    GUI::ShowInfoText(GUI::FormatText(0, HT_PointStored, m_point->GetAbstractPoint()->GetPointId()));
    return true;
}

bool MeasResultsC::WriteKvtOutput()
{
    auto* const model = dynamic_cast<SurveyModelC*>(GetModel());
    if (model == nullptr) {
        return false;
    }
    const SDI::PositionC position = model->GetCurrentPosition();
    if (position.IsEmpty()) {
        return false;
    }
    StringC line;
    line.Format(L"%s,%.4f,%.4f,", model->GetPointId(), position.GetEasting(), position.GetNorthing());
    StringC height;  // a station may have none
    if (!GMP::IsNAN(position.GetHeight())) {
        height.Format(L"%.4f", position.GetHeight());
    }
    const std::string bytes = (line + height + "\r\n").ToUtf8();
    return InterfaceOutputC::Send(0, bytes.c_str(), static_cast<int>(bytes.size()), 0);
}

}  // namespace TBL
