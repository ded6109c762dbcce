/*
 * Offers the survey screens one interface for measuring and storing, while the engine behind it
 * holds the state, both faces, the results and the id generator. Measurements run as programs,
 * lists of steps that RunProgram hands to the engine, which in turn is built with a reference to
 * this object. Store is the path to the database: it checks application, measurement and point id,
 * lets MeasResultsC write, and then prepares for the next point. Many methods use the survey model
 * without checking it, so SetSurveyModel has to come first.
 */
#include "TBL_Measurement.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_IdGenerator.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbError.h"
#include "TBL_MeasResults.h"
#include "TBL_MeasStartController.h"
#include "TBL_MeasurementEngine.h"
#include "TBL_OptJobContext.h"
#include "TBL_StationSetup.h"
#include "TBL_SurveyModelState.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_InstrumentSetup.h"

namespace TBL {

MeasurementC::MeasurementC() : m_pEngine(std::make_shared<EngineC>(*this))
{
    m_pEngine->m_pResults = std::make_unique<MeasResultsC>();
}

MeasurementC::~MeasurementC()
{
    // The engine is shared and holds a reference to this object, so it may live longer. It is
    // stopped first and then told to forget, while the object still exists.
    m_pEngine->Deactivate();
    m_pEngine->Forget();
}

void MeasurementC::SetSurveyModel(SurveyModelC* model)
{
    m_pEngine->SetModel(model);
}

SurveyModelC* MeasurementC::GetSurveyModel() const
{
    return m_pEngine->GetModel();
}

void MeasurementC::Activate()
{
    m_pEngine->Activate();
}

void MeasurementC::OnControllerClosed(int)
{
    m_pEngine->Deactivate();
}

GUI::ControllerC* MeasurementC::CreateMeasStartController(unsigned flags)
{
    return new MeasStartControllerC(flags);
}

// A station is recognised by its setup status and time, so the user is asked once per setup and
// again after a new one. A refusal is not remembered: the next call asks again.
bool MeasurementC::MayMeasure()
{
    const TPI::InstrumentSetupC setup = TPI::Sensor()->GetSetup();
    const std::pair station(setup.GetSetupStatus(), setup.GetTime());
    if (m_pEngine->m_confirmedStation != station && ConfirmStation()) {
        m_pEngine->m_confirmedStation = station;
    }
    return m_pEngine->m_confirmedStation == station;
}

int MeasurementC::GetMeasState() const
{
    return m_pEngine->m_iState;
}

bool MeasurementC::IsMeasuring()
{
    return m_pEngine->IsMeasuring();
}

bool MeasurementC::ExecuteAll()
{
    MeasProgramC program;
    // While tracking, the distance on the screen is the one that the user wants.
    if (!m_pEngine->IsTracking() || !GetSurveyModel()->m_pState->IsMeasured()) {
        // Left out only if tracking already has a measured distance; tracking without one still
        // measures first.
        program.Append(MeasProgramC::MP_Measure);
    }
    program.Append(MeasProgramC::MP_Store);
    return RunProgram(program, 0.0, 0.0, false);
}

bool MeasurementC::StartDist()
{
    return m_pEngine->StartDistance();
}

void MeasurementC::StopMeasurement()
{
    m_pEngine->Stop();
}

void MeasurementC::EndAveraging()
{
    m_pEngine->EndAveraging();
}

// True says only that the engine has been given the steps, not that they succeeded.
bool MeasurementC::RunProgram(const MeasProgramC& program, double hz, double v, bool)
{
    m_pEngine->Run(program.GetSteps(), hz, v);
    return true;
}

bool MeasurementC::CanMeasure(SDI::OPTMeasDataC::FaceKindT face)
{
    return TPI::Sensor()->GetFace() == face;
}

// Mode 1 lets the instrument change the face by itself. Any other mode puts a wait in that place,
// and the program pauses until TriggerSecondFace. The first face has to be kept before the second
// measurement, which takes its place in the model.
bool MeasurementC::StartTwoFaces(int mode, int, int)
{
    constexpr int byItself = 1;
    MeasProgramC program;
    program.Append(MeasProgramC::MP_Measure);
    program.Append(MeasProgramC::MP_KeepFirst);
    program.Append(mode == byItself ? int(MeasProgramC::MP_ChangeFace) : MP_WAIT_FOR_USER);
    program.Append(MeasProgramC::MP_Measure);
    program.Append(MeasProgramC::MP_KeepSecond);
    program.Append(MeasProgramC::MP_Average);
    program.Append(MeasProgramC::MP_Store);
    return RunProgram(program, 0.0, 0.0, false);
}

bool MeasurementC::IsWaitingForSecondFaceMeasTrigger() const
{
    return m_pEngine->IsPaused();
}

bool MeasurementC::TriggerSecondFace(int)
{
    if (!m_pEngine->IsPaused()) {
        return false;
    }
    m_pEngine->Trigger();
    return true;
}

void MeasurementC::SetSecondFace(const SDI::OPTMeasDataC& measurement)
{
    m_pEngine->m_second = measurement;
}

bool MeasurementC::HasBothFaces() const
{
    return m_pEngine->m_first && m_pEngine->m_second;
}

// Both faces are dropped once the average is made and shown, so HasBothFaces is false until a new
// pair is complete and an old face cannot be paired with a new one.
void MeasurementC::AverageFaces(int)
{
    CreateTwoFaceAverage(true);
    CreateTwoFaceAverageResult(true);
    m_pEngine->m_first.reset();
    m_pEngine->m_second.reset();
}

void MeasurementC::TakeMeasurement(unsigned short handle)
{
    m_pEngine->TakeReading(handle);
}

OBS::SubjectC* MeasurementC::GetDistSubject()
{
    return &m_pEngine->m_distSubject;
}

bool MeasurementC::HasTimeStamps() const
{
    TPI::InstrumentInfoC instrument;
    return instrument.Get();
}

void MeasurementC::SetMeasMode(int) {}

bool MeasurementC::HasBacksight() const
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (job == nullptr) {
        return false;
    }
    try {
        const auto setup = OptJobContextC::Get(job)->GetSetup();
        // Only the one setup that ResetBacksight noted is passed over, so a new setup with a
        // backsight counts again.
        return !setup.IsNull() && !setup->GetBacksightPoint().IsNull() &&
               setup.GetUniqueId() != m_pEngine->m_uForgottenBacksight;
    } catch (const ODM::DbErrorC& error) {  // the card is out
        API::Log(nullptr, 6, "Looking for the backsight: %s", error.what());
        return false;
    }
}

