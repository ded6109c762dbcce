/*
 * Puts the results of a resection into model items for display and carries the accepted setup and
 * scale on to the instrument and the job. A calculation runs the position pass, then the height
 * pass, selects the first solution and refreshes the items through UpdateResults.
 * PrepareComputedSetup works the user's choices into the selected setup, Store writes to the job,
 * and ActivateComputedSetup puts the setup into force. The Resection is held by plain pointer and
 * shared with the caller, so it must outlive its use here.
 */
#include "PWZ_ResectionResultsModel.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GMAT_Constants.h"
#include "MAT_Angle.h"
#include "ODM_StoreWhole.h"
#include "PWZ_DbManager.h"
#include "PWZ_Resection.h"
#include "TBL_SurveyModel.h"
#include "TPI_Correction.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace PWZ {

using SDI::OPTCorrectionC;

ResectionResultsModel::ResectionResultsModel()
{
    for (const int item : {MI_Easting, MI_Northing, MI_Height, MI_NewOrientation, MI_InstrumentHeight, MI_CurrentScale,
                           MI_CurrentScalePpm, MI_ComputedScale, MI_ComputedScalePpm, MI_NewScale, MI_NewScalePpm,
                           MI_EastingSigma, MI_NorthingSigma, MI_HeightSigma, MI_NewOrientationSigma}) {
        VERIFY(AddItem(item, VT_Real));
    }
    for (const int item : {MI_ApplyComputedHeight, MI_WeightingRobust, MI_ApplyComputedScale, MI_DisplayPpm}) {
        VERIFY(AddItem(item, VT_Boolean));
    }
    for (const int item : {MI_StationId, MI_PointCode, MI_ControlJob}) {
        VERIFY(AddItem(item, VT_WString));
    }
    // Reset writes to items, so it has to wait until they have been added.
    Reset();
}

void ResectionResultsModel::SetSurveyModel(TBL::SurveyModelC* model)
{
    VERIFY(model != nullptr);
    SetModel(model);
}

// Gives null when no model is set or it is of another type, so callers have to test the result.
TBL::SurveyModelC* ResectionResultsModel::GetSurveyModel() const
{
    return dynamic_cast<TBL::SurveyModelC*>(GetModel());
}

void ResectionResultsModel::SetResection(Resection* resection)
{
    VERIFY(resection != nullptr);
    m_pResection = resection;
}

// A missing resection is reported but still returned as null, which is why callers test it again
// before use.
Resection* ResectionResultsModel::GetResection() const
{
    VERIFY(m_pResection != nullptr);
    return m_pResection;
}

// Restores the choices on height and scale and reads scale and instrument height anew from the
// instrument. Robust weighting and the ppm display keep their setting.
void ResectionResultsModel::Reset()
{
    SetStationId({});
    SetApplyComputedHeight(true);
    SetApplyComputedScale(false);
    VERIFY(SetItemVal(MI_ComputedScalePpm, 0.0));
    UpdateCurrentScale();
    ReadInstrumentHeight();
}

bool ResectionResultsModel::GetSwitch(int item) const
{
    bool isOn = false;
    GetItemVal(item, isOn);  // an empty one is off
    return isOn;
}

void ResectionResultsModel::SetStationId(const StringC& id)
{
    VERIFY(SetItemVal(MI_StationId, id));
}

void ResectionResultsModel::SetControlJob(const StringC& name)
{
    VERIFY(SetItemVal(MI_ControlJob, name));
}

void ResectionResultsModel::SetPointCode(const StringC& code, bool fromList)
{
    VERIFY(SetItemVal(MI_PointCode, code));
    m_bPointCodeFromList = fromList;
}

// Passes the weighting on to the resection but calculates nothing, so the results shown stay those
// of the former weighting until the next calculation.
void ResectionResultsModel::SetWeightingRobust(bool on)
{
    VERIFY(SetItemVal(MI_WeightingRobust, on));
    if (Resection* const resection = GetResection()) {
        resection->SetWeighting(on ? 1 : 0);
    }
}

void ResectionResultsModel::SetApplyComputedHeight(bool on)
{
    VERIFY(SetItemVal(MI_ApplyComputedHeight, on));
}

void ResectionResultsModel::SetApplyComputedScale(bool on)
{
    VERIFY(SetItemVal(MI_ApplyComputedScale, on));
}

void ResectionResultsModel::SetDisplayPpm(bool on)
{
    VERIFY(SetItemVal(MI_DisplayPpm, on));
}

