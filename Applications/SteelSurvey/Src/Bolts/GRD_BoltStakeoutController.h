#pragma once

#include "STO_OptStakeoutController.h"

namespace GRD {

/// Sets out the anchor bolts of the columns.
class BoltStakeoutController : public STO::OPT::OptStakeoutControllerC {
public:
    explicit BoltStakeoutController(GUI::ApplicationC* application);

    /// The stakeout keeps its own model.
    bool SetModel(GUI::ModelC*) override { return true; }
    void OnInitController() override;
    void NameMeasResults() override;
    void UpdateDisplay(int state) override;
};

}  // namespace GRD
