#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GUI_Event.h"
#include "GUI_Widget.h"
#include "OBS_Subject.h"

#include <functional>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>

namespace GUI {

class CtrlHolderI;
class GModelC;

/// Base of all controls. Owned by the dialog, line or layout that took it, and taken out of there by its destructor.
class VELLOR_EXPORT CtrlC : public WidgetC {
public:
    CtrlC();
    ~CtrlC() override;

    CtrlC(const CtrlC&) = delete;
    CtrlC& operator=(const CtrlC&) = delete;

    void SetLabel(const StringC& label);
    StringC GetLabel() const { return m_strLabel; }

    /// The value that the surveyor came for. The page shows it in large, where it stands.
    void SetAnswer(bool answer = true);

    /// A hidden control takes no room and no focus and keeps its value.
    void Show(bool show);
    bool IsHidden() const { return m_bHidden; }

    bool IsAdded() const { return m_pCtrlHolder != nullptr; }  ///< somebody holds it and will delete it
    virtual bool AcceptsFocus() const;
    bool SetFocus() override;
    bool HasFocus() const override;

    /// (event, control id) for everything that the user does, never for what code sets.
    OBS::SubjectC* GetSubject() { return &m_subject; }
    /// As if the user had done it. The control may be gone afterwards.
    virtual void RaiseEvent(int code);

    virtual void InitCtrl() {}  ///< once its dialog is first shown, or when it is put into a shown one
    virtual void ExitCtrl() {}  ///< before it is destroyed or taken out
    virtual void Refresh() {}   ///< shows the present value

    // What follows is for whoever holds the control, for the page and for tests.

    CtrlHolderI* GetCtrlHolder() const { return m_pCtrlHolder; }
    void SetCtrlHolder(CtrlHolderI* holder);

    /// Writes what the user sees. Lists write the rows from firstRow on.
    virtual void Describe(nlohmann::json& state, int firstRow, int rows) const;
    /// What the user does: the name of a call and its arguments behind the control's id. False with the reason when it
    /// is refused. The control may be gone afterwards.
    virtual bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error);

    /// What a dialog asks before it closes: 0 valid, 1 a missing input, 2 refused, after telling the user.
    int CheckInput();
    virtual bool CheckRange() { return true; }  ///< false after telling the user

    /// The value of a model's item into the control, and back.
    virtual void ShowItem(const GModelC& model, int itemId);
    virtual void StoreItem(GModelC& model, int itemId) const;

protected:
    /// The code that the control's own observers get; its controller always gets the event itself.
    virtual int GetObserverCode(int event) const { return event; }
    /// Tells the observers unless the control has gone by the time of the call.
    std::function<void()> MakeNotification(int event);
    /// Expires with the control: for whoever calls out and wants to go on afterwards.
    std::weak_ptr<const void> GetLifeMark() const { return m_pLifeMark; }

private:
    StringC m_strLabel;
    bool m_bHidden = false;
    bool m_bAnswer = false;
    CtrlHolderI* m_pCtrlHolder = nullptr;
    OBS::SubjectC m_subject;
    std::shared_ptr<const void> m_pLifeMark;
};

}  // namespace GUI