double ResectionResultsModel::GetCurrentScale() const
{
    double scale = 1.0;
    VERIFY(GetItemVal(MI_CurrentScale, scale));
    return scale;
}

double ResectionResultsModel::GetNewScale() const
{
    double scale = GetCurrentScale();
    GetItemVal(MI_NewScale, scale);  // without a computed scale nothing changes
    return scale;
}

float ResectionResultsModel::GetInstrumentHeight() const
{
    double height = 0.0;
    VERIFY(GetItemVal(MI_InstrumentHeight, height));
    return static_cast<float>(height);
}

// The height has to agree in four places: the item, the instrument, the survey model and the old
// setup of the resection. The measurements already taken are shifted too, but no new calculation
// is started.
void ResectionResultsModel::SetInstrumentHeight(float height)
{
    VERIFY(SetItemVal(MI_InstrumentHeight, static_cast<double>(height)));
    TBL::SurveyModelC* const survey = GetSurveyModel();
    if (!VERIFY(survey != nullptr)) {
        return;
    }
    TPI::InstrumentSetupC setup = survey->GetSetup();
    if (setup.GetSetupStatus() == SDI::OPTSetupDataC::ISS_NullState && GetResection() != nullptr) {
        setup = GetResection()->GetSetupOld();  // the instrument is silent, or its station was taken away
    }
    setup.SetInstrumentHeight(height);
    setup.SetInstrHeightSource(SDI::OPTMeasDataC::DS_UserSpecified);
    setup.Activate();  // else the computed station brings the height along
    survey->SetSetup(setup);
    if (Resection* const resection = GetResection()) {
        // The former height must be read before SetSetupOld replaces it. From 1.500 to 1.620 the
        // measurements are shifted by 0.120; in the other order the shift would be 0.
        const double before = resection->GetSetupOld().GetInstrumentHeight();
        GetMeasured().ShiftInstrumentHeight(height - before);
        resection->SetSetupOld(setup);
    }
}

// Dereferences the resection without a test, so callers must have made sure that there is one.
ResectionTargetList ResectionResultsModel::GetMeasured() const
{
    return *GetResection()->Targets();
}

// Takes the height from the instrument to the item and the survey model. The resection is not
// told, unlike in SetInstrumentHeight.
void ResectionResultsModel::ReadInstrumentHeight()
{
    TPI::InstrumentSetupC setup;
    if (!setup.Get()) {
        VERIFY(SetItemVal(MI_InstrumentHeight, 0.0));  // no station yet
        return;
    }
    VERIFY(SetItemVal(MI_InstrumentHeight, static_cast<double>(setup.GetInstrumentHeight())));
    if (TBL::SurveyModelC* const survey = GetSurveyModel()) {
        survey->SetSetup(setup);
    }
}

void ResectionResultsModel::SetTolerances(double orientation, double position, double height)
{
    m_dOrientationTolerance = orientation;
    m_dPositionTolerance = position;
    m_dHeightTolerance = height;
}

void ResectionResultsModel::CalculateResection()
{
    if (Resection* const resection = GetResection()) {
        API::Log(resection->GetUser().m_szLogChannel, 3, "Calculating resection...");
        // The position comes first because it resets the results and loads the setup, both of
        // which the height pass checks.
        resection->CalculateFreeStation();
        resection->CalculateTransferHeight();
        FinishCalculation();
    }
}

void ResectionResultsModel::CalculateResectionHelmert()
{
    if (Resection* const resection = GetResection()) {
        API::Log(resection->GetUser().m_szLogChannel, 3, "Calculating resection helmert...");
        resection->CalculateHelmert();
        resection->CalculateHelmertHeight();
        FinishCalculation();
    }
}

// By default a failed position leaves the formerly computed setup selected. With
// m_bSelectsWithoutSolution the setup is replaced even then, and FinishSetup clears its solution
// bit if there is no height either.
void ResectionResultsModel::FinishCalculation()
{
    if (m_pResection->GetUser().m_bSelectsWithoutSolution || m_pResection->Results()->GetPositionError() == 0) {
        m_pResection->SelectSolutionOne();
    }
    // Refreshed after a failure too, so that values of an earlier calculation do not stay on the
    // screen.
    UpdateResults();
}

