#pragma once

#include "ATH_BaseController.h"
#include "GUI_GraphMenuDialog.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"

namespace ATH {

/// What the measured points of a set-up give: taken over, or measured again.
class SetupResultDialogC : public GUI::StandardDialogC {
public:
    enum { EC_Again = 54 };

    using StandardDialogC::StandardDialogC;

    void OnInitDialog() override;

    void OnF3Pressed() override { Close(EC_KEY_CONT); }
    void OnF5Pressed() override { Close(EC_Again); }
};

/// The steps of an event: first its set-up, then the attempts. What was set up last is offered to go on with.
class MenuControllerC : public BaseCONFControllerC {
public:
    enum { DID_MenuDlg = 1, DID_Result = 2 };

    explicit MenuControllerC(AppModelC* model) { SetModel(model); }

    int GetEventNumber() const { return GetAppModel().GetEventNumber(); }

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnF4Pressed() override;

protected:
    struct ItemT {
        int m_iId;
        int m_iText;
        const char* m_szPicture;  ///< in the folder of the menu pictures
    };

    virtual std::vector<ItemT> GetItems() const = 0;
    virtual int GetResumeQuestion() const = 0;
    virtual bool IsSetUp() const = 0;  ///< the attempts can be measured
    virtual void OnMenuNotification(int item) = 0;

    /// The last item, for the attempts, is there only once the set-up is complete.
    void RefreshItems();
    void Select(int item);
    bool GoesOn() const { return m_bGoesOn; }
    void MeasurePoints(int id, std::size_t points, int titleToken, int infoToken);
    /// False, after telling the surveyor, when the two points are one end that was measured twice.
    bool CheckEnds() const;
    void ShowResult(SetupResultDialogC* result);

    GUI::GraphMenuDialogC* m_pMenu = nullptr;  ///< held by the controller

private:
    void ShowResumeKey(bool show);

    bool m_bAsked = false;
    bool m_bGoesOn = false;  ///< the stored set-up was taken, or a new one made
    OBS::ObserverC m_menuObserver{[this](int event, int item) {
        if (event == EV_MenuChosen) {
            OnMenuNotification(item);
        }
    }};
};

}  // namespace ATH
