/*
 * Stores a measured point with everything that belongs to it in one transaction of the measurement
 * job. Check asks about the place, opens the transaction and writes the point and its measurement;
 * Complete adds the mean, commits and clears what was meant for this point only; Abort undoes an
 * unfinished store and takes its traces out of the model. Store joins the first two, and StoreWith
 * lets the caller add records in between. The point, its result and its mean stay in members after
 * Complete, until the next Check or Abort empties them.
 */
#include "TBL_MeasResults.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ReportDbError.h"
#include "ABL_SurveyModel.h"
#include "ABL_SurveyModelPosition.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbLock.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_PointInfo.h"
#include "ODM_StoreWhole.h"
#include "SDI_Position.h"
#include "TBL_InterfaceOutput.h"
#include "TBL_OptJobContext.h"
#include "TBL_SurveyModelState.h"

namespace TBL {
namespace {

// Changes the code of the first instance that the point already has, and creates an instance only
// where there is none, so that the point does not collect a second code.
void GiveCode(const ODM::DbTechnicalPointRefC& point, const StringC& name)
{
    const auto code =
        ODM::DbCodeDescriptorC::FindOrCreate(point.GetDatabase(), name, ODM::DbCodeDescriptorC::CK_Point, false);
    if (const auto given = point->GetCodeInstances().Query(); !given.IsAtEnd()) {
        given.Get()->SetCode(code);
    } else {
        ODM::DbCodeInstanceC::Create(code, point);
    }
}

/// The code belongs to the id, but for stations and what was typed or staked: a lamp may have the number of a peg.
void KeepOtherCodes(const ODM::DbAbstractPointRefC& id)
{
    using PointT = ODM::DbTechnicalPointC;
    const ODM::DbTechPointPurposeFilterC others({PointT::PU_Known, PointT::PU_Station, PointT::PU_Peg});
    for (auto other = id->GetTechnicalPoints().Query(&others); !other.IsAtEnd(); other.Next()) {
        other.Get()->KeepCode();
    }
}

// A model without a result is no peg. The type name is compared by its characters, not by its
// address.
bool IsPeg(const ABL::SurveyModelC& model)
{
    const ODM::DbGenericResultC* const result = model.GetResult();
    return result != nullptr && std::string_view(result->GetTypeName()) == ODM::DbTechnicalPointC::STAKEOUT;
}

// Walks through the application records until name, kind and application id all agree. The version
// is not compared, so a record written with another version is taken up again.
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

// Works on its own copy of the position. Without an active system it comes back as it was, and a
// failed conversion is only logged, so the caller gets no sign that the result may not be in the
// grid.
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

// Looks for the record first and creates it only if there is none. If both fail, as without a job,
// the request is kept in m_missing, so that ReachApplication can repeat it before the next store;
// a success clears it.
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
        ABL::ReportDbError(error);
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
        // A copy is needed: GetApplicationRecord takes the name by reference and resets m_missing
        // before it reads the name again.
        const WantedT missing = *m_missing;
        m_application =
            GetApplicationRecord(missing.m_strName, missing.m_iKind, missing.m_iApplicationId, missing.m_uVersion);
    }
    // True also where no record was ever asked for; only a request that is still unfulfilled holds
    // up the store.
    return !m_application.IsNull() || !m_missing;
}

// Has a transaction of its own, so the record and its version are committed together and stay in
// the job even if the point that follows is aborted. A database error gives a null record instead
// of an exception.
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

// Copies the measurement now and returns a function that writes it later, once Check has a point
// to attach it to. The setup, calibration and correction are looked up only when that function
// runs. A model that is no SurveyModelC gives an empty function, and Check then stores the point
// without a measurement.
MeasResultsC::WriterT MeasResultsC::TakeMeasurement()
{
    auto* const model = dynamic_cast<SurveyModelC*>(GetModel());
    if (model == nullptr) {
        return {};
    }
    return [this, model, data = model->GetCurrentMeasurement()](const ODM::DbTechnicalPointRefC& point) {
        OptJobContextC* const context = OptJobContextC::Get(point.GetDatabase());
        const auto measurement = ODM::DbOPTMeasurementC::Create(point, data);
        measurement->SetApplication(m_application);
        measurement->SetSetup(context->GetSetup());
        measurement->SetCalibration(context->GetCalibration());
        measurement->SetCorrection(context->GetCorrection());
        // Abort sets this back to 0 if the transaction does not hold.
        model->m_uStoredMeasurement = measurement.GetUniqueId();
    };
}