void ResectionResultsModel::UpdateResults()
{
    const Resection* const resection = GetResection();
    if (resection == nullptr) {
        return;
    }
    // The items are shown for one method at a time, so the method chosen here must be the one that
    // was calculated.
    VERIFY(resection->Results()->IsHelmert() == IsUsingHelmert());
    ShowCoordinates();
    ShowOrientation();
    UpdateScaleItems();
}

void ResectionResultsModel::ShowCoordinates()
{
    const SDI::PositionC& station = m_pResection->GetSetupComputed().GetStationPosition();
    const auto show = [&](int item, bool isValid, double value) {
        // An invalid value empties its item, since a zero could be taken for a coordinate.
        VERIFY(isValid ? SetItemVal(item, value) : SetItemEmpty(item));
    };
    // A position that was not asked for is not shown, even if the results are valid because of the
    // orientation.
    const bool hasPosition = m_pResection->GetComputePosition() && m_pResection->Results()->IsPositionValid();
    show(MI_Easting, hasPosition, station.GetEasting());
    show(MI_Northing, hasPosition, station.GetNorthing());
    show(MI_EastingSigma, hasPosition, station.GetQuality().GetSigma(2));
    show(MI_NorthingSigma, hasPosition, station.GetQuality().GetSigma(0));

    // Without a position the first solution was not selected, but its height is there.
    const SDI::PositionC& heightStation = m_pResection->Results()->GetStation();
    const bool hasHeight = m_pResection->GetComputeHeight() && m_pResection->Results()->IsHeightValid();
    show(MI_Height, hasHeight, heightStation.GetHeight());
    show(MI_HeightSigma, hasHeight, heightStation.GetQuality().GetSigma(5));
}

void ResectionResultsModel::ShowOrientation()
{
    if (!m_pResection->GetComputeOrientation() || !m_pResection->Results()->IsPositionValid()) {
        VERIFY(SetItemEmpty(MI_NewOrientation));
        VERIFY(SetItemEmpty(MI_NewOrientationSigma));
        return;
    }
    SDI::OPTMeasDataC angles;
    if (TPI::Sensor()->GetMeasHandleLast() != 0 && VERIFY(TPI::Sensor()->GetAngles(angles))) {
        constexpr int otherFace = 2;
        // As the instrument shows it; these are the angles of face I.
        SetNewOrientation(angles.GetHz() + (TPI::Sensor()->GetFace() == otherFace ? GMAT::PI : 0.0));
    }
    VERIFY(SetItemVal(MI_NewOrientationSigma, m_pResection->GetSetupComputed().GetOrientationSigma()));
}

// Turns a circle reading of the old orientation into one of the new. A reading of 350 degrees with
// a correction of 20 gives 370, which AdjustAngle brings back into the circle.
void ResectionResultsModel::SetNewOrientation(double hz)
{
    if (m_pResection == nullptr || !m_pResection->Results()->IsPositionValid()) {
        VERIFY(SetItemEmpty(MI_NewOrientation));
        return;
    }
    double orientation = hz + m_pResection->GetOrientationCorrection();
    MAT::AdjustAngle(orientation);
    VERIFY(SetItemVal(MI_NewOrientation, orientation));
}

// Both items come from the same ppm value and so always agree. If the instrument gives no
// correction, they keep their former values.
void ResectionResultsModel::UpdateCurrentScale()
{
    TPI::CorrectionC correction;
    if (correction.Get()) {
        const double ppm = correction.GetPpm();
        VERIFY(SetItemVal(MI_CurrentScalePpm, ppm));
        VERIFY(SetItemVal(MI_CurrentScale, OPTCorrectionC::ConvertPPMToScaleFactor(ppm)));
    }
}

// The computed scale comes on top of the one in force, so the ppm values are added: 50 in force
// and 20 computed make 70.
void ResectionResultsModel::UpdateScaleItems()
{
    if (!m_pResection->Results()->IsScaleComputed()) {
        // Emptying these makes GetNewScale fall back to the current scale.
        for (const int item : {MI_ComputedScale, MI_ComputedScalePpm, MI_NewScale, MI_NewScalePpm}) {
            VERIFY(SetItemEmpty(item));
        }
        return;
    }
    const double scale = m_pResection->Results()->GetScale();
    const double ppm = OPTCorrectionC::ConvertScaleFactorToPPM(scale);
    double newPpm = 0.0;
    VERIFY(GetItemVal(MI_CurrentScalePpm, newPpm));
    newPpm += ppm;
    VERIFY(SetItemVal(MI_ComputedScale, scale));
    VERIFY(SetItemVal(MI_ComputedScalePpm, ppm));
    VERIFY(SetItemVal(MI_NewScale, OPTCorrectionC::ConvertPPMToScaleFactor(newPpm)));
    VERIFY(SetItemVal(MI_NewScalePpm, newPpm));
}

