#pragma once

#include "ATH_MeasuringController.h"
#include "ATH_MenuController.h"

namespace ATH {

class ThrowModelC;

/// Measures the centre of the circle itself, and checks it against a point of the edge.
class ThrowCentreControllerC : public MeasuringControllerC {
public:
    enum PageT { PG_Measure = 0, PG_Check = 1 };
    enum CheckLineT { LN_StoredRadius = 2, LN_MeasuredRadius = 3 };

    explicit ThrowCentreControllerC(ThrowModelC* model);

    void OnInitController() override;
    void OnControllerActivated() override;

    void OnF2Pressed() override;
    void OnF3Pressed() override;
    void OnF4Pressed() override;

    void OnMeasurementEvent(int event, int state) override;

private:
    class ThrowCentreDialogC;

    ThrowModelC& GetThrowModel() const;
    bool IsCheck() const;
    /// The page of the check, as centre and radius are now.
    void ShowCheck();
    bool MayDropCentre();

    ThrowCentreDialogC* m_pDialog = nullptr;  ///< held by the controller
    GMP::Point3DC m_edge;                     ///< measured for the check and not stored yet, whatever page is in front
};

/// The centre computed from the edge: take it, measure again, or take it and stake it.
class ThrowCircleResultDialogC : public SetupResultDialogC {
public:
    enum LineT { LN_Point = 1, LN_StoredRadius = 2, LN_MeasuredRadius = 3 };
    enum { EC_Stake = 55 };

    explicit ThrowCircleResultDialogC(const ThrowModelC& model) : m_model(model) {}

    void OnInitDialog() override;
    void RefreshControls() override;

    void OnSHF5Pressed() override { Close(EC_Stake); }

private:
    const ThrowModelC& m_model;  ///< held by the controller
};

}  // namespace ATH
