#pragma once

#include "ABL_JobHelperRef.h"
#include "API_Export.h"
#include "API_String.h"
#include "GSV_AppDataManager.h"
#include "GSV_CoordPnt.h"
#include "GSV_GeospatialViewType.h"
#include "GSV_ObjectKey.h"
#include "GSV_ObjectType.h"
#include "GSV_Selection.h"
#include "GUI_GeospatialViewCtrl.h"

#include <filesystem>
#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

namespace SDI {
class ImgImageC;
}

namespace GSV {

class ContextMenuCommandI;
class NavigationViewManagerC;
class TargetDataProviderC;

struct ViewRecordC {
    GeospatialViewTypeT view = VT_None;
    bool a = false, b = false, c = false;
};

struct MenuEntryC {
    StringC text;
    int id = -1;
    int parentId = -1;
    bool enabled = true;
};

/// The map: draws jobs and the application's own items, answers taps and carries the context menu.
///
/// A change only counts up the revision; nothing is drawn until the page asks. Until the first Fit or zoom every
/// drawing fits to all that it shows. Map coordinates are metres in the plane of the view shown: east and north in
/// plan, across or along and height in the section views.
class VELLOR_EXPORT GeospatialViewCtrlC : public GUI::GeospatialViewCtrlC {
public:
    GeospatialViewCtrlC();
    ~GeospatialViewCtrlC() override;

    // Views and jobs.
    void OfferViewType(GeospatialViewTypeT view, int = 0);
    GeospatialViewTypeT GetViewType() const;
    void SetMapKind(int kind);
    int GetMapKind() const;
    /// Draws this job in place of those before. One that is not open yet appears once it is.
    void SetJob(const ABL::JobHelperRefC& job);
    void SetJobs(const JobVecT& jobs);
    /// Further jobs of which only the road elements are drawn.
    void SetDesignJobs(const JobVecT& jobs);
    /// Draws only road elements of these design layers; empty: all.
    void SetLayerIds(const std::vector<unsigned>& layers);
    /// Draws only these job objects; empty: none.
    void SetObjects(const ObjectVecT& objects);
    void SetObjectTypes(const ObjectTypeSetC& types);
    /// Drops the limits of the two before.
    void ShowAllObjects();
    void SetHiddenObjects(const ObjectVecT& objects);
    /// Job lines that carry a role; drawn bold.
    void SetActiveObjects(const ObjectVecT& objects);
    /// Fits to these jobs, without jobs to the application's items. Nothing there: no change.
    void Fit(const JobVecT& jobs = JobVecT(), bool = true);
    void ZoomAll();
    /// The place in the middle, and all that lies within the radius.
    void ShowPlace(const CoordPntC& place, double radius);
    bool AreAllXSectionLayersVisible() const;
    bool IsObjectTypeShown(ObjectTypeT type) const;
    const char* GetEdgeColour() const;

    // The application's drawing.
    AppDataManagerC* CreateAppDataManager(std::initializer_list<ViewRecordC> views);
    /// 0, 1, 2 and 6 share one; 3, 4 and 5 have their own; null for any other number.
    AppDataManagerC* GetAppDataManager(int view = VT_Plan) const;
    void ClearAppData();
    void SetInfoText(const StringC& text, bool isBeyondLimit = false);
    void ShowInfoText(bool show);
    void SetIcon(const StringC& image);
    void ShowIcon(bool show);

    // Parts of the map.
    SelectionC* GetSelection() const;
    NavigationViewManagerC* GetNavigationViewManager() const;
    void SetTargetDataProvider(std::shared_ptr<TargetDataProviderC> provider);
    /// Appends an entry and owns the command when true; false only for a parent id that no heading has. Without a
    /// command: a separator when all else is empty, or the heading of a submenu.
    bool AddContextMenuItem(ContextMenuCommandI* command, const StringC& text, int id, int parentId = -1);
    /// Where the menu was opened.
    CoordPntC GetMenuPlace() const;
    /// (0, view) each time a view comes to the front, and after the user changed a display setting.
    OBS::SubjectC* GetShownSubject();
    /// (0, view) when the page with the map leaves the front.
    OBS::SubjectC* GetHiddenSubject();

    // For the screen.
    void OnShow() override;
    void OnHide() override;
    /// The drawing carries data-left, data-top and data-scale, from which the page computes map coordinates.
    std::string GetSvg(int width, int height) override;
    /// Writes what the user sees, twice as fine, and notes its size in the record. False when that fails.
    bool SavePicture(const std::filesystem::path& file, SDI::ImgImageC& record);
    unsigned GetRevision() const override;
    std::string GetJson(int firstItem = 0, int count = 1000) override;
    /// One call by the name of an operation below: ["Tap", 7, 1050.0, 2080.0].
    bool Act(const std::string& call, std::string& error) override;

    // What the user does.
    /// Takes the nearest object within 12 pixels: points before lines before areas, the application's items before job
    /// objects, then the one drawn last. Fingers are broader: where neither point nor line is that near, the nearest
    /// point within 24 pixels, also in an area. Of job points at one place each tap takes the next, unless several can
    /// be selected. False when nothing is there.
    bool Tap(double horizontal, double vertical);
    bool Tap(const ObjectKeyC& object);
    std::vector<MenuEntryC> OpenContextMenu(double horizontal, double vertical);
    bool ChooseMenuEntry(unsigned index);
    void ShowView(GeospatialViewTypeT view);
    void Zoom(double factor, double horizontal, double vertical);
    void Pan(double horizontal, double vertical);
    void ShowObjectType(ObjectTypeT type, bool show);
    void ShowAllXSectionLayers(bool show);

private:
    struct ImplT;
    std::unique_ptr<ImplT> m_pImpl;
};

}  // namespace GSV