/// Before anything is stored.
bool MeasResultsC::ConfirmPlace(const SDI::PositionC& position)
{
    if (!m_bAsking) {
        return true;
    }
    auto* const model = dynamic_cast<ABL::SurveyModelC*>(GetModel());
    model->RenewProposedId();
    // Kept from before the question, because the user answers for this id, whatever the model
    // proposes by the time the box closes.
    const StringC pointId = model->GetPointId();
    using PointT = ODM::DbTechnicalPointC;
    // m_better is emptied as it is handed over, so it counts for one question only. m_replaced
    // stays until StorePoint has used it.
    const auto question = ABL::FindPlaceQuestion(pointId, position, IsPeg(*model) ? PointT::PU_Peg : PointT::PU_Point,
                                                 m_replaced, std::exchange(m_better, {}));
    const bool isConfirmed = !question || GUI::Ask(question->m_iNumber, question->m_strText);
    if (isConfirmed && model->GetPointId() != pointId) {
        model->SetPointId(pointId);  // another point was stored meanwhile
    }
    return isConfirmed;
}

// Runs inside the transaction that Check has opened and under its job lock. It catches no database
// error itself: Check does, and undoes all the records together.
void MeasResultsC::StorePoint(ODM::DbDatabaseC* job, SDI::PositionC position)
{
    auto* const model = dynamic_cast<ABL::SurveyModelC*>(GetModel());
    position.SetCoordinateClass(SDI::PositionC::CC_Measured);
    position.SetCoordinateSourcePos(m_iSource);
    position.SetCoordinateSourceHgt(m_iSource);

    // One abstract point stands for the id, and each store hangs a further technical point on it,
    // so an id that is already in the job is no error here.
    auto id = ODM::DbAbstractPointC::Find(job, model->GetPointId());
    if (id.IsNull()) {
        id = ODM::DbAbstractPointC::Create(job, model->GetPointId());
    }
    if (m_application.IsNull() || m_application->GetApplType() != ODM::DbApplicationC::AT_Farwatch) {
        KeepOtherCodes(id);  // a round brings none, and would look through a year of others
    }
    m_point = ODM::DbTechnicalPointC::Create(job, id, position, m_application);
    // A time set beforehand replaces the point's own. It is cleared only in Complete, so a store
    // that failed can be repeated with the same time.
    if (m_time) {
        m_point->SetTimeStamp(*m_time);
    }
    if (IsPeg(*model)) {
        m_point->SetStatus(ODM::DbTechnicalPointC::TS_OwnCode, 0);
    }
    if (model->IsIndividualId()) {
        m_point->SetStatus(ODM::DbTechnicalPointC::TS_SingleId, 0);
    }
    if (!model->GetCodeName().IsEmpty()) {
        GiveCode(m_point, model->GetCodeName());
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
    // The result record links the point to an application, so without an application the result is
    // not written, though the point is.
    if (const ODM::DbGenericResultC* result = model->GetResult(); result != nullptr && !m_application.IsNull()) {
        m_pointResult = ODM::DbPointResultC::Create(job, result->GetTypeName(), m_application, m_point);
        m_pointResult->SetGenericResult(*result);
    }
    // Emptied in the same step, or the next point would take the place of the same record again.
    ABL::TakePlaceOf(std::exchange(m_replaced, {}), m_point);
    model->SetStoredPoint(m_point);
    // Tells Abort that the model now names a record that is not yet committed.
    m_bInModel = true;
}

// On true the transaction stays open with the point written, and Complete or Abort has to follow.
// On false nothing is left open.
bool MeasResultsC::Check()
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (!VERIFY(dynamic_cast<ABL::SurveyModelC*>(GetModel()) != nullptr) || job == nullptr) {
        return false;
    }
    // Ends a store that was checked but never completed, and empties the members that still
    // describe the point before.
    Abort();
    if (!ReachApplication()) {
        return false;
    }
    // Prism and receiver may move on while the question is open.
    const SDI::PositionC position = dynamic_cast<ABL::SurveyModelPositionI&>(*GetModel()).GetCurrentPosition();
    // Taken before the question for the same reason as the position, so that the two belong
    // together.
    const WriterT writeMeasurement = TakeMeasurement();
    if (!ConfirmPlace(position)) {
        OnRefused();
        return false;
    }
    m_pTransaction = std::make_unique<ODM::DbTransactionC>(job);
    try {
        m_pTransaction->Begin();
        ODM::LockJob(*job);
        // ConfirmPlace returns before its own renewal when m_bAsking is off, so the id has to be
        // renewed here, now that the job is locked and just before the point is written.
        dynamic_cast<ABL::SurveyModelC*>(GetModel())->RenewProposedId();
        StorePoint(job, position);
        if (writeMeasurement) {
            writeMeasurement(m_point);
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        m_pTransaction->HandleError(error);
        Abort();
        return false;
    }
}

// The mean is written in any case, but m_mean is set only if the place found for the point is the
// record of the mean itself.
void MeasResultsC::StoreMean()
{
    const ABL::PointMeanT mean = ABL::StorePointMean(m_point);
    // Where the point is known otherwise, as from typed coordinates, its mean moves nothing.
    if (ABL::FindPlaceOfRow(m_point) == mean.m_record) {
        m_mean = mean;
    }
}

// Needs a Check that returned true. A failed commit goes through Abort, so the model no longer
// names the point; the annotations and the time are then still there for another try.
bool MeasResultsC::Complete()
{
    if (!VERIFY(m_pTransaction != nullptr)) {
        return false;
    }
    try {
        if (m_bAveraging) {
            // In a damaged job the measurement counts without it.
            ODM::StoreWhole(m_point.GetDatabase(), "mean of a point", [this] { StoreMean(); });
        }
        m_pTransaction->Commit();
    } catch (const ODM::DbErrorC& error) {
        m_pTransaction->HandleError(error);
        Abort();
        return false;
    }
    m_pTransaction.reset();
    m_time.reset();
    // The record is committed, so a later Abort must leave it in the model.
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
        // With 100 ids held, the next one makes 101 and the oldest is dropped, so the list stays
        // at 100 however long the survey lasts.
        if (stored.size() > remembered) {
            stored.pop_front();
        }
    }
    return true;
}

