#pragma once

#include "GUI_AppBase.h"
#include "GUI_FunctionKeyEvent.h"

namespace GUI {

/// Its children are destroyed right after it has closed, while the object itself still stands.
class VELLOR_EXPORT ApplicationC : public AppBaseC, public FunctionKeyEventI {
public:
    explicit ApplicationC(int applicationId = 0);
    ~ApplicationC() override;

    void SetApplicationId(int id) { m_iApplicationId = id; }
    int GetApplicationId() const { return m_iApplicationId; }

    /// Always asks ConfirmClose. The first code counts; later calls are true and change nothing. Allowed in every
    /// handler: the object outlives the call.
    virtual bool Close(int exitCode, bool = false);

    virtual void OnInitApplication() {}
    virtual void OnRunApplication() {}
    virtual bool ConfirmClose(int exitCode);
    virtual void OnApplicationClosed(int exitCode);  ///< once in every case, after the last child has closed

protected:
    /// Shows the screen of this id, which CreateController makes when it is missing.
    void RunController(int id);
    virtual std::unique_ptr<ControllerC> CreateController(int id);

private:
    int m_iApplicationId;
};

}  // namespace GUI
