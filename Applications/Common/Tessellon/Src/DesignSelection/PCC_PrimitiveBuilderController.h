#pragma once

#include "GUI_TabbedController.h"
#include "OBS_Observer.h"
#include "PCC_PrimitiveBuilderModel.h"

#include <memory>

namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class BaseCtrlC;
class StandardDialogC;
}  // namespace GUI

namespace PCC {

class Canvas;
class PrimitiveBuilderGsvPage;
class PrimitiveBuilderInputPage;

/// Base of the screens that build something out of job points, chosen in a list or on the map. Derived screens add
/// their inputs and pages in OnInitController and call the base last.
class PrimitiveBuilderController : public GUI::TabbedControllerC {
public:
    PrimitiveBuilderController();
    ~PrimitiveBuilderController() override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF1Pressed() override;

    virtual void SetFunctionKeys();
    virtual bool DrawPrimitive() { return false; }   ///< after each change of an input
    virtual bool BuildReference() { return false; }  ///< false keeps the screen open
    // The base keeps the page in front, for all builders together.
    virtual void LoadSettings();
    virtual void SaveSettings();
    virtual void OnModelItemChanged(int code, int itemId);

protected:
    PrimitiveBuilderModel* GetBuilderModel() const;
    Canvas& GetCanvas() const { return *m_pCanvas; }
    GUI::StandardDialogC* GetInputDialog() const;  ///< null before AddInputPage
    GSV::GeospatialViewCtrlC* GetGsvCtrl() const;  ///< null before AddGsvPage

    void AddInputPage();  ///< before the inputs
    void AddGsvPage();    ///< after them
    /// Starts on a point that has coordinates, the second input on the second point and so on. Null on failure.
    GUI::BaseCtrlC* AddPointInput(const StringC& label);
    GUI::ComboLineCtrlC* AddDistanceInput();

private:
    bool HasAllPoints() const;  ///< else the user hears which line is empty

    GUI::ModelHandlerC m_builderModel;
    PrimitiveBuilderInputPage* m_InputPage = nullptr;
    PrimitiveBuilderGsvPage* m_GsvPage = nullptr;
    std::unique_ptr<Canvas> m_pCanvas;
    OBS::ObserverC m_itemObserver{[this](int itemId, int code) { OnModelItemChanged(code, itemId); }};
};

}  // namespace PCC
