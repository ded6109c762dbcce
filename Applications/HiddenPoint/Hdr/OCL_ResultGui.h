#pragma once

#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace OCL {

class OCLModelC;

/// The hidden point, how good it is, and where it is seen from the station.
class HptResultPageDialogC : public GUI::StandardDialogC {
public:
    enum LineT {
        LN_Hz = 2,
        LN_V = 3,
        LN_SlopeDistance = 4,
        LN_HeightDifference = 5,
        LN_Easting = 6,
        LN_Northing = 7,
        LN_Height = 8,
        LN_QualityNorthing = 9,
        LN_QualityEasting = 10,
        LN_QualityHeight = 11,
        LN_DistanceError = 12,
        LN_Scale = 13,
    };

    explicit HptResultPageDialogC(OCLModelC& model);

    void OnInitDialog() override;
    void RefreshControls() override;

private:
    void BuildCtrls();

    OCLModelC& m_model;
    bool m_bNorthingFirst = false;
    OBS::ObserverC m_settingsObserver;
};

}  // namespace OCL
