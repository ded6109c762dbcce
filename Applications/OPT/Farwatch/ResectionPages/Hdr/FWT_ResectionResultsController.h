#pragma once

#include "PWZ_ResultsScreen.h"
#include "TPI_Borrowed.h"

#include <vector>

namespace FWT {

/// The surveyor looks through a computed station and puts it in force. Closes with EC_KEY_CONT once it is; with any
/// other code the station from before stays.
class ResectionResultsController : public PWZ::ResultsScreen {
public:
    /// @param isRepeated the setup will be measured again, from the stored set
    explicit ResectionResultsController(bool isRepeated) : m_bRepeated(isRepeated) { m_station.Borrow(); }
    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;

private:
    std::vector<int> GetChoices() const;
    void ShowAppliedMessage() const;

    bool m_bRepeated;
    std::vector<int> m_choices;                            ///< those of the set
    TPI::BorrowedC m_station{TPI::BorrowedC::BS_Station};  ///< an instrument height that is typed here changes it
};

}  // namespace FWT
