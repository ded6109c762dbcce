#pragma once

#include "GUI_TabbedController.h"

#include <memory>

namespace FWT {

class PositionSet;
class PositionSetModel;

/// A page that edits a set.
class PositionSetEditorI {
public:
    virtual void SetPositionSet(const std::shared_ptr<PositionSet>& set) = 0;

protected:
    ~PositionSetEditorI() = default;
};

/// Edits the set of its PositionSetModel on tabs, the last of which has its points. Closes with EC_KEY_CONT once the
/// set is stored.
class PositionSetEditorTabbedController : public GUI::TabbedControllerC {
public:
    bool SetModel(GUI::ModelC* model) override;
    void Reload();  ///< the model has another set

    void OnInitController() override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    bool CanChangeTab(int entered, int left) override;
    void OnF1Pressed() override;

protected:
    PositionSetModel* GetSetModel() const;  ///< null and reported when there is none
    /// False after telling what is wrong with the set.
    virtual bool CheckSet() { return true; }

    /// What is on the screen into the set. False after telling what is missing; nothing is taken then.
    bool TakeInputs();
    void ShowPoints();  ///< the tab

private:
    bool CheckInputs();

    StringC m_strOrigName;
};

}  // namespace FWT
