#pragma once

#include "GTK_RowData.h"
#include "GUI_ListDynCtrl.h"
#include "ODM_DbTechnicalPoint.h"

namespace TLY {

class InventoryModelC;

/// A point with the item that it carries.
class VELLOR_EXPORT PointRowDataC : public GTK::RowDataC {
public:
    bool HasItemId() const;

    StringC m_strPointId;
    StringC m_strCode;  ///< as the item id "-----" for none
    StringC m_strItemId;
    double m_dTimeStamp = 0.0;
    ODM::DbTechnicalPointRefC m_refTP;
    int m_iUniquePointId = -1;  ///< in the job
};

/// The points of the job that can carry an item and pass the code filter, by point id.
class VELLOR_EXPORT PointListIteratorC : public GTK::RowDataListIteratorC {
public:
    PointListIteratorC() = default;  ///< for lists that fill themselves
    explicit PointListIteratorC(InventoryModelC* model);

    // Null when there is no such row.
    PointRowDataC* GetPointRowData() const { return GetRowOf<PointRowDataC>(); }
    PointRowDataC* GetPointRowData(int index) const { return GetRowOf<PointRowDataC>(index); }

    bool Delete() override { return DeleteRow(); }  ///< the row, not the point

    bool Search(const StringC& pointId, bool nearest = false) override;
    virtual bool Search(int uniquePointId);
    bool SearchUnique(const StringC& uniquePointId, bool nearest = false) override;
    const StringC& GetElementStr() override;
    const StringC& GetUniqueStr() override;
    /// The current row stays current, wherever it stands then.
    void Refresh(bool reload) override;

protected:
    InventoryModelC* m_pInventoryModel = nullptr;

private:
    void ReadPoints();

    StringC m_strUnique;
};

class VELLOR_EXPORT PointListCtrlC : public GUI::ListDynCtrlC {
public:
    PointListCtrlC(PointListIteratorC* points, bool showItemId);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colPointId = 0, colCode = 1, colItemId = 2, colDate = 3, colTime = 4 };
};

}  // namespace TLY
