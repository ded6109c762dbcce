/*
 * Holds the controller side of the map: setters, view changes and user actions alter the shared
 * state behind m_pImpl, and GetSvg turns that state into a drawing. A change does not draw; it
 * raises m_uRevision, and GetRevision mixes that count with those of the items, the selection, the
 * job feeds and the target, so a caller can compare two numbers to see whether a new drawing is
 * due. Fit, ZoomAll, GetSvg and both taps run Update before they read the state. GetSvg also
 * places m_drawn, the window that a later tap starts from.
 */
#include "GSV_GeospatialViewCtrl.h"

#include "GSV_ContextMenuCommand.h"
#include "GSV_Drawing.h"
#include "GSV_TargetDataProvider.h"
#include "GSV_ViewCtrlImpl.h"

#include <bit>

namespace GSV {

GeospatialViewCtrlC::GeospatialViewCtrlC() : m_pImpl(std::make_unique<ImplT>()) {}

GeospatialViewCtrlC::~GeospatialViewCtrlC() = default;

// A view without a data manager is skipped silently. The set feeds the list in GetJson and the
// check in Act; ShowView itself does not consult it.
void GeospatialViewCtrlC::OfferViewType(GeospatialViewTypeT view, int)
{
    if (GetAppDataManager(view) != nullptr) {
        m_pImpl->m_offered.insert(view);
        ++m_pImpl->m_uRevision;
    }
}

GeospatialViewTypeT GeospatialViewCtrlC::GetViewType() const
{
    return m_pImpl->m_view;
}

void GeospatialViewCtrlC::SetMapKind(int kind)
{
    m_pImpl->m_iMapKind = kind;
}

int GeospatialViewCtrlC::GetMapKind() const
{
    return m_pImpl->m_iMapKind;
}

// The single job and the job list exclude each other: this empties the list, SetJobs resets the
// single job, and GetRevision reads the list only when no single job is set.
void GeospatialViewCtrlC::SetJob(const ABL::JobHelperRefC& job)
{
    m_pImpl->m_job = job;
    m_pImpl->m_objects.m_jobs.clear();
    m_pImpl->HoldJobs();
}

void GeospatialViewCtrlC::SetJobs(const JobVecT& jobs)
{
    m_pImpl->m_job.reset();
    m_pImpl->m_objects.m_jobs = jobs;
    m_pImpl->HoldJobs();
}

void GeospatialViewCtrlC::SetDesignJobs(const JobVecT& jobs)
{
    m_pImpl->m_objects.m_designJobs = jobs;
    m_pImpl->HoldJobs();
}

void GeospatialViewCtrlC::SetLayerIds(const std::vector<unsigned>& layers)
{
    m_pImpl->m_objects.m_layers = layers;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetObjects(const ObjectVecT& objects)
{
    // An empty m_only means no limit, which is how ShowAllObjects leaves it. A request for no
    // objects therefore needs a key that matches nothing, or it would show everything.
    m_pImpl->m_objects.m_only = {objects.begin(), objects.end()};
    if (objects.empty()) {
        m_pImpl->m_objects.m_only.insert(ObjectKeyC());  // no object has this key
    }
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetObjectTypes(const ObjectTypeSetC& types)
{
    std::vector<ObjectTypeT>& shown = m_pImpl->m_objects.m_types;
    // OT_None keeps the list from being empty, since ShowAllObjects uses an empty one for no
    // limit. Types 0 and 3 give {OT_None, 0, 3}; an empty set gives {OT_None}.
    shown = {OT_None};
    for (int type = 0; type < OT_None; ++type) {
        if (types.Contains(static_cast<ObjectTypeT>(type))) {
            shown.push_back(static_cast<ObjectTypeT>(type));
        }
    }
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowAllObjects()
{
    m_pImpl->m_objects.m_only.clear();
    m_pImpl->m_objects.m_types.clear();
    ++m_pImpl->m_uRevision;
}

// Replaces the former set, so an empty vector hides nothing.
void GeospatialViewCtrlC::SetHiddenObjects(const ObjectVecT& objects)
{
    m_pImpl->m_objects.m_hidden = {objects.begin(), objects.end()};
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetActiveObjects(const ObjectVecT& objects)
{
    m_pImpl->m_objects.m_active = {objects.begin(), objects.end()};
    ++m_pImpl->m_uRevision;
}

// With no jobs given, the window goes around the added items; otherwise around the objects of
// those jobs. If nothing is found, the view keeps its window.
void GeospatialViewCtrlC::Fit(const JobVecT& jobs, bool)
{
    ImplT& impl = *m_pImpl;
    impl.Update();
    BoxT box;
    if (jobs.empty()) {
        impl.AddItems(box);
    } else {
        impl.AddObjects(
            box, [&jobs](const MapObjectC& object) { return std::ranges::find(jobs, object.key.job) != jobs.end(); });
    }
    if (!box.IsEmpty()) {
        impl.m_windows[impl.m_view] = box.Widened();
        ++impl.m_uRevision;
    }
}

// Works in two steps while there is a way to stake. The first call drops the window that was set
// for this view; a second finds nothing to erase, so it goes on to fit the whole map.
void GeospatialViewCtrlC::ZoomAll()
{
    m_pImpl->Update();
    if (!m_pImpl->GetWayToStake().IsEmpty() && m_pImpl->m_windows.erase(m_pImpl->m_view) > 0) {
        ++m_pImpl->m_uRevision;  // back to the way, which the map follows by itself
    } else if (const BoxT box = m_pImpl->GetWhole(); !box.IsEmpty()) {
        m_pImpl->m_windows[m_pImpl->m_view] = box.Widened();
        ++m_pImpl->m_uRevision;
    }
}

bool GeospatialViewCtrlC::AreAllXSectionLayersVisible() const
{
    return m_pImpl->m_bAllLayers;
}

bool GeospatialViewCtrlC::IsObjectTypeShown(ObjectTypeT type) const
{
    // One bit for each type, set when the type is off: with m_uOffTypes at 5, types 0 and 2 are
    // hidden. The type must be smaller than the bit width of unsigned.
    return (m_pImpl->m_objects.m_uOffTypes >> type & 1U) == 0;
}

const char* GeospatialViewCtrlC::GetEdgeColour() const
{
    return "#a05020";
}

// Creates nothing: it returns the manager of the first view, or that of the plan for an empty
// list. The manager is a member of m_pImpl, so the caller must not delete it.
AppDataManagerC* GeospatialViewCtrlC::CreateAppDataManager(std::initializer_list<ViewRecordC> views)
{
    return GetAppDataManager(views.size() > 0 ? views.begin()->view : VT_Plan);
}

// The first four views share one manager. Null marks an unknown view, and OfferViewType and
// ShowView use it as that test.
AppDataManagerC* GeospatialViewCtrlC::GetAppDataManager(int view) const
{
    switch (view) {
        case VT_Plan:
        case VT_Orbital:
        case VT_Navigation:
        case VT_Stake:
            return &m_pImpl->m_plan;
        case VT_Camera:
            return &m_pImpl->m_camera;
        case VT_CrossSection:
            return &m_pImpl->m_crossSection;
        case VT_Centreline:
            return &m_pImpl->m_centreline;
        default:
            return nullptr;
    }
}

void GeospatialViewCtrlC::ClearAppData()
{
    m_pImpl->m_items.ClearAll();
}

void GeospatialViewCtrlC::SetInfoText(const StringC& text, bool isBeyondLimit)
{
    m_pImpl->m_strInfo = text;
    m_pImpl->m_bInfoBeyondLimit = isBeyondLimit;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowInfoText(bool show)
{
    m_pImpl->m_bInfo = show;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::SetIcon(const StringC& image)
{
    m_pImpl->m_strIcon = image;
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowIcon(bool show)
{
    m_pImpl->m_bIcon = show;
    ++m_pImpl->m_uRevision;
}

SelectionC* GeospatialViewCtrlC::GetSelection() const
{
    return &m_pImpl->m_selection;
}

NavigationViewManagerC* GeospatialViewCtrlC::GetNavigationViewManager() const
{
    return &m_pImpl->m_navigation;
}

void GeospatialViewCtrlC::SetTargetDataProvider(std::shared_ptr<TargetDataProviderC> provider)
{
    m_pImpl->m_pTarget = std::move(provider);
    ++m_pImpl->m_uRevision;
}

// Takes ownership of the command only when it returns true; after a refusal it still belongs to
// the caller. A command may be added once, as a second shared_ptr made from the same pointer would
// delete it again.
bool GeospatialViewCtrlC::AddContextMenuItem(ContextMenuCommandI* command, const StringC& text, int id, int parentId)
{
    std::vector<ImplT::MenuItemT>& menu = m_pImpl->m_menu;
    // A parent is a heading, an entry with text but no command, and must have been added before
    // its children; -1 needs no parent.
    const auto isParent = [parentId](const ImplT::MenuItemT& item) {
        return item.m_pCommand == nullptr && !item.m_strText.IsEmpty() && item.m_iId == parentId;
    };
    if (parentId != -1 && std::ranges::none_of(menu, isParent)) {
        return false;
    }
    menu.push_back({std::shared_ptr<ContextMenuCommandI>(command), text, id, parentId});
    return true;
}

CoordPntC GeospatialViewCtrlC::GetMenuPlace() const
{
    return m_pImpl->m_menuPlace;
}

OBS::SubjectC* GeospatialViewCtrlC::GetShownSubject()
{
    return &m_pImpl->m_shown;
}

OBS::SubjectC* GeospatialViewCtrlC::GetHiddenSubject()
{
    return &m_pImpl->m_hidden;
}

void GeospatialViewCtrlC::OnShow()
{
    ++m_pImpl->m_uRevision;
    m_pImpl->Update();
    m_pImpl->TellShown(*GetSubject());
}

void GeospatialViewCtrlC::OnHide()
{
    m_pImpl->m_bMenuOpen = false;
    m_pImpl->m_hidden.Notify(0, m_pImpl->m_view);
}

std::string GeospatialViewCtrlC::GetSvg(int width, int height)
{
    ImplT& impl = *m_pImpl;
    impl.Update();
    // Must come before DrawingC, which keeps a reference to m_drawn. A width of 10 is drawn as 50,
    // one of 9000 as 4000.
    impl.PlaceWindow(std::clamp(width, 50, 4000), std::clamp(height, 50, 4000));
    DrawingC drawing(impl.m_drawn);
    const auto selected = impl.GetSelectedObjects();
    // The order of these calls is the order of the layers, with later ones on top.
    impl.DrawObjects(drawing, selected);
    impl.DrawItems(drawing);
    impl.DrawSelection(drawing, selected);
    impl.DrawDirections(drawing);  // over the highlight of their lines
    impl.DrawTarget(drawing);
    drawing.AddScale();
    if (impl.ShowsJobs()) {
        // The stake view is turned by the bearing of the stand, so north appears at the negative
        // of it; elsewhere north is at 0.
        drawing.AddNorth(impl.m_view == VT_Stake ? -impl.m_stand.bearing : 0.0);
    }
    return drawing.Finish(GetRevision());
}

// The result is meant to be compared for equality only: it wraps around, and a later state may
// have a smaller number.
unsigned GeospatialViewCtrlC::GetRevision() const
{
    const ImplT& impl = *m_pImpl;
    unsigned revision = impl.m_uRevision + impl.m_items.GetRevision() + impl.m_selection.GetRevision();
    // Multiplying before adding makes the order count: values a and b end up with different
    // weights, so swapping them changes the result, which a plain sum would not show.
    const auto mix = [&revision](unsigned value) { revision = revision * 16777619U + value; };

    JobVecT jobs = impl.m_job ? JobVecT{impl.m_job->GetDatabase()} : impl.m_objects.m_jobs;
    jobs.insert(jobs.end(), impl.m_objects.m_designJobs.begin(), impl.m_objects.m_designJobs.end());
    // The null entry makes sure that each feed is asked once even when no job is set.
    jobs.push_back(nullptr);
    for (const MapFeedI* feed : MapFeedI::GetFeeds()) {
        for (ODM::DbDatabaseC* job : jobs) {
            mix(feed->GetRevision(job));
        }
    }
    // The target moves without telling anybody.
    if (impl.m_pTarget != nullptr) {
        SDI::PositionC target;
        impl.m_pTarget->SetRequest(impl.m_view);
        if (impl.m_pTarget->GetTargetData(target)) {
            for (const double value : {target.GetNorthing(), target.GetEasting(), target.GetHeight()}) {
                // Keeps bits 16 to 47 of the double. Near 1000 the lowest of them is worth about
                // 7.5e-9, so the noise in the last digits rarely counts as a movement.
                mix(static_cast<unsigned>(std::bit_cast<std::uint64_t>(value) >> 16));
            }
        }
    }
    return revision;
}

bool GeospatialViewCtrlC::Tap(double horizontal, double vertical)
{
    m_pImpl->CloseMenu();
    m_pImpl->Update();
    m_pImpl->PlaceWindow(static_cast<int>(m_pImpl->m_drawn.GetWidth()), static_cast<int>(m_pImpl->m_drawn.GetHeight()));
    const auto tapped = m_pImpl->FindTapped(horizontal, vertical);
    if (!tapped) {
        return false;
    }
    m_pImpl->m_tapped = {m_pImpl->m_view, m_pImpl->FitItself()};
    m_pImpl->m_selection.Tap(*tapped);
    return true;
}

// Needs no window, as the object is named by its key. The menu closes even when the object is
// refused.
bool GeospatialViewCtrlC::Tap(const ObjectKeyC& object)
{
    m_pImpl->CloseMenu();
    m_pImpl->Update();
    if (!m_pImpl->CanTap(object)) {
        return false;
    }
    m_pImpl->m_selection.Tap(object);
    return true;
}

std::vector<MenuEntryC> GeospatialViewCtrlC::OpenContextMenu(double horizontal, double vertical)
{
    ImplT& impl = *m_pImpl;
    // Stored before the commands are asked, because CanExecute may read it through the control
    // that SetGsvCtrl hands over.
    impl.m_menuPlace = impl.FindPlace({horizontal, vertical});
    std::vector<MenuEntryC> entries;
    for (const ImplT::MenuItemT& item : impl.m_menu) {
        if (item.m_pCommand != nullptr) {
            item.m_pCommand->SetGsvCtrl(this);
        }
        entries.push_back({item.m_strText, item.m_iId, item.m_iParentId,
                           item.m_pCommand == nullptr || item.m_pCommand->CanExecute()});
    }
    impl.m_bMenuOpen = !entries.empty();
    ++impl.m_uRevision;
    return entries;
}

// The index counts all entries in the order in which they were added, headings included, though a
// heading cannot be chosen. CanExecute is asked again, as its answer may have changed since the
// menu was opened.
bool GeospatialViewCtrlC::ChooseMenuEntry(unsigned index)
{
    ImplT& impl = *m_pImpl;
    if (!impl.m_bMenuOpen || index >= impl.m_menu.size()) {
        return false;
    }
    // Holds the command, whose execution may end the map.
    const std::shared_ptr<ContextMenuCommandI> command = impl.m_menu[index].m_pCommand;
    if (command == nullptr || !command->CanExecute()) {
        return false;
    }
    // Both lines must stay before Execute, since impl may be gone when it returns.
    impl.m_bMenuOpen = false;
    ++impl.m_uRevision;
    return command->Execute();
}

void GeospatialViewCtrlC::ShowView(GeospatialViewTypeT view)
{
    ImplT& impl = *m_pImpl;
    if (view != impl.m_view && GetAppDataManager(view) != nullptr) {
        // The menu closes and the view changes before Update, so that Update works for the new
        // view; the observers hear of it last.
        impl.CloseMenu();
        impl.m_view = view;
        ++impl.m_uRevision;
        impl.Update();
        impl.TellShown(*GetSubject());
    }
}

void GeospatialViewCtrlC::Zoom(double factor, double horizontal, double vertical)
{
    constexpr double narrowest = 0.001;
    constexpr double widest = 1e8;

    m_pImpl->CloseMenu();
    BoxT* const window = m_pImpl->GetWindow();
    // Written as a negation so that a factor that is not a number is refused as well.
    if (window == nullptr || !(factor > 0.0)) {
        return;
    }
    // Works on a copy, so a refused zoom leaves the window alone. The given point keeps its
    // relative place: with edges 0 and 100, point 25 and factor 2 the new edges are 12.5 and 62.5,
    // and 25 still lies a quarter of the way in.
    BoxT box = *window;
    box.h0 = horizontal + (box.h0 - horizontal) / factor;
    box.h1 = horizontal + (box.h1 - horizontal) / factor;
    box.v0 = vertical + (box.v0 - vertical) / factor;
    box.v1 = vertical + (box.v1 - vertical) / factor;
    if (const double size = std::max(box.h1 - box.h0, box.v1 - box.v0); size > narrowest && size < widest) {
        *window = box;
        ++m_pImpl->m_uRevision;
    }
}

void GeospatialViewCtrlC::Pan(double horizontal, double vertical)
{
    m_pImpl->CloseMenu();
    // Nowhere, as the page sends it to close a menu: a view that follows something goes on.
    BoxT* const window = horizontal != 0.0 || vertical != 0.0 ? m_pImpl->GetWindow() : nullptr;
    if (window != nullptr) {
        // Both edges move by the same amount, so the scale stays and the content shifts the other
        // way.
        window->h0 += horizontal, window->h1 += horizontal;
        window->v0 += vertical, window->v1 += vertical;
    }
    ++m_pImpl->m_uRevision;
}

void GeospatialViewCtrlC::ShowObjectType(ObjectTypeT type, bool show)
{
    const unsigned bit = 1U << type;
    unsigned& off = m_pImpl->m_objects.m_uOffTypes;
    // With off at 4, showing type 2 gives 0 and hiding type 0 gives 5.
    off = show ? off & ~bit : off | bit;
    ++m_pImpl->m_uRevision;
    m_pImpl->TellShown(*GetSubject());
}

void GeospatialViewCtrlC::ShowAllXSectionLayers(bool show)
{
    m_pImpl->m_bAllLayers = show;
    ++m_pImpl->m_uRevision;
    m_pImpl->TellShown(*GetSubject());
}

}  // namespace GSV
