#pragma once

#include "GUI_GController.h"
#include "GUI_StandardDialog.h"

namespace PCC {

/// Lines for the points and distances of a builder; each has the id of its item in the builder model.
class PrimitiveBuilderInputDialog : public GUI::StandardDialogC, public GUI::ModelHandlerC {
public:
    void OnFocusedCtrlChanged(int ctrlId) override;
};

/// Tells the user that the point chosen last is no use without a height.
void ShowHeightMissing(const StringC& point);

/// The page with these lines.
class PrimitiveBuilderInputPage : public GUI::GControllerC {
public:
    void CreateInputDialog();  ///< once the page has its model
    GUI::StandardDialogC* GetInputDialog() const;

    void OnUserEvent(int event, int ctrlId) override;
    /// Takes the point that the line shows into the model. False for one that is no use.
    bool OnPointChanged(int itemId);

private:
    void KeepPointBefore(int itemId);
};

}  // namespace PCC