// The stored setup is not touched. The engine merely notes its id, which HasBacksight compares.
void MeasurementC::ResetBacksight()
{
    if (HasBacksight()) {
        ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
        m_pEngine->m_uForgottenBacksight = OptJobContextC::Get(job)->GetSetup().GetUniqueId();
    }
}

void MeasurementC::AttachCamera(CameraServiceC* camera)
{
    m_pEngine->m_pCamera = camera;
}

bool MeasurementC::HasMeasurement()
{
    if (GetSurveyModel() != nullptr && GetSurveyModel()->m_pState->IsMeasured()) {
        return true;
    }
    constexpr int seconds = 10;  // an unattended station has to go on
    GUI::ShowHostMessage(HT_NoMeasurement, {}, seconds, GUI::MessageDialogC::MBR_Ok);
    return false;
}

bool MeasurementC::IsOnHold()
{
    return m_pEngine->IsWaiting();
}

bool MeasurementC::PrepareStore()
{
    return ValidateMeasData();
}

MeasResultsC* MeasurementC::GetMeasResults() const
{
    return m_pEngine->m_pResults.get();
}

// While tracking, the running measurement is kept for the next point. Otherwise it is dropped,
// here and in the sensor, so that one measurement is not stored as two points. The id moves on in
// both cases.
void MeasurementC::AfterStore()
{
    if (!m_pEngine->IsTracking()) {
        GetSurveyModel()->m_pState->DropMeasurement();
        TPI::Sensor()->ResetDist();
    }
    GetIdGenerator()->Advance();
}

