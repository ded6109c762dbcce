/*
 * Exchanges the map's state and calls with a client as JSON. GetJson brings the state up to date
 * and collects it through the Describe methods, while Act checks a call by its name and arguments
 * and passes it to the public method that does the work. Object keys travel in both directions:
 * DescribeKey writes a job as its index in m_jobs and ReadKey looks it up again, so a key holds
 * only as long as that list stays the same.
 */
#include "GSV_ContextMenuCommand.h"
#include "GSV_Guidance.h"
#include "GSV_ViewCtrlImpl.h"
#include "ODM_DbDatabase.h"

#include <nlohmann/json.hpp>

// The map's state and its calls as JSON.

namespace GSV {

nlohmann::json GeospatialViewCtrlC::ImplT::DescribeItem(const ItemT& item) const
{
    nlohmann::json points = nlohmann::json::array();
    for (const PlacedT& point : m_items.GetPoints(item)) {
        // An undefined coordinate becomes null.
        points.push_back({point.north, point.east, point.height});
    }
    nlohmann::json described = {{"id", item.m_iId},
                                {"view", item.m_uLayer},
                                {"kind", GetAppDataKind(item)},
                                {"points", points},
                                {"colour", m_items.GetColour(item)},
                                {"flags", item.m_uFlags}};
    if (item.m_kind == ItemKindT::Symbol) {
        described["symbol"] = item.m_iForm;
    }
    if (const StringC* label = m_items.GetLabel(item.m_iId)) {
        described["label"] = label->ToUtf8();
    }
    return described;
}

nlohmann::json GeospatialViewCtrlC::ImplT::DescribeKey(const ObjectKeyC& key) const
{
    nlohmann::json described = {{"type", key.type}, {"id", key.id}};
    if (key.job != nullptr) {
        // A job that is not in the list gets the size of the list as its index: 2 when there are
        // two jobs. ReadKey turns such an index into a null job.
        described["job"] = std::ranges::find(m_objects.m_jobs, key.job) - m_objects.m_jobs.begin();
    }
    return described;
}

// Never fails: a value that is absent, negative or fractional is replaced by its default. For the
// job this is an index beyond any list and hence null; a type that is absent or too large becomes
// OT_None.
ObjectKeyC GeospatialViewCtrlC::ImplT::ReadKey(const nlohmann::json& described) const
{
    const auto read = [&described](const char* name, unsigned otherwise) {
        const auto found = described.find(name);
        return found != described.end() && found->is_number_unsigned() ? found->get<unsigned>() : otherwise;
    };
    const unsigned job = read("job", ~0U);
    const unsigned type = std::min(read("type", OT_None), unsigned{OT_None});
    return {job < m_objects.m_jobs.size() ? m_objects.m_jobs[job] : nullptr, static_cast<ObjectTypeT>(type),
            read("id", 0)};
}

nlohmann::json GeospatialViewCtrlC::ImplT::DescribeSelection() const
{
    nlohmann::json selection = nlohmann::json::array();
    for (unsigned i = 0; i < m_selection.GetItemCount(); ++i) {
        const GLL::SelectionItemC item = m_selection.GetItem(i);
        selection.push_back(DescribeKey(item.GetKey()));
        selection.back()["name"] = item.GetName().ToUtf8();
    }
    return selection;
}

// Keeps the order of m_menu, because ChooseMenuEntry takes the position in it. Whether a command
// is enabled is asked anew each time.
nlohmann::json GeospatialViewCtrlC::ImplT::DescribeMenu() const
{
    nlohmann::json menu = nlohmann::json::array();
    for (const MenuItemT& item : m_menu) {
        menu.push_back({{"text", item.m_strText.ToUtf8()},
                        {"id", item.m_iId},
                        {"parent", item.m_iParentId},
                        {"heading", item.m_pCommand == nullptr},
                        {"enabled", item.m_pCommand == nullptr || item.m_pCommand->CanExecute()}});
    }
    return menu;
}

// Returns the added items in portions: only those with an id of at least firstItem, and no more
// than count of them.
std::string GeospatialViewCtrlC::GetJson(int firstItem, int count)
{
    ImplT& impl = *m_pImpl;
    impl.Update();

    nlohmann::json state;
    state["view"] = impl.m_view;
    state["views"] = nlohmann::json::array();
    for (const GeospatialViewTypeT view : impl.m_offered) {
        // The camera view can be offered but is not listed; Act still accepts it.
        if (view != VT_Camera) {
            state["views"].push_back(view);
        }
    }
    state["window"] = {
        {"left", impl.m_drawn.GetLeft()}, {"top", impl.m_drawn.GetTop()}, {"scale", impl.m_drawn.GetScale()}};
    state["jobs"] = nlohmann::json::array();
    for (const ODM::DbDatabaseC* job : impl.m_objects.m_jobs) {
        state["jobs"].push_back(job->GetJobName().ToUtf8());
    }
    const auto describeKeys = [&](const auto& keys) {
        nlohmann::json described = nlohmann::json::array();
        for (const ObjectKeyC& key : keys) {
            described.push_back(impl.DescribeKey(key));
        }
        return described;
    };
    state["hidden"] = describeKeys(impl.m_objects.m_hidden);
    state["active"] = describeKeys(impl.m_objects.m_active);
    state["selection"] = impl.DescribeSelection();
    if (impl.m_bMenuOpen) {
        state["menu"] = impl.DescribeMenu();
    }
    // The note of the objects appears even when the info text is switched off. It is joined with a
    // space, so A and B become A B, unless the text contains it already.
    StringC info = impl.m_bInfo ? impl.m_strInfo : StringC();
    const StringC note = impl.ShowsJobs() ? impl.m_objects.GetNote() : StringC();
    if (info.Find(note) == -1) {
        info += (info.IsEmpty() ? L"" : L" ") + note;
    }
    if (impl.m_bInfo || !info.IsEmpty()) {
        state["info"] = info.ToUtf8();
        // Refers to the info text alone, so a note without it is not marked.
        state["beyond"] = impl.m_bInfo && impl.m_bInfoBeyondLimit;
    }
    if (impl.m_bIcon) {
        state["icon"] = impl.m_strIcon.ToUtf8();
    }
    state["off"] = nlohmann::json::array();
    for (int type = 0; type < OT_None; ++type) {
        if (!IsObjectTypeShown(static_cast<ObjectTypeT>(type))) {
            state["off"].push_back(type);
        }
    }
    state["allLayers"] = impl.m_bAllLayers;
    state["navigation"] = DescribeGuidance(*impl.m_navigation.GetStakeCalculator());

    state["items"] = nlohmann::json::array();
    for (const ItemT& item : impl.m_items.GetItems()) {
        // The count comes last in the condition so that only items that pass the other tests use
        // it up. With ids 9 to 12, firstItem 10 and count 2, the items 10 and 11 are written.
        if (item.m_kind != ItemKindT::Removed && item.m_iId >= firstItem && count-- > 0) {
            state["items"].push_back(impl.DescribeItem(item));
        }
    }
    // Names come from files.
    return state.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

// Returns true or sets error. As refuse returns false, an expression such as Tap(...) ||
// refuse(...) fills in the reason only when the call fails.
bool GeospatialViewCtrlC::Act(const std::string& call, std::string& error)
{
    const auto refuse = [&error](const char* reason) {
        error = reason;
        return false;
    };
    // [name, control, arguments ...]
    const nlohmann::json parsed = nlohmann::json::parse(call, nullptr, false);
    // Text that is not JSON is parsed to a discarded value instead of throwing, and is refused
    // here because it is not an array.
    if (!parsed.is_array() || parsed.size() < 2 || !parsed[0].is_string()) {
        return refuse("a map takes [name, control, arguments ...]");
    }
    const std::string name = parsed[0];
    // Booleans count as 1 and 0, so the arguments 3 and true become {3, 1}. Other kinds are left
    // out, which is why the Tap with an object is recognised from parsed instead.
    std::vector<double> numbers;
    for (std::size_t i = 2; i < parsed.size(); ++i) {
        if (parsed[i].is_number() || parsed[i].is_boolean()) {
            numbers.push_back(parsed[i].is_boolean() ? double(parsed[i].get<bool>()) : parsed[i].get<double>());
        }
    }
    const auto has = [&](const char* wanted, std::size_t count) { return name == wanted && numbers.size() == count; };
    // Types, views and places in the menu; -1 for what is none.
    const auto getIndex = [&numbers] {
        // Needs at least one number, so has must be checked first. The range test comes before the
        // cast because converting a double that does not fit an int is undefined; 2.7 becomes 2.
        return numbers[0] >= 0.0 && numbers[0] < 100000.0 ? static_cast<int>(numbers[0]) : -1;
    };
    ImplT& impl = *m_pImpl;

    if (has("Tap", 2)) {
        return Tap(numbers[0], numbers[1]) || refuse("nothing is there");
    }
    if (name == "Tap" && parsed.size() == 3 && parsed[2].is_object()) {
        return Tap(impl.ReadKey(parsed[2])) || refuse("this object cannot be tapped");
    }
    if (has("OpenContextMenu", 2)) {
        return !OpenContextMenu(numbers[0], numbers[1]).empty() || refuse("this map has no menu");
    }
    if (has("ChooseMenuEntry", 1)) {
        // As unsigned, -1 becomes the largest number, which ChooseMenuEntry refuses as beyond the
        // menu.
        return ChooseMenuEntry(static_cast<unsigned>(getIndex())) || refuse("nothing was done");
    }
    if (has("ShowView", 1)) {
        const auto view =
            std::ranges::find_if(impl.m_offered, [&](GeospatialViewTypeT offered) { return offered == getIndex(); });
        if (view == impl.m_offered.end()) {
            return refuse("this view is not offered");
        }
        ShowView(*view);
        return true;
    }
    if (has("Zoom", 3)) {
        // Succeeds even when the window stays as it was, for instance at the limits of the scale.
        Zoom(numbers[0], numbers[1], numbers[2]);
        return true;
    }
    if (has("Pan", 2)) {
        Pan(numbers[0], numbers[1]);
        return true;
    }
    if (has("ZoomAll", 0)) {
        ZoomAll();
        return true;
    }
    // The type is checked here because ShowObjectType shifts a bit by it; any other value falls
    // through to the last refusal.
    if (has("ShowObjectType", 2) && getIndex() >= 0 && getIndex() < OT_None) {
        ShowObjectType(static_cast<ObjectTypeT>(getIndex()), numbers[1] != 0.0);
        return true;
    }
    if (has("ShowAllXSectionLayers", 1)) {
        ShowAllXSectionLayers(numbers[0] != 0.0);
        return true;
    }
    return refuse("a map does not know this call, or has other arguments for it");
}

}  // namespace GSV
