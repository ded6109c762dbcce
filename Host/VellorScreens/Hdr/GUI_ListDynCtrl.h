#pragma once

#include "GUI_FunctionKeyEvent.h"
#include "GUI_ListCtrlBase.h"

#include <map>
#include <memory>

namespace GUI {

class ListIteratorC;
class ListRowC;

/// A list over an iterator. Only the rows that somebody looks at are filled.
class VELLOR_EXPORT ListDynCtrlC : public ListCtrlBaseC, public FunctionKeyEventI {
public:
    ListDynCtrlC();
    ~ListDynCtrlC() override;

    void SetIterator(ListIteratorC* list, bool own = false);
    ListIteratorC* GetIterator();  ///< creates it when there is none

    /// True: all rows anew. False: the visible ones, and the row on which the iterator stands becomes the selected one.
    void Refresh(bool reload);
    void Refresh() override { Refresh(false); }

    void OfferNone(bool offer);  ///< "none" as an entry before the rows
    StringC GetSelectedStr(bool unique = false) const;
    bool SetSelectedStr(const StringC& text, bool unique = false);  ///< false and no change when there is none
    bool DeleteSelectedItem();                                      ///< a neighbour is selected
    void SetMarkingMode(bool on);

    /// The iterator stands on the row. False leaves the row out.
    virtual bool FillRow(ListIteratorC* list, ListRowC* row);
    virtual ListIteratorC* CreateIterator() { return nullptr; }  ///< called once; the control deletes it
    virtual void InitIterator(ListIteratorC* list);  ///< the row on which it leaves the list is the selected one
    virtual ListIteratorC* GetListIterator();        ///< an override lends the list

    void InitCtrl() override;
    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;

private:
    struct RowT;

    ListIteratorC* GetReadyIterator() const;  ///< positioned, or null
    void PositionList(ListIteratorC* list);
    void RememberSelection();
    const RowT& GetRow(ListIteratorC& list, int position);
    bool Choose(ListIteratorC& list, const nlohmann::json& arguments);

    ListIteratorC* m_pIterator = nullptr;
    std::unique_ptr<ListIteratorC> m_pOwnIterator;
    bool m_bIteratorAsked = false;  ///< CreateIterator has been called
    bool m_bPositioned = false;     ///< InitIterator has been called
    bool m_bOfferNone = false;
    bool m_bMarkingMode = false;
    StringC m_strSelected;        ///< text of the selected row,
    StringC m_strSelectedUnique;  ///< both to find it again after a refill
    std::map<int, RowT> m_rows;   ///< filled since the last refresh, by position
};

}  // namespace GUI
