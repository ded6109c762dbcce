#pragma once

#include "API_String.h"
#include "GSV_ObjectKey.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "ODM_DbTechnicalPoint.h"

#include <functional>
#include <utility>
#include <vector>

namespace GLL {
class SelectionItemC;
}
namespace GSV {
class GeospatialViewCtrlC;
}
namespace GUI {
class ComboLineCtrlC;
}

namespace GUIEx {

/// A list whose rows stand for job points, so that a map can show and choose them.
class TechnicalPointRefCtrlI {
public:
    virtual ~TechnicalPointRefCtrlI() = default;

    virtual ODM::DbTechnicalPointRefC GetTechnicalPointRef() = 0;  ///< of the current row, or null
    virtual ODM::DbDatabaseC* GetTechnicalPointJvq() = 0;          ///< the job that holds it
    /// The unique text of the row that a map object would have.
    virtual void FormatObjectKey(StringC& key, const GLL::SelectionItemC& object) = 0;
};

/// Tells the observers of a control when it gets or loses the focus.
class StandardDialog : public GUI::StandardDialogC {
public:
    enum EventT { EV_FocusGot = 2000, EV_FocusLost = 2001 };

    using StandardDialogC::StandardDialogC;

    void OnCtrlFocusLost(int ctrlId) override;
    void OnCtrlFocusGot(int ctrlId) override;
};

/// Keeps fields for points, lines and areas in step with a map: what they hold is selected there, and what is tapped
/// goes into the field with the focus, which then moves on to the next one.
class GsvDataManagementBinding {
public:
    enum OptionT {
        BO_FirstVisible = 1,  ///< a tap while no field has the focus goes into the first visible one
    };

    GsvDataManagementBinding() = default;
    virtual ~GsvDataManagementBinding() = default;
    GsvDataManagementBinding(const GsvDataManagementBinding&) = delete;
    GsvDataManagementBinding& operator=(const GsvDataManagementBinding&) = delete;

    /// Once, a map on which several objects can be selected.
    void SetGsv(GSV::GeospatialViewCtrlC* gsv);
    /// Which point a tapped one stands for, where several lie at one place.
    void SetPointChooser(std::function<GSV::ObjectKeyC(const GSV::ObjectKeyC& tapped)> choose)
    {
        m_choosePoint = std::move(choose);
    }
    void SetOption(OptionT option) { m_uOptions |= static_cast<unsigned>(option); }
    /// @param prompt shown when a tap has moved the focus to this field; may be empty
    void AddControl(GUI::ComboLineCtrlC* ctrl, const StringC& prompt);

    /// The field that had the focus last; null before that.
    GUI::ComboLineCtrlC* GetCurrentCtrl() const { return m_pCurrent; }
    /// A field that got its value passes the focus to the one behind it.
    /// @return that one's prompt
    StringC MoveOn(const GUI::ComboLineCtrlC& from);

    void UpdateGsvFromCtrls();
    void UpdateGsvFromCtrl(GUI::ComboLineCtrlC* ctrl = nullptr);  ///< null: the one with the focus

    virtual void OnGsvEvent(int id, int type);
    virtual void OnGsvShowEvent(int, int view);
    virtual void OnCtrlEvent(int event, int ctrlId);

private:
    struct BoundT {
        GUI::ComboLineCtrlC* m_pCtrl;  ///< held by its dialog
        StringC m_strPrompt;
    };

    GUI::ComboLineCtrlC* GetActiveCtrl() const;
    bool TakePoint(GUI::ComboLineCtrlC& ctrl) const;
    bool TakeFeature(GUI::ComboLineCtrlC& ctrl, GSV::ObjectTypeT type) const;

    std::vector<BoundT> m_ctrls;
    GUI::ComboLineCtrlC* m_pCurrent = nullptr;
    GSV::GeospatialViewCtrlC* m_gsv = nullptr;
    unsigned m_uOptions = 0;
    std::function<GSV::ObjectKeyC(const GSV::ObjectKeyC&)> m_choosePoint;
    OBS::ObserverC m_ctrlObserver{[this](int event, int id) { OnCtrlEvent(event, id); }};
    OBS::ObserverC m_selectionObserver{[this](int id, int type) { OnGsvEvent(id, type); }};
    OBS::ObserverC m_showObserver{[this](int a, int view) { OnGsvShowEvent(a, view); }};
};

}  // namespace GUIEx
