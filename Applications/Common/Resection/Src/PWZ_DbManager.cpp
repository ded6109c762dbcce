/*
 * Turns a computed resection into records of the measurement job, gathered around one application
 * record: known points, station, setup, measured points, measurements, residuals and images. Store
 * runs these steps in a fixed order, because they leave references in members and in the targets
 * for later steps, and stops at the first that returns false. The targets get new ids and points
 * on the way, so the constructor notes the old ones and RestoreTargets puts them back. Their
 * measurements stay as taken; the new orientation and scale go into copies.
 */
#include "PWZ_DbManager.h"

#include "ABL_AppConfigModel.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GMAT_DateTime.h"
#include "MAT_Angle.h"
#include "MAT_Inverse.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbApplication.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbImgImageInstance.h"
#include "ODM_DbJob.h"
#include "ODM_DbLock.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbOPTMeasurement.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbResectionPointResultAccessor.h"
#include "ODM_DbResectionResultAccessor.h"
#include "PWZ_Resection.h"
#include "PWZ_ResectionResultsModel.h"
#include "TBL_MeasResults.h"
#include "TBL_OptJobContext.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentInfo.h"

#include <cmath>

namespace PWZ {
namespace {

using PositionT = SDI::PositionC;
using ResultT = ODM::DbResectionResultAccessorC;

/// How the records tell what a target served for.
int GetUsageCode(const ResectionTarget& target)
{
    // TU_Position is 2 and TU_Height 4, so a target that serves for both holds 6, which needs a
    // case of its own. A value outside the enum fails the VERIFY and is still recorded as RU_None.
    switch (target.GetUsage()) {
        case ResectionTarget::TU_PositionAndHeight:
            return ResultT::RU_3D;
        case ResectionTarget::TU_Position:
            return ResultT::RU_2D;
        case ResectionTarget::TU_Height:
            return ResultT::RU_1D;
        default:
            VERIFY(target.GetUsage() == ResectionTarget::TU_None);
            return ResultT::RU_None;
    }
}

/// Without a height on either side the plan decides.
bool IsFartherThan(double distance, const PositionT& a, const PositionT& b)
{
    // Plan and height are tested apart, not as one slope distance: with a limit of 0.001 m,
    // offsets of 0.0009 m in both still count as the same place. A comparison with a NaN height is
    // false, which is what leaves the decision to the plan.
    return GetPlanDistance(a, b) > distance || std::abs(a.GetHeight() - b.GetHeight()) > distance;
}

StringC GetOutlierText(const TargetResidualsT& residuals)
{
    StringC text;
    const auto add = [&](const MAT::ResidualValue& residual, const StringC& name) {
        if (residual.outlier != 0) {
            // The separator is put only before a later name: outliers in direction and height give
            // the direction text, then " + Ht", while no outlier gives an empty text.
            text += text.IsEmpty() ? name : " + " + name;
        }
    };
    add(residuals.m_direction, StringC(0, HT_DirectionOutlier));
    add(residuals.m_distance, StringC(0, HT_DistanceOutlier));
    add(residuals.m_height, "Ht");
    return text;
}

}  // namespace

// The model must already have its resection, which is dereferenced here. The coordinate source is
// settled now, but CreateApplication asks the model again, so the choice between Helmert and free
// station must not change before Store is done.
DbManager::DbManager(ResectionResultsModel& model, ODM::DbDatabaseC& job)
    : m_model(model),
      m_resection(*model.GetResection()),
      m_job(job),
      m_iCoordinateSource(model.IsUsingHelmert() ? PositionT::CSRC_Helmert : PositionT::CSRC_FreeStation)
{
    for (const auto& target : m_resection.Targets()->GetAll()) {
        m_pointsBefore.push_back(
            {target, target->GetPointId(), target->GetTechPointSource(), target->GetTechPointComputed()});
    }
}

// Undoes what CreateTargetSourcePoints and CreateTargetPoints set in the targets. After a failed
// store they would otherwise keep changed ids and refer to records that do not stay in the job.
void DbManager::RestoreTargets()
{
    for (const PointsT& points : m_pointsBefore) {
        points.m_pTarget->SetPointId(points.m_strId);
        points.m_pTarget->SetTechPointSource(points.m_source);
        points.m_pTarget->SetTechPointComputed(points.m_computed);
    }
}

// To be called before Store, which copies the instrument and the calibration from the job context
// into its records. When one of them cannot be read, the context keeps the one it had.
void DbManager::UpdateInstrumentAndCalibration()
{
    TBL::OptJobContextC* const context = TBL::OptJobContextC::Get(&m_job);
    if (TPI::InstrumentInfoC instrument; instrument.Get()) {
        context->SetInstrument(instrument);
    }
    if (TPI::CalibrationC calibration; calibration.Get()) {
        context->SetCalibration(calibration);
    }
    API::Log(m_resection.GetUser().m_szLogChannel, 3, "Updated instrument and calibration in current meas job");
}

// False when no correction could be read; no record is created then.
bool DbManager::StoreCorrection()
{
    TPI::CorrectionC correction;
    if (!correction.Get()) {
        return false;
    }
    ODM::DbOPTCorrectionC::Create(&m_job, correction);
    return true;
}

bool DbManager::Store()
{
    // At least one target is needed, because CreateApplication takes its time from the first. A
    // manager stores once: on a second call m_refApplication is set, and it returns false before
    // writing.
    if (!VERIFY(m_resection.Targets()->Count() > 0) || !VERIFY(m_refApplication.IsNull())) {
        return false;
    }
    ODM::LockJob(m_job);
    try {
        // The station comes before the setup that stands on it, and the computed points before the
        // measurements and residuals that hang on them. Images come last, as they need setup,
        // station and computed points alike.
        return CreateApplication() && CreateTargetSourcePoints() && CreateStationPoint() && CreateInstrumentSetup() &&
               CreateTargetPoints() && CreateMeasurements() && CreatePointResults() && StoreSetupResult() &&
               CreateImages();
    } catch (const ODM::DbErrorC&) {
        throw;  // the caller tells the user
    } catch (const std::exception& error) {
        API::Log(m_resection.GetUser().m_szLogChannel, 3, "std error: %s", error.what());
        // A string literal is never null, so the condition is false: VERIFY gets its text to
        // report and the caller gets false.
        return VERIFY(!"no error");
    }
}

bool DbManager::CreateApplication()
{
    constexpr double beforeFirstTarget = 6e-6;  // days

    const ResectionUserT& user = m_resection.GetUser();
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(user.m_iApplicationId, version));
    m_refApplication = ODM::DbApplicationC::Create(
        &m_job, user.m_szRecordName, ODM::DbApplicationC::RK_TotalStation,
        m_model.IsUsingHelmert() ? ODM::DbApplicationC::AT_Helmert : ODM::DbApplicationC::AT_FreeStation);
    m_refApplication->SetVersion(version.GetNumber());
    // 6e-6 days are about 0.52 s: application and setup are dated just before the first target, so
    // that its measurement does not seem older than the setup it belongs to. The moment of storing
    // goes into the time stamp instead.
    const double time = m_resection.Targets()->GetAll().front()->GetMeasurement().GetTime() - beforeFirstTarget;
    m_refApplication->SetCreationTime(time);
    m_refApplication->SetTimeStamp(GMAT::Now());
    m_refApplication->SetInstrument(TBL::OptJobContextC::Get(&m_job)->GetInstrument());
    m_resection.GetSetupComputed().SetTime(time);
    API::Log(user.m_szLogChannel, 3, "Application created.");
    return true;
}

