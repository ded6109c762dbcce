#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_ModelHandler.h"
#include "OBS_Observer.h"

#include <memory>

namespace ABL {

/// Choice of a point code for a survey model. Takes any other name as well.
class PointCodeLineC : public GUI::ComboLineCtrlC, public GUI::ModelHandlerC {
public:
    PointCodeLineC();
    ~PointCodeLineC() override;

    bool SetModel(GUI::ModelC* model) override;
    void Refresh() override;
    /// While a name stands there that the job lacks.
    GUI::EditStringCtrlC* GetStringInputCtrl() const override;

protected:
    int GetObserverCode(int event) const override;

private:
    class BoxC;
    class TypedC;

    void ShowCode();

    BoxC* m_pBox;  ///< held by the line
    std::unique_ptr<TypedC> m_pTyped;
    OBS::ObserverC m_modelObserver;
};

}  // namespace ABL