// Can be called at any time, also with nothing open. After Complete it only empties the members;
// the committed point stays in the job and in the model.
void MeasResultsC::Abort()
{
    // Check and Complete also come here after HandleError or a failed Begin, when the transaction
    // need not be active any more.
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
    m_mean = {};
}

bool MeasResultsC::Store()
{
    return Check() && Complete();
}

// The caller's records share the transaction of the point. If addRecords returns false or throws a
// database error, the point goes with them, so the job never holds one without the other. Finish
// is called here, whereas after a plain Store the caller has to do it.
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

// Belongs after the commit, since what it reports on must not be undone any more.
void MeasResultsC::Finish()
{
    if (TakesPartInAveraging() && m_reportAveraging) {
        m_reportAveraging();
    }
}

bool MeasResultsC::ShowPointStoreMessage()
{
    // Abort empties m_point, so there is no message for a point that was undone.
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
    // Point 17 at 1000.5, 2000.25 with height 12.3 gives "17,1000.5000,2000.2500,12.3000" and a
    // line end. Without a height the last comma stays, so the line has four fields either way.
    const std::string bytes = (line + height + "\r\n").ToUtf8();
    // Port 0 is the USB entry in the list of InterfaceOutputC.
    return InterfaceOutputC::Send(0, bytes.c_str(), static_cast<int>(bytes.size()), 0);
}

}  // namespace TBL