// Overwrites the class and source that a copied position brings along, so the copy of a known
// point counts as control here whatever it was before. Plan and height get the same source.
void DbManager::MarkPosition(PositionT& position, int coordinateClass) const
{
    position.SetCoordinateClass(coordinateClass);
    position.SetCoordinateSubClass(PositionT::CSC_OPT);
    position.SetInstrumentGroup(PositionT::IG_OPT);
    position.SetCoordinateSourcePos(m_iCoordinateSource);
    position.SetCoordinateSourceHgt(m_iCoordinateSource);
}

ODM::DbTechnicalPointRefC DbManager::CreateTechnicalPoint(const StringC& id, const PositionT& position)
{
    if (!VERIFY(!id.IsEmpty())) {
        return {};
    }
    // The abstract point stands for the id and may carry several technical points, such as the
    // control and the measured one of a target. An existing one is therefore used again, and only
    // a missing one is created.
    ODM::DbAbstractPointRefC name = ODM::DbAbstractPointC::Find(&m_job, id);
    if (name.IsNull()) {
        name = ODM::DbAbstractPointC::Create(&m_job, id);
    }
    return ODM::DbTechnicalPointC::Create(&m_job, name, position, m_refApplication);
}

/// The job's own record of a known point, null when it is still to be created. Another point that already has the id
/// keeps it and stays where it is, since stations and sets stand on it; then the id becomes a free one.
ODM::DbTechnicalPointRefC DbManager::FindCopy(StringC& id, const ODM::DbTechnicalPointRefC& known) const
{
    constexpr double samePlace = 0.001;

    if (known.GetDatabase() == &m_job) {
        return known;  // the copy of a measured one would be known for ever
    }
    const PositionT position = TBL::ToGrid(known->GetPosition());  // the receiver stores other coordinates
    const StringC wanted = id;
    // A control point with the id is the same one if it lies within 1 mm. Without one, a place
    // within FAR_FROM_MEAN may share the id, and the null control tells the caller to create the
    // record. If control "A" lies 5 mm off, 0.005 > 0.001, so the search goes on with the first
    // substitute for "A".
    for (int i = 1;; ++i) {
        const auto control = ODM::DbTechnicalPointC::Find(&m_job, id, PositionT::CCF_Control);
        const auto existing = control.IsNull() ? ABL::FindPlace(ODM::DbAbstractPointC::Find(&m_job, id)) : control;
        const double reach = control.IsNull() ? ABL::FAR_FROM_MEAN : samePlace;
        if (existing.IsNull() || !IsFartherThan(reach, TBL::ToGrid(existing->GetPosition()), position)) {
            return control;
        }
        // Formed from the id first wanted, not from the last try, so that substitutes do not nest.
        id = FormatFreeId(wanted, i);
    }
}

