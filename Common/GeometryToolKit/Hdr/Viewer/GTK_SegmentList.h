#pragma once

#include "GTK_RowData.h"
#include "GUI_ListDynCtrl.h"

namespace GTK {

class GtkModelC;
class GtkReference2DC;

class GtkSegmentRowDataC : public RowDataC {
public:
    double m_dChainage = 0.0;
    StringC m_strChainage;
    StringC m_strType;
    StringC m_strPlace;  ///< in the list; neighbours may have one chainage
};

/// The elements of a line with the chainages at which they begin, between a row for its start and one for its end.
class GtkSegmentListIteratorC : public RowDataListIteratorC {
public:
    GtkSegmentListIteratorC(const GtkReference2DC* reference, const GtkModelC* model);

    void Refresh(bool reload) override;  ///< stays in its place
    bool Search(const StringC& chainage, bool nearest = false) override;
    bool SearchUnique(const StringC& place, bool nearest = false) override;
    const StringC& GetElementStr() override;
    const StringC& GetUniqueStr() override;

    GtkSegmentRowDataC* GetSegmentRowData() const { return GetRowOf<GtkSegmentRowDataC>(); }
    GtkSegmentRowDataC* GetSegmentRowData(int index) const { return GetRowOf<GtkSegmentRowDataC>(index); }
    /// Where the current element begins; while one is being inserted, where that will begin.
    double GetChainage();

private:
    void AddRow(double chainage, int typeText);

    const GtkReference2DC* m_poAlignment;
    const GtkModelC* m_poGtkModel;
    StringC m_strNoText;
};

class GtkSegmentListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit GtkSegmentListCtrlC(GtkSegmentListIteratorC* list);
    void RefreshList();
    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;
};

}  // namespace GTK
