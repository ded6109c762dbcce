#pragma once

#include "GUI_Application.h"

namespace VLR {

class ApplicationsC;

/// The job in use and the list of applications; lies under all others and never ends.
class HomeAppC : public GUI::ApplicationC {
public:
    explicit HomeAppC(const ApplicationsC& applications) : m_applications(applications) {}

    void OnInitApplication() override;
    bool ConfirmClose(int exitCode) override;

private:
    const ApplicationsC& m_applications;
};

/// Why nothing can be measured: no job is chosen, or it lies on a card that is out.
void TellMissingJob();

}  // namespace VLR