bool DbManager::CreateTargetSourcePoints()
{
    int created = 0;
    for (const auto& target : m_resection.Targets()->GetAll()) {
        if (!VERIFY(!target->GetTechPointSource().IsNull())) {
            return false;
        }
        // A copy, since FindCopy may replace it by a free id. The target takes the result over
        // below, so that CreateTargetPoints files the measured point under the same id as its
        // control point.
        StringC id = target->GetPointId();
        auto point = FindCopy(id, target->GetTechPointSource());
        if (point.IsNull()) {
            PositionT position = target->GetTechPointSource()->GetPosition();
            MarkPosition(position, PositionT::CC_Control);
            point = CreateTechnicalPoint(id, position);
            ++created;
        }
        if (point.IsNull()) {
            return false;
        }
        point->SetFlags(1, 0);
        target->SetPointId(id);
        // From here on the target refers to the job's own copy, and it is this copy that the point
        // results and the setup result name as the known point.
        target->SetTechPointSource(point);
    }
    API::Log(m_resection.GetUser().m_szLogChannel, 3, "Target source points created: %d.", created);
    return true;
}

StringC DbManager::FormatFreeId(const StringC& id, int number) const
{
    const ResectionUserT& user = m_resection.GetUser();
    // A number past the limit is reported but still formatted, so the search of the callers goes
    // on until an id is free.
    VERIFY(number <= user.m_iLastStationIdTry);
    StringC free;
    free.Format(user.m_szStationIdFormat, id, number);
    return free;
}

