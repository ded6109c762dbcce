#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "QKP_Texts.h"

#include <functional>
#include <initializer_list>
#include <vector>

namespace GUI {
class CheckBoxCtrlC;
}

namespace QKP {

/// A page whose lines show one value each. A change of any of them may enable or disable others.
class ValuePageC : public GUI::StandardDialogC {
public:
    void RefreshControls() final;
    void UpdateData() override;
    void OnDialogClosed(int exitCode) override;

protected:
    /// Once each time the page is opened: what was typed outlasts a look at another screen.
    virtual void ShowValues();

    using ChoicesT = std::initializer_list<std::pair<TextT, int>>;
    template <class T>
    using GetterT = std::function<T()>;
    template <class T>
    using SetterT = std::function<void(T)>;

    GUI::CheckBoxCtrlC* AddCheckBox(TextT label, GetterT<bool> get, SetterT<bool> set);
    GUI::ComboLineCtrlC* AddDistance(TextT label, double least, double most, GetterT<double> get, SetterT<double> set);
    GUI::ComboLineCtrlC* AddText(TextT label, int longest, GetterT<StringC> get, SetterT<StringC> set);
    GUI::ComboLineCtrlC* AddChoice(TextT label, ChoicesT choices, GetterT<int> get, SetterT<int> set);

    /// The control can be used while this holds.
    void EnableWhile(GUI::BaseCtrlC* ctrl, std::function<bool()> condition);
    virtual void ApplyConditions();

private:
    struct ValueT {
        std::function<void()> m_show;
        std::function<void()> m_store;
    };
    struct ConditionT {
        GUI::BaseCtrlC* m_pCtrl;
        std::function<bool()> m_holds;
    };

    bool m_bShown = false;
    std::vector<ValueT> m_values;
    std::vector<ConditionT> m_conditions;
    OBS::ObserverC m_changes{[this](int, int) { ApplyConditions(); }};
};

}  // namespace QKP
