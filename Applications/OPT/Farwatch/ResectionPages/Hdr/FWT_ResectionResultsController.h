#pragma once

#include "PWZ_ResultsScreen.h"
#include "TPI_Borrowed.h"

namespace FWT {

/// The surveyor looks through a computed station and puts it in force. Closes with EC_KEY_CONT once it is; with any
/// other code the station from before stays.
class ResectionResultsController : public PWZ::ResultsScreen {
public:
    ResectionResultsController() { m_station.Borrow(); }
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;

private:
    void ShowAppliedMessage() const;

    TPI::BorrowedC m_station{TPI::BorrowedC::BS_Station};  ///< an instrument height that is typed here changes it
};

}  // namespace FWT