bool DbManager::IsTakenForStation(ODM::DbDatabaseC* job, const StringC& id, const PositionT& station)
{
    // A reference point takes the id wherever it lies, even on the same spot. Other points take it
    // only when they are farther than FAR_FROM_MEAN from the new station; one close by, or without
    // a place, shares it.
    if (!ODM::DbTechnicalPointC::Find(job, id, PositionT::CCF_Reference).IsNull()) {
        return true;
    }
    const auto point = ABL::FindPlace(ODM::DbAbstractPointC::Find(job, id));
    return !point.IsNull() && IsFartherThan(ABL::FAR_FROM_MEAN, TBL::ToGrid(ABL::GetPlace(point)), station);
}

StringC DbManager::GetFreeStationId(const StringC& id) const
{
    StringC free = id;
    // The plain id is tested first, so a free one comes back unchanged and try 1 is formed only
    // once it proves taken.
    for (int i = 1; IsTakenForStation(&m_job, free, m_resection.GetSetupComputed().GetStationPosition()); ++i) {
        free = FormatFreeId(id, i);
    }
    return free;
}

bool DbManager::CreateStationPoint()
{
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupComputed();
    const StringC id = GetFreeStationId(setup.GetStationId());
    if (!VERIFY(!id.IsEmpty())) {
        return false;
    }
    m_refStationTechPoint = TBL::CreateStation(&m_job, id, setup.GetStationPosition(), m_refApplication);
    // The setup must carry the id really used: CreateInstrumentSetup writes it next and would
    // otherwise store the one that was asked for.
    m_resection.GetSetupComputed().SetStationId(id);
    if (const StringC code = m_model.GetPointCode(); !code.IsEmpty()) {
        const auto descriptor = ODM::DbCodeDescriptorC::FindOrCreate(&m_job, code, ODM::DbCodeDescriptorC::CK_Point,
                                                                     m_model.GetPointCodeFlag());
        if (!VERIFY(!descriptor.IsNull())) {
            return false;
        }
        ODM::DbCodeInstanceC::Create(descriptor, m_refStationTechPoint)->SetTime(m_refApplication->GetCreationTime());
    }
    API::Log(m_resection.GetUser().m_szLogChannel, 3, " Station point %S created.", id);
    return true;
}

bool DbManager::CreateInstrumentSetup()
{
    TBL::OptJobContextC* const context = TBL::OptJobContextC::Get(&m_job);
    m_refInstrumentSetup = ODM::DbOPTInstrumentSetupC::Create(m_refStationTechPoint, m_resection.GetSetupComputed(),
                                                              context->GetInstrument());
    m_refApplication->SetSetup(m_refInstrumentSetup);
    // The job context gets the setup too, so that it names the same current setup as the
    // application record.
    context->SetSetup(m_refInstrumentSetup);
    API::Log(m_resection.GetUser().m_szLogChannel, 3, "Instrument Setup created.");
    return true;
}

SDI::OPTMeasDataC DbManager::GetScaledMeasurement(const ResectionTarget& target) const
{
    SDI::OPTMeasDataC measurement = target.GetMeasurement();
    // Distances were measured with the current scale, so only the ratio is applied: from 1.0001 to
    // 1.0003 it is about 1.0002, and 100 m become 100.02 m. Points and measurements both come
    // through here and agree as long as the model's scales do not change in between.
    if (m_model.WantApplyComputedScale() && m_model.GetNewScale() != m_model.GetCurrentScale()) {
        measurement.ScaleDistance(m_model.GetNewScale() / m_model.GetCurrentScale());
    }
    return measurement;
}

