#pragma once

#include "API_String.h"
#include "GUI_GModel.h"
#include "GUI_ModelHandler.h"
#include "PWZ_DbImageCollection.h"

#include <optional>

namespace TBL {
class SurveyModelC;
}

namespace PWZ {

class Resection;
class ResectionTargetList;

/// What the results screens show of a resection and let the user choose, and the way from there to a station that is
/// stored and in force: PrepareComputedSetup, Store, ActivateComputedSetup.
class ResectionResultsModel : public GUI::GModelC, public GUI::ModelHandlerC {
public:
    /// Lengths in metres, angles in radians. What does not exist is empty.
    enum ItemT {
        MI_Easting = 1,
        MI_Northing = 2,
        MI_Height = 3,
        MI_NewOrientation = 4,  ///< bearing of the line of sight, as the new station will show it
        MI_ApplyComputedHeight = 5,
        MI_StationId = 6,
        MI_InstrumentHeight = 7,
        MI_PointCode = 8,
        MI_CurrentScale = 9,
        MI_CurrentScalePpm = 10,
        MI_ComputedScale = 11,
        MI_ComputedScalePpm = 12,
        MI_NewScale = 13,
        MI_NewScalePpm = 14,
        MI_ApplyComputedScale = 15,
        MI_WeightingRobust = 16,
        MI_DisplayPpm = 17,
        MI_EastingSigma = 18,
        MI_NorthingSigma = 19,
        MI_HeightSigma = 20,
        MI_NewOrientationSigma = 21,
        MI_ControlJob = 22,  ///< that the known points come from
    };

    ResectionResultsModel();

    /// Follows the setup in force.
    void SetSurveyModel(TBL::SurveyModelC* model);
    TBL::SurveyModelC* GetSurveyModel() const;
    /// Not owned.
    void SetResection(Resection* resection);
    Resection* GetResection() const;

    void Reset();
    StringC GetStationId() const { return GetItemWStr(MI_StationId); }
    void SetStationId(const StringC& id);
    StringC GetPointCode() const { return GetItemWStr(MI_PointCode); }
    /// @param fromList chosen from the job's code list, not typed in
    void SetPointCode(const StringC& code, bool fromList);
    bool GetPointCodeFlag() const { return m_bPointCodeFromList; }
    bool GetWeightingRobust() const { return GetSwitch(MI_WeightingRobust); }
    /// Also for the resection; to be computed again.
    void SetWeightingRobust(bool on);
    bool GetApplyComputedHeight() const { return GetSwitch(MI_ApplyComputedHeight); }
    void SetApplyComputedHeight(bool on);
    bool GetApplyComputedScale() const { return GetSwitch(MI_ApplyComputedScale); }
    void SetApplyComputedScale(bool on);
    bool WantApplyComputedScale() const { return GetApplyComputedScale() && !IsItemEmpty(MI_NewScale); }
    bool GetDisplayPpm() const { return GetSwitch(MI_DisplayPpm); }
    void SetDisplayPpm(bool on);
    double GetCurrentScale() const;
    double GetNewScale() const;

    float GetInstrumentHeight() const;
    /// Of the setup in force too, and of the targets, which were measured in it; to be computed again.
    void SetInstrumentHeight(float height);
    void ReadInstrumentHeight();

    void SetTolerances(double orientation, double position, double height);
    double GetOrientationTolerance() const { return m_dOrientationTolerance; }
    double GetPositionTolerance() const { return m_dPositionTolerance; }
    double GetHeightTolerance() const { return m_dHeightTolerance; }

    // What the new setup takes from the result; the rest stays as it is in force.
    bool GetUpdatePosition() const { return m_bUpdatePosition; }
    void SetUpdatePosition(bool update) { m_bUpdatePosition = update; }
    bool GetUpdateOrientation() const { return m_bUpdateOrientation; }
    void SetUpdateOrientation(bool update) { m_bUpdateOrientation = update; }

    bool IsUsingHelmert() const { return m_bUseHelmert; }
    void SetUseHelmert(bool use) { m_bUseHelmert = use; }
    /// Empty without one.
    StringC GetControlJob() const { return GetItemWStr(MI_ControlJob); }
    void SetControlJob(const StringC& name);
    DbImageCollection& GetStationImages() { return m_stationImages; }
    /// Linked to no point.
    DbImageCollection& GetOtherImages() { return m_otherImages; }

    /// By free station or by Helmert transformation, as chosen, and shown in the items.
    void CalculateResults() { m_bUseHelmert ? CalculateResectionHelmert() : CalculateResection(); }
    void CalculateResection();
    void CalculateResectionHelmert();
    void UpdateResults();
    /// @param hz where the telescope points to, in the old setup
    void SetNewOrientation(double hz);
    void UpdateCurrentScale();
    /// After the user could change the instrument's corrections: measures the distances anew, so to say.
    /// @return the factor of all distances, when it is another one
    std::optional<double> OnCurrentScaleChanged();

    /// The selected solution becomes a whole setup, with what the user chose.
    void PrepareComputedSetup();
    /// Writes scale correction and setup into the measurement job. On false nothing of it stays, in the job and on the
    /// instrument; the user knows of errors of the job.
    bool Store();
    /// From now on the instrument works with the new station; false when it refuses.
    bool ActivateComputedSetup();
    /// Also done by Store.
    bool ApplyComputedScale();

protected:
    /// Whatever was measured from here: instrument height and scale are those of all.
    virtual ResectionTargetList GetMeasured() const;

private:
    bool GetSwitch(int item) const;
    void ShowCoordinates();
    void ShowOrientation();
    void UpdateScaleItems();
    void KeepPartsInForce();
    void DiscardComputedHeight();
    void FinishCalculation();

    Resection* m_pResection = nullptr;
    double m_dOrientationTolerance = 0.0;
    double m_dPositionTolerance = 0.0;
    double m_dHeightTolerance = 0.0;
    bool m_bUpdatePosition = true;
    bool m_bUpdateOrientation = true;
    bool m_bUseHelmert = false;
    bool m_bPointCodeFromList = false;
    DbImageCollection m_stationImages;
    DbImageCollection m_otherImages;
};

}  // namespace PWZ
