#pragma once

#include "ATH_AppModel.h"
#include "GUI_Controller.h"

namespace ATH {

/// Base of all screens: has the settings key, asks before a measurement is lost, and keeps the settings safe.
class BaseCONFControllerC : public GUI::ControllerC {
public:
    enum { CCI_ConfigCtrl = 55 };

    BaseCONFControllerC() { SetApplicationId(APP_ID); }

    /// One that closes with EC_KEY_CONT may have changed settings or set-ups.
    void OnActiveControllerClosed(int id, int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnSHF1Pressed() override;
    void SetConfigKey() override;

protected:
    AppModelC& GetAppModel() const { return static_cast<AppModelC&>(*GetModel()); }

    /// Brings this child to the front; one that is not there is made first.
    template <class ScreenT, class... ArgsT>
    void Open(int id, ArgsT... args)
    {
        if (GetController(id) == nullptr) {
            AddController(id, std::make_unique<ScreenT>(args...));
        }
        SetActiveController(id, true);
    }
    void OpenResults(int id);

    /// In front of the result of what was done, when the file for it failed.
    static void TellUnlessLogged(bool isLogged);
    /// For what is done with nothing but that file.
    static void TellLogged(bool isLogged);

    /// What leaving now would lose.
    virtual int GetLeavingQuestion() const { return M_ATH_EXIT_WITHOUT_STORE; }

    bool m_bUnsaved = false;  ///< something is measured and not declared or stored
};

StringC Text(int token);

}  // namespace ATH