bool DbManager::CreateTargetPoints()
{
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupComputed();
    for (const auto& target : m_resection.Targets()->GetAll()) {
        PositionT position;
        // The direction goes in as measured, with the orientation correction beside it. Adding the
        // correction in GetScaledMeasurement already would count it twice here.
        const int answer = MAT::Polar(setup.GetStationPosition(), GetScaledMeasurement(*target), position,
                                      m_resection.GetOrientationCorrection(), setup.GetInstrumentHeight());
        const bool isComputed = answer == MAT::MAT_2DSolution || answer == MAT::MAT_3DSolution;
        // Set after Polar, which fills the position. The quality is that of the position measured
        // from the old station.
        position.SetQuality(target->GetMeasuredPosition().GetQuality());
        // Even without a solution the point is created, as class CC_None, because the measurement
        // record needs a point to hang on.
        MarkPosition(position, isComputed ? PositionT::CC_Measured : PositionT::CC_None);
        const auto point = CreateTechnicalPoint(target->GetPointId(), position);
        if (point.IsNull()) {
            return false;
        }
        point->SetTimeStamp(target->GetMeasurement().GetTime());
        point->SetFlags(1, 0);
        target->SetTechPointComputed(point);
    }
    API::Log(m_resection.GetUser().m_szLogChannel, 3, "Targets points created.");
    return true;
}

double DbManager::AdjustHz(double hz) const
{
    hz += m_resection.GetOrientationCorrection();
    // The call inside VERIFY does the work. For 6.0 rad and a correction of 0.5 the sum is 6.5,
    // past the full circle of about 6.283, and has to be brought back into range.
    VERIFY(MAT::AdjustAngle(hz));
    return hz;
}

bool DbManager::CreateMeasurements()
{
    TBL::OptJobContextC* const context = TBL::OptJobContextC::Get(&m_job);
    for (const auto& target : m_resection.Targets()->GetAll()) {
        SDI::OPTMeasDataC measurement = GetScaledMeasurement(*target);
        // The record belongs to the new setup and so holds the direction in its orientation; the
        // target keeps the reading of the old one.
        measurement.SetHz(AdjustHz(measurement.GetHz()));
        const auto record = ODM::DbOPTMeasurementC::Create(target->GetTechPointComputed(), measurement);
        record->SetFlags(1, 0);
        record->SetApplication(m_refApplication);
        record->SetSetup(m_refInstrumentSetup);
        record->SetCalibration(context->GetCalibration());
        record->SetCorrection(context->GetCorrection());
        record->SetGenericResult(target->GetGenericResult());
    }
    m_refApplication->SetFlags(8, 0);
    API::Log(m_resection.GetUser().m_szLogChannel, 3, "OPT measurements created.");
    return true;
}

bool DbManager::CreatePointResults()
{
    int number = 0;
    for (const auto& target : m_resection.Targets()->GetAll()) {
        // Numbered from 1 in list order, over targets that took no part too, so the numbers match
        // the slots of StoreSetupResult.
        const std::string role = "Target " + std::to_string(++number);
        const auto record =
            ODM::DbPointResultC::Create(&m_job, role.c_str(), m_refApplication, target->GetTechPointComputed());
        record->SetFlags(2, 0);
        ODM::DbResectionPointResultAccessorC result(record->GetGenericResult());
        result.SetKnownPoint(target->GetTechPointSource());

        const TargetResidualsT residuals = m_resection.Results()->GetResiduals(*target);
        const auto write = [&](void (ODM::DbResectionPointResultAccessorC::*set)(double), double value) {
            // An undefined residual is left out of the record. Writing a zero instead would make a
            // target that took no part look like a perfect fit.
            if (IsValueDefined(&value)) {
                (result.*set)(value);
            }
        };
        write(&ODM::DbResectionPointResultAccessorC::SetDirection, residuals.m_direction.value);
        write(&ODM::DbResectionPointResultAccessorC::SetDistance, residuals.m_distance.value);
        write(&ODM::DbResectionPointResultAccessorC::SetEasting, residuals.m_dEasting);
        write(&ODM::DbResectionPointResultAccessorC::SetNorthing, residuals.m_dNorthing);
        write(&ODM::DbResectionPointResultAccessorC::SetHeight, residuals.m_height.value);
        result.SetUsage(GetUsageCode(*target), target->ReflectorUsageToString());
        result.SetRemark(GetOutlierText(residuals));
    }
    return true;
}