// Returns the factor by which the measured distances were changed, or nothing when the scale is
// the same or there is no resection.
std::optional<double> ResectionResultsModel::OnCurrentScaleChanged()
{
    // Converting between ppm and factor may leave rounding errors, which must not start a new
    // calculation.
    constexpr double sameScale = 1e-12;

    // Has to be read before UpdateCurrentScale overwrites the item, or no change would ever be
    // seen.
    const double before = GetCurrentScale();
    UpdateCurrentScale();
    const double now = GetCurrentScale();
    if (GetResection() == nullptr || std::abs(before - now) <= sameScale) {
        return std::nullopt;
    }
    // The distances were taken under the old scale. From 1.0000 to 1.0001 they grow by 1.0001, and
    // the results have to be calculated again from them.
    GetMeasured().ScaleDistances(now / before);
    CalculateResults();
    return now / before;
}

// Replaces the parts of the computed setup that the user does not want with those of the setup on
// the instrument. Position and height are changed in a copy, which is put back once both are
// settled. Without a setup in force everything stays as computed.
void ResectionResultsModel::KeepPartsInForce()
{
    SDI::OPTSetupDataC& setup = m_pResection->GetSetupComputed();
    TPI::InstrumentSetupC inForce;
    if (!inForce.Get()) {
        return;
    }
    const char* const channel = m_pResection->GetUser().m_szLogChannel;
    const SDI::PositionC& current = inForce.GetStationPosition();
    SDI::PositionC position = setup.GetStationPosition();
    if (!m_bUpdatePosition) {
        API::Log(channel, 4, "Using the position from current setup.");
        position.SetCoordinateSourcePos(current.GetCoordinateSourcePos());
        position.SetNorthing(current.GetNorthing());
        position.SetEasting(current.GetEasting());
        setup.UpdateStatus(1, 0);
    }
    if (!GetApplyComputedHeight()) {
        API::Log(channel, 4, "Using the height from current setup.");
        position.SetCoordinateSourceHgt(current.GetCoordinateSourceHgt());
        // Height, height kind, variances and flag belong together. The value alone would carry the
        // accuracy of the computed height.
        position.SetHeight(current.GetHeight(), current.GetCRS().GetHeightKind());
        SDI::QualityC& quality = position.GetQuality();
        for (const int i : {3, 4, 5}) {
            quality.SetVariance(i, current.GetQuality().GetVariance(i));
        }
        quality.SetFlags(quality.GetFlags() | SDI::QualityC::QF_Height);
        setup.UpdateStatus(2, 0);
    }
    setup.SetStationPosition(position);
    if (!m_bUpdateOrientation) {
        API::Log(channel, 4, "Using orientation from current setup.");
        setup.SetOrientation(inForce.GetOrientation());
    }
    setup.UpdateStatus(8, 0);
}

void ResectionResultsModel::DiscardComputedHeight()
{
    API::Log(m_pResection->GetUser().m_szLogChannel, 4, "The station gets no height.");
    SDI::OPTSetupDataC& setup = m_pResection->GetSetupComputed();
    SDI::PositionC position = setup.GetStationPosition();
    // The height kind says that there is no height; with the 0.0 alone the station would seem to
    // lie at zero.
    position.SetHeight(0.0, SDI::CrsC::HK_None);
    position.SetCoordinateSourceHgt(position.GetCoordinateSourcePos());
    SDI::QualityC& quality = position.GetQuality();
    quality.SetVariance(5, 0.0);
    quality.SetFlags(quality.GetFlags() & ~unsigned{SDI::QualityC::QF_Height});
    setup.SetStationPosition(position);
}

