#pragma once

#include "API_Base.h"
#include "API_Export.h"
#include "API_String.h"

namespace GUI {

/// The rows behind lists and combo boxes, seen through one current position. Position and rows belong to the derived
/// class. Controls put the position back after every use, because applications read the current row at any time.
class VELLOR_EXPORT ListIteratorC : public API::BaseC {
public:
    virtual bool Advance() { return false; }   ///< false at the end, no move
    virtual bool StepBack() { return false; }  ///< false at the beginning, no move
    virtual void Reset(bool toEnd = false);
    virtual bool IsAtBegin() { return false; }
    virtual bool IsAtEnd() { return false; }

    virtual bool Search(const StringC& text, bool nearest = false);  ///< exact, or as the user types
    virtual bool SearchUnique(const StringC& text, bool nearest = false);
    /// Makes the first row with this text current, or with this beginning, whatever the case of its letters.
    virtual bool SearchAnyCase(const StringC& text, bool onlyBeginning = false);
    virtual const StringC& GetElementStr();  ///< often a shared buffer: copy at once
    virtual const StringC& GetUniqueStr() { return GetElementStr(); }

    virtual int GetItemCount() { return 0; }
    virtual ListIteratorC* Clone() { return nullptr; }
    virtual bool IsDeletable() { return false; }
    virtual bool Delete() { return false; }
    virtual bool IsEmpty() { return false; }

    virtual bool GetStateIcons(StringC& first, StringC& second);
    virtual bool GetIcon(StringC& icon);
    virtual bool IsMarked() { return false; }
    virtual void SetMarked(bool marked);
    virtual bool SetSelectedId(unsigned short id);
    virtual unsigned short GetSelectedId() { return 0; }

    void SelectNone() { m_bNoneSelected = true; }
    bool IsNoneSelected() const { return m_bNoneSelected; }
    void EndNone() { m_bNoneSelected = false; }  ///< a Search of a derived class that finds a row calls it

private:
    bool m_bNoneSelected = false;
};

}  // namespace GUI
