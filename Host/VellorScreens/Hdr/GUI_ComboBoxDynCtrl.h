#pragma once

#include "GUI_ActivateSelection.h"
#include "GUI_BaseCtrl.h"
#include "GUI_InputValidation.h"

#include <memory>

namespace GUI {

class ListIteratorC;

/// Shows one text out of a list; opening it shows the list, or a screen of the derived class.
class VELLOR_EXPORT ComboBoxDynCtrlC : public BaseCtrlC, public InputValidationC, public ActivateSelectionI {
public:
    explicit ComboBoxDynCtrlC(int = 0);
    ~ComboBoxDynCtrlC() override;

    ListIteratorC* GetIterator() const { return m_pIterator.get(); }  ///< the list created so far, or null

    /// Makes the row with this text, or this unique text, current and shows it. Not in the list: false and no change;
    /// but an empty text empties the line, "none" selects none, and while there are no rows every text is shown.
    bool SetSelectedStr(const StringC& text, bool unique = false);
    StringC GetSelectedStr(bool unique = false) const;
    void UpdateShownText();  ///< shows the list's current row
    bool IsEmpty() const override;

    virtual ListIteratorC* CreateListIterator() { return nullptr; }  ///< called once; the box deletes what it gets
    virtual ListIteratorC* GetListIterator();                        ///< an override lends a list
    virtual void PositionList(int = 0);                              ///< after the creation
    virtual void InitList(bool offerNone);                           ///< called by derived classes only
    TableDialogC* OpenSelection() override;

    void OnFocusLost() override;
    void InitCtrl() override;
    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;
    void ShowItem(const GModelC& model, int itemId) override;
    void StoreItem(GModelC& model, int itemId) const override;
    void ShowText(const StringC& text) override { SetSelectedStr(text); }
    void ShowNothing() override;

private:
    void CreateList();
    ListIteratorC* GetReadyList() const;
    void ShowRow(const StringC& text, const StringC& unique);
    bool Choose(const nlohmann::json& arguments);

    std::unique_ptr<ListIteratorC> m_pIterator;
    bool m_bListAsked = false;  ///< CreateListIterator has been called
    bool m_bOfferNone = false;
    bool m_bNoneWaits = false;  ///< none is selected in the list that CreateListIterator is about to give
    bool m_bListOpen = false;
    StringC m_strShown;
    StringC m_strUnique;
};

}  // namespace GUI