ABL::IdGeneratorC* MeasurementC::GetIdGenerator() const
{
    return m_pEngine->m_pIdGenerator.get();
}

// Tells whether the position was reckoned with values that no longer hold. If the point was
// measured with a reflector height of 1.50 and the configuration now says 1.80, the answer is
// true; the same goes for instrument height, orientation and station position. Without a
// measurement there is nothing to renew.
bool MeasurementC::NeedsPositionUpdate()
{
    const SurveyModelC::StateT& state = *GetSurveyModel()->m_pState;
    TPI::InstrumentSetupC setup;
    setup.Get();
    return state.IsMeasured() &&
           (state.m_measurement.GetReflectorHeight() != GetSurveyModel()->GetMeasConfig().GetReflectorHeight() ||
            setup.GetInstrumentHeight() != state.m_setup.GetInstrumentHeight() ||
            setup.GetOrientation() != state.m_setup.GetOrientation() ||
            !(setup.GetStationPosition() == state.m_setup.GetStationPosition()));
}

ODM::DbApplicationRefC MeasurementC::GetApplicationRecord(const StringC& name, int kind, int applicationId,
                                                          unsigned version)
{
    return GetMeasResults()->GetApplicationRecord(name, kind, applicationId, version);
}

ODM::DbApplicationRefC MeasurementC::CreateApplicationRecord(const StringC& name, int kind, int applicationId,
                                                             unsigned version)
{
    return MeasResultsC::CreateApplicationRecord(name, kind, applicationId, version);
}

GUI::ControllerC* MeasurementC::CreatePntAverageController(ODM::DbDatabaseC* job)
{
    return new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(job, GetMeasResults()->GetAveragedPoint()));
}

// True does not always mean that a point was stored: without an application there is nothing to
// do, and that counts as success. An application that was asked for but cannot be reached gives
// false.
bool MeasurementC::Store()
{
    if (!GetMeasResults()->ReachApplication()) {
        return false;
    }
    if (GetMeasResults()->GetApplication().IsNull()) {
        GetMeasResults()->Abort();  // or they would still name the point before
        return true;
    }
    // The order matters: the checks that need no database come first, and Store, which may ask the
    // user and write, comes last.
    if (!HasMeasurement() || IsOnHold() || !PrepareStore() || !GetMeasResults()->Store()) {
        return false;
    }
    // Before AfterStore, which drops the measurement and moves on to the next id.
    GetMeasResults()->Finish();
    AfterStore();
    return true;
}

bool MeasurementC::ValidateMeasData()
{
    if (GetSurveyModel()->GetPointId().IsEmpty()) {
        GUI::ShowInfoText(GUI::FormatText(0, HT_LineMissing, StringC(0, HT_PointId)));
        return false;
    }
    // Gives no message of its own; in Store, HasMeasurement has already told the user.
    return GetSurveyModel()->m_pState->IsMeasured();
}

void MeasurementC::CaptureFace1()
{
    // The model's current measurement is the next one as soon as the second face is measured, so
    // the first is kept in the engine.
    m_pEngine->m_first = GetSurveyModel()->GetCurrentMeasurement();
}

void MeasurementC::CaptureFace2()
{
    m_pEngine->m_second = GetSurveyModel()->GetCurrentMeasurement();
}

void MeasurementC::CreateTwoFaceAverage(bool)
{
    m_pEngine->AverageFaces();
}

void MeasurementC::CreateTwoFaceAverageResult(bool)
{
    m_pEngine->ShowAverage();
}

}  // namespace TBL