bool DbManager::StoreSetupResult()
{
    const ResectionResults& results = *m_resection.Results();
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupComputed();
    const PositionT& station = setup.GetStationPosition();
    ResultT result(m_refApplication->GetGenericResult());

    const auto& targets = m_resection.Targets()->GetAll();
    for (int slot = 1; slot <= ResultT::MAX_TARGETS; ++slot) {
        // Slots count from 1 and the vector from 0: slot 1 takes targets[0]. With three targets,
        // the slots from 4 on are written as empty, so that each slot has a defined content.
        if (const auto i = static_cast<std::size_t>(slot) - 1; i < targets.size()) {
            result.SetTarget(slot, targets[i]->GetTechPointSource(), targets[i]->GetTechPointComputed(),
                             GetUsageCode(*targets[i]));
        } else {
            result.SetTarget(slot, {}, {}, ResultT::RU_None);
        }
    }
    // The scale alone does not tell whether it was computed, since 1.0 is also its initial value;
    // so it is written only with the flag set.
    if (results.IsScaleComputed()) {
        result.SetScale(results.GetScale());
    }
    // With four targets for the position and a last solution for the height from two, the record
    // says 2 if the user stores the last count and 4 otherwise.
    result.SetTargetCount(m_resection.GetUser().m_bStoresLastCount ? results.GetTargetCount()
                                                                   : results.GetPositionObservationCount());
    if (results.IsHelmert()) {
        result.SetHeightWeighting(m_resection.GetHeightWeighting());
    } else {
        const bool isRobust = m_resection.GetWeighting() != 0;
        result.SetWeighting(StringC(0, isRobust ? HT_RobustWeighting : HT_StandardWeighting), isRobust ? 1 : 0);
    }

    const ODM::DbJobRefC job = m_job.GetJob();
    result.SetMeasJob(m_job.GetJobName(), job->GetCreator());
    if (!m_model.GetControlJob().IsEmpty()) {
        result.SetControlJob(m_model.GetControlJob());
    }
    result.SetSigmas(setup.GetOrientationSigma(), station.GetQuality().GetSigma(2), station.GetQuality().GetSigma(0),
                     station.GetQuality().GetSigma(5));
    // 7 and 5 differ in the bit of value 2, which is thus set just when the computed height is
    // applied.
    result.SetOptions(m_model.GetApplyComputedHeight() ? 7 : 5);
    result.SetValue1(1);
    result.SetOrientationCorrection(m_resection.GetOrientationCorrection());
    // One without a name was only assumed, for an instrument that had no station.
    if (const SDI::OPTSetupDataC& old = m_resection.GetSetupOld(); !old.GetStationId().IsEmpty()) {
        const bool hasHeight = station.GetCRS().GetHeightKind() != SDI::CrsC::HK_None;
        result.SetOldStation(old.GetStationPosition().GetEasting(), old.GetStationPosition().GetNorthing(),
                             hasHeight ? old.GetStationPosition().GetHeight() : GMP::UNDEFINED);
    }
    m_refApplication->SetFlags(1, 0);
    return true;
}

void DbManager::AttachImages(const DbImageCollection& images, const ODM::DbTechnicalPointRefC& point)
{
    for (const ODM::DbImgImageRefC& image : images.GetAll()) {
        if (image.IsInDB()) {  // the user may have deleted it meanwhile
            // Needs the setup from CreateInstrumentSetup. The direction is shifted in the image
            // record itself, not in a copy, so an image must pass here only once: a second pass
            // would turn it by the correction again.
            image->SetSetup(m_refInstrumentSetup);
            image->SetHz(AdjustHz(image->GetHz()));
            ODM::DbImgImageInstanceC::Create(image, point);
        }
    }
}

bool DbManager::CreateImages()
{
    // These get an instance with a null point: they belong to the setup but show no target or
    // station.
    AttachImages(m_model.GetOtherImages(), {});
    for (const auto& target : m_resection.Targets()->GetAll()) {
        AttachImages(target->GetImages(), target->GetTechPointComputed());
    }
    AttachImages(m_model.GetStationImages(), m_refStationTechPoint);
    API::Log(m_resection.GetUser().m_szLogChannel, 3, "Images created.");
    return true;
}

}  // namespace PWZ