// Changes the selected setup in place and needs a solution to be selected before. The order
// matters: first the parts in force, then the dropping of the height, then the status bits.
void ResectionResultsModel::PrepareComputedSetup()
{
    if (GetResection() == nullptr) {
        return;
    }
    const ResectionResults& results = *m_pResection->Results();
    const ResectionUserT& user = m_pResection->GetUser();
    VERIFY(results.IsPositionValid());
    SDI::OPTSetupDataC& setup = m_pResection->GetSetupComputed();
    setup.SetStationId(GetStationId());
    // A new orientation starts without delta corrections. If the old one is kept, these values
    // stay as the setup brought them.
    if (m_bUpdateOrientation) {
        setup.SetDeltaAzimuthCorrection(0.0);
        setup.SetDeltaAngleRightCorrection(0.0);
        setup.SetDeltaCode(2);
    }
    // A computed height that is not applied has two possible fates: with m_bKeepsHeightInForce the
    // height on the instrument replaces it, without it the station gets none.
    const bool dropsHeight = !GetApplyComputedHeight() && !user.m_bKeepsHeightInForce;
    if (!m_bUpdatePosition || !m_bUpdateOrientation || (!GetApplyComputedHeight() && !dropsHeight)) {
        KeepPartsInForce();
    }
    // Comes after KeepPartsInForce, which copies the height in force whenever the computed one is
    // not applied. That height has to go as well.
    if (dropsHeight) {
        DiscardComputedHeight();
    }
    if (!results.IsPositionValid()) {
        API::Log(user.m_szLogChannel, 4, "Invalid resection position calculated.");
        // KeepPartsInForce may have set bit 8. It is cleared again if position or height is
        // missing, so both tests have to follow that call.
        setup.UpdateStatus(0, 1 | 8);
    }
    if (!results.IsHeightValid()) {
        API::Log(user.m_szLogChannel, 4, "Invalid resection height calculated.");
        setup.UpdateStatus(0, 2 | 8);
    }
    API::Log(user.m_szLogChannel, 4, "Computed Setup:");
    m_pResection->LogSetup(setup);
    const SDI::CrsC& crs = setup.GetStationPosition().GetCRS();
    // The height kind is left out of the check, because it depends on which height was kept or
    // dropped.
    VERIFY(crs.GetDatumKind() == SDI::CrsC::GD_Local && crs.GetSystemKind() == SDI::CrsC::CS_Grid);
}

// Writes the scale correction and the setup as one step, so that a failure does not leave half of
// them. It returns false if anything fails.
bool ResectionResultsModel::Store()
{
    if (GetResection() == nullptr || !VERIFY(ABL::GetMeasurementJob() != nullptr)) {
        return false;
    }
    // The correction in force is read before anything changes, for it is the only way back. If it
    // cannot be read, nothing is stored.
    TPI::CorrectionC before;
    const bool changesScale = WantApplyComputedScale();
    if (changesScale && !before.Get()) {
        return false;
    }
    DbManager manager(*this, *ABL::GetMeasurementJob());
    const bool isStored = ODM::StoreWhole(ABL::GetMeasurementJob(), "Store resection", [&] {
        manager.UpdateInstrumentAndCalibration();
        // Each step runs only if the one before succeeded. Without a change of scale it goes
        // straight to storing the rest.
        return (!changesScale || (ApplyComputedScale() && manager.StoreCorrection())) && manager.Store();
    });
    if (!isStored) {
        manager.RestoreTargets();
        // The scale was activated on the instrument, outside the job, so it has to be put back
        // separately.
        if (changesScale) {
            VERIFY(before.Activate());
        }
    }
    return isStored;
}

bool ResectionResultsModel::ApplyComputedScale()
{
    TPI::CorrectionC correction;
    if (!WantApplyComputedScale()) {
        // Nothing to apply counts as success.
        return true;
    }
    if (!correction.Get()) {
        return false;
    }
    // The new scale already contains the current one, so it replaces the ppm value and is not
    // added to it. With 50 in force and 20 computed, 70 is set.
    const double ppm = OPTCorrectionC::ConvertScaleFactorToPPM(GetNewScale());
    correction.SetPpm(static_cast<float>(ppm));
    correction.UpdateFlags(8, 1 | 4);
    if (!VERIFY(correction.Activate())) {
        return false;
    }
    API::Log(m_pResection->GetUser().m_szLogChannel, 4, "PPM changed to: %.1f", ppm);
    return true;
}

// The computed setup becomes the old one only after the instrument has accepted it. From then on
// the orientation correction is zero, so it is not added twice to new readings.
bool ResectionResultsModel::ActivateComputedSetup()
{
    if (GetResection() == nullptr || !TPI::InstrumentSetupC(m_pResection->GetSetupComputed()).Activate()) {
        return false;
    }
    // The telescope reads in the new orientation from now on, and a screen may still show where it points to.
    m_pResection->SetSetupOld(m_pResection->GetSetupComputed());
    return true;
}

}  // namespace PWZ
