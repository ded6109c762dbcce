#pragma once

#include "ABL_DataManagementController.h"
#include "GUIEx_AsyncCommand.h"

namespace PCC {

/// The list and map of one kind of job data, in which the user chooses for the screen that opened it. F1 takes the
/// choice and closes with EC_KEY_CONT; other ways out leave it as it was.
class DataSelectionController : public ABL::DataManagementControllerC {
public:
    /// @param jobKind an ABL::AppSystemInfoC::JobModeT
    DataSelectionController(int jobKind, const ABL::DMSettingsC& settings);

    void OnInitController() override;
    bool ConfirmClose(bool leaving) override;

protected:
    /// False keeps the screen open.
    virtual bool TakeSelection() = 0;

    int m_iJobKind;

private:
    /// The host's screen gives itself a title while it comes up; the caller's one wins.
    class SetTitleCommand : public GUIEx::AsyncCommand {
    public:
        explicit SetTitleCommand(GUI::ControllerC& controller) : m_controller(controller) {}
        void Execute(int, int) override { m_controller.SetTitle(m_strTitle); }

        StringC m_strTitle;

    private:
        GUI::ControllerC& m_controller;
    };

    SetTitleCommand m_setTitle{*this};
};

}  // namespace PCC
