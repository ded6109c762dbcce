#pragma once

#include "GUI_GController.h"

namespace PCC {

class AppConfigModel;

/// Page with the values of one point: its deviation, what the reference tells about it, both positions. Needs the
/// application model.
class ReferenceSurveyPage : public GUI::GControllerC {
public:
    enum DialogT { DLG_Dialog = 1 };

    explicit ReferenceSurveyPage(const AppConfigModel& settings);

    /// Shows the lines that have a value, or get one with each point on this reference.
    void UpdateValueLines();
    void ShowInGrey(bool on);
    bool IsInGrey() const;

    bool CanRun(WhereToRunFlagT where) override;
    void OnControllerActivated() override;
};

}  // namespace PCC
