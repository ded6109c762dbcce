#pragma once

#include "GTK_RowData.h"
#include "GUI_ListDynCtrl.h"
#include "QKP_Model.h"

namespace QKP {

/// A zone as a row of a list.
struct ZoneRowDataC : GTK::RowDataC {
    ZoneRowDataC(std::shared_ptr<ExclusionZoneC> zone) : m_pZone(std::move(zone)) {}

    std::shared_ptr<ExclusionZoneC> m_pZone;
    int m_lItemId = -1;  ///< on the map, once it is drawn
};

/// A choice of the zones in use, in their order.
class ZonesListIteratorC : public GTK::RowDataListIteratorC {
public:
    enum ContentT {
        ZL_All,     ///< with tracks, those around the present one
        ZL_Nearby,  ///< of the surveyor
        ZL_Inside,  ///< those that a test found, with their holes; all when it found none
    };

    static constexpr int MOST_ROWS = 65001;  ///< of a list on a screen, which counts them with 16 bits

    ZonesListIteratorC(QuakepinModelC* model, ContentT content);
    ~ZonesListIteratorC() override;

    /// False when the zones could not be read.
    bool IsLoaded() const { return m_bLoaded; }
    /// False when there are more zones than a screen can list.
    bool IsWhole() const { return m_bWhole; }

    ZoneRowDataC* GetZoneRow(int index) const { return GetRowOf<ZoneRowDataC>(index); }
    ZoneRowDataC* GetCurrentZoneRow() const { return GetRowOf<ZoneRowDataC>(); }

    std::vector<ZoneIndex> FindInsideZones(const SDI::PositionC& place) const;
    /// Texts of several zones, with a blank between them.
    StringC GetZoneText(const std::vector<ZoneIndex>& zones) const;

    void Refresh(bool reload) override;
    bool Search(const StringC& text, bool nearest = false) override;
    bool SearchItemId(int itemId);
    const StringC& GetElementStr() override;
    // Zones of a job may have equal names.
    const StringC& GetUniqueStr() override;
    bool SearchUnique(const StringC& text, bool nearest = false) override;
    bool Delete() override { return false; }  ///< of a source that is only read
    void ClearVector() override;

private:
    bool LoadFromStore();
    void TakeInside(const ZonesListIteratorC* tested, const std::vector<ZoneIndex>& inside);
    void AddRowData(std::shared_ptr<ExclusionZoneC> zone);
    /// Empty: everywhere.
    GMP::ExtentC GetArea() const;

    QuakepinModelC* m_poSeismicModel;  ///< not counted, or the two would hold each other
    ContentT m_eContent;
    bool m_bLoaded = true;
    bool m_bWhole = true;
    ZoneSetC m_zones;  ///< those of the rows
    StringC m_strUnique;
};

/// Name, shape and description of the zones.
class ZonesListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit ZonesListCtrlC(ZonesListIteratorC* zones);  ///< owned

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;

private:
    enum ColumnT { COL_Name, COL_Shape, COL_Description };
};

}  // namespace QKP
