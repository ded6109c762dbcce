#pragma once

#include "GMP_Undefined.h"
#include "GTK_RowData.h"
#include "GUI_ListDynCtrl.h"

namespace HRN {

class ModelC;

/// A sight, or behind each backsight its station.
struct PointRowDataC : GTK::RowDataC {
    StringC m_strPointId;
    StringC m_strRole;  ///< as users read it
    // Undefined what the row has not.
    double m_dHeightDifference = GMP::UNDEFINED;
    double m_dElevation = GMP::UNDEFINED;  ///< that of the instrument for a station
    double m_dStationDistance = GMP::UNDEFINED;
    double m_dStationDistanceBalance = GMP::UNDEFINED;
    bool m_bStation = false;
};

/// The sights of the current line in the order of storing.
class PointListIteratorC : public GTK::RowDataListIteratorC {
public:
    explicit PointListIteratorC(const ModelC& model) : m_model(model) {}

    /// Null without a row.
    const PointRowDataC* GetSelectedRow() const { return GetRowOf<PointRowDataC>(); }
    bool IsLastStationSelected() const;
    StringC GetLastStationId() const;  ///< empty without a station

    /// The point that was selected stays so.
    void Refresh(bool reload) override;
    /// Nearest: the first point whose id begins with the text, else the first of all.
    bool Search(const StringC& text, bool nearest = false) override;
    const StringC& GetElementStr() override;

private:
    const PointRowDataC* GetLastStation() const;
    void ReadRows();

    const ModelC& m_model;
};

class PointListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit PointListCtrlC(PointListIteratorC* points);

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { colPointId, colRole, colHeightDifference, colElevation, colStationDistance, colDistanceBalance };
};

}  // namespace HRN
