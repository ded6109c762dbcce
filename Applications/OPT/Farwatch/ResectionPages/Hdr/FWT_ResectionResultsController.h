#pragma once

#include "PWZ_ResultsScreen.h"

namespace FWT {

/// The surveyor looks through a computed station and puts it in force. Closes with EC_KEY_CONT once it is; with any
/// other code the station from before stays.
class ResectionResultsController : public PWZ::ResultsScreen {
public:
    void OnF1Pressed() override;

private:
    void ShowAppliedMessage() const;
};

}  // namespace FWT
