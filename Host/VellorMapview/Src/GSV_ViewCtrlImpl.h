#pragma once

#include "GSV_DotPicture.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_ItemStore.h"
#include "GSV_JobObjects.h"
#include "GSV_MapWindow.h"
#include "GSV_NavigationViewManager.h"
#include "OBS_Observer.h"
#include "OBS_Subject.h"

#include <map>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <set>
#include <span>

namespace GSV {

class DrawingC;

struct GeospatialViewCtrlC::ImplT {
    struct MenuItemT {
        std::shared_ptr<ContextMenuCommandI> m_pCommand;
        StringC m_strText;
        int m_iId;
        int m_iParentId;
    };

    ItemStoreC m_items;
    AppDataManagerC m_plan{m_items, VT_Plan};
    AppDataManagerC m_camera{m_items, VT_Camera};
    AppDataManagerC m_crossSection{m_items, VT_CrossSection};
    AppDataManagerC m_centreline{m_items, VT_Centreline};
    SelectionC m_selection;
    NavigationViewManagerC m_navigation;
    OBS::ObserverC m_navigationObserver{[this](int, int) { ++m_uRevision; }};
    std::shared_ptr<TargetDataProviderC> m_pTarget;

    std::optional<ABL::JobHelperRefC> m_job;  ///< asked anew each time, because it may open later
    JobObjectsC m_objects;
    std::vector<std::shared_ptr<ODM::DbDatabaseC>> m_heldJobs;
    JobVecT m_shownJobs;  ///< at the last update; only to be compared, they may have closed

    std::set<GeospatialViewTypeT> m_offered{VT_Plan};
    GeospatialViewTypeT m_view = VT_Plan;
    std::map<GeospatialViewTypeT, BoxT> m_windows;  ///< of the views that were fitted or zoomed
    /// Of a view that fits itself, as the user tapped it: what comes of the tap must not move the map under his finger.
    std::optional<std::pair<GeospatialViewTypeT, BoxT>> m_tapped;
    MapWindowC m_drawn{BoxT(), 800, 600};
    mutable DotPictureC m_dots;
    double m_dBase = 0.0;  ///< lowest height on the map
    StandT m_stand;        ///< of the stake view

    int m_iMapKind = 0;
    bool m_bAllLayers = false;
    StringC m_strInfo;
    bool m_bInfo = false;
    bool m_bInfoBeyondLimit = false;
    StringC m_strIcon;
    bool m_bIcon = false;

    std::vector<MenuItemT> m_menu;
    bool m_bMenuOpen = false;
    CoordPntC m_menuPlace;

    OBS::SubjectC m_shown;
    OBS::SubjectC m_hidden;
    unsigned m_uRevision = 0;
    std::shared_ptr<bool> m_pAlive = std::make_shared<bool>(true);

    ImplT();

    /// The jobs that were set stay open as long as the map shows them.
    void HoldJobs();
    /// Reads what has changed in the jobs. Before every drawing, tap and fit.
    void Update();
    /// Moves the window to what the next drawing shows.
    void PlaceWindow(int width, int height);

    PlaneT Place(double north, double east, double height) const
    {
        const PlaneT place = ToPlane(m_view, north, east, height, m_dBase);
        return m_view == VT_Stake ? m_stand.ToPlane(place) : place;
    }
    PlaneT Place(const PlacedT& point) const { return Place(point.north, point.east, point.height); }
    PlaneT Place(const CoordPntC& point) const
    {
        return Place(point.GetNorthing(), point.GetEasting(), point.GetHeight());
    }
    CoordPntC FindPlace(const PlaneT& place) const
    {
        return FromPlane(m_view, m_view == VT_Stake ? m_stand.FromPlane(place) : place);
    }
    template <class PointsT>
    void ToPixels(const PointsT& points, std::vector<PlaneT>& places) const
    {
        places.clear();
        for (const auto& point : points) {
            places.push_back(m_drawn.ToPixel(Place(point)));
        }
    }

    bool IsShown(const ItemT& item) const;
    /// Job objects belong to the plan views.
    bool ShowsJobs() const;

    void AddItems(BoxT& box) const;
    void AddObjects(BoxT& box, const std::function<bool(const MapObjectC&)>& isWanted) const;
    BoxT GetWhole() const;
    /// The user and his point; empty without them.
    BoxT GetWayToStake() const;
    /// What a view shows that was neither fitted nor zoomed.
    BoxT FitItself();
    /// Null on an empty map that was never fitted.
    BoxT* GetWindow();

    void DrawObjects(DrawingC& drawing, const std::unordered_set<ObjectKeyC>& selected) const;
    void DrawItems(DrawingC& drawing) const;
    void DrawDirections(DrawingC& drawing) const;
    void DrawDots(DrawingC& drawing, std::span<const std::uint32_t> dots) const;
    PlaneT GetDotPixel(const ItemT& item) const;
    bool LeadsToViewer(const ItemT& item, std::span<const PlaneT> places) const;
    void DrawItem(DrawingC& drawing, const ItemT& item, std::vector<PlaneT>& places) const;
    void DrawDirection(DrawingC& drawing, const ItemT& item) const;
    /// Without the application's items.
    std::unordered_set<ObjectKeyC> GetSelectedObjects() const;
    void DrawSelection(DrawingC& drawing, const std::unordered_set<ObjectKeyC>& selected) const;
    void DrawTarget(DrawingC& drawing);

    std::optional<ObjectKeyC> FindTapped(double horizontal, double vertical) const;
    std::optional<ObjectKeyC> ChooseFrom(std::span<const ObjectKeyC> atOnePlace) const;
    bool CanTap(const ObjectKeyC& object) const;

    void CloseMenu();
    /// Tells that the view is in front and drawn. Handlers may end the map.
    void TellShown(OBS::SubjectC& drawn);

    nlohmann::json DescribeItem(const ItemT& item) const;
    nlohmann::json DescribeKey(const ObjectKeyC& key) const;
    ObjectKeyC ReadKey(const nlohmann::json& described) const;  ///< no type, job or id where none is named
    nlohmann::json DescribeSelection() const;
    nlohmann::json DescribeMenu() const;

private:
    double GetLowestHeight() const;
    bool IsGone(const ObjectKeyC& key, const JobVecT& jobs) const;
};

}  // namespace GSV
