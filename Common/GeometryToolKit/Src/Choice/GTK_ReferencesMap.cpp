/*
 * Shows a map on which a line or area can be chosen, in step with the list page. A selection event
 * moves the shared list iterator to the selected object; if the list doesn't offer that object,
 * the list's current feature is selected on the map again. The other way round,
 * HighlightCurrentFeature brings the list's choice to the map, and the selection screen calls it
 * when the map tab is entered or the list refreshed.
 */
#include "GTK_ReferencesMap.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_CommandRegistry.h"
#include "ABL_MapCommandIds.h"
#include "API_Assert.h"
#include "GSV_ContextMenuCommand.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GTK_MapView.h"
#include "GTK_Model.h"
#include "GTK_ReferencesList.h"

#include <memory>

namespace GTK {
namespace {

struct MenuEntryT {
    int m_iCommand;
    int m_iText;
};

constexpr int SEPARATOR = -1;

constexpr MenuEntryT MENU[] = {
    {ABL::CMD_IMPORT_CAD_ENTITY, 7864},      {ABL::CMD_HIDE_LAYERS, 10002},
    {ABL::CMD_SHOW_ALL_HIDDEN, 10003},       {ABL::CMD_SHOW_CAD_ENTITY_INFORMATION, 7865},
    {ABL::CMD_MANAGE_CAD_LAYERS, 9800},      {SEPARATOR, 0},
    {ABL::CMD_IMPORT_IFC_GEOMETRY, 10387},   {ABL::CMD_IMPORT_IFC_POI, 10388},
    {ABL::CMD_HIDE_IFC_OBJECTS, 10389},      {ABL::CMD_HIDE_UNSELECTED_IFC_OBJECTS, 10420},
    {ABL::CMD_OPEN_IFC_TREE_VIEW, 10390},    {SEPARATOR, 0},
    {ABL::CMD_CLEAR_SELECTED_OBJECTS, 8186}, {ABL::CMD_CLEAR_SELECTED_OBJECT, 8190},
};

void AddMenu(GSV::GeospatialViewCtrlC& map)
{
    for (const auto& [command, text] : MENU) {
        if (command == SEPARATOR) {
            map.AddContextMenuItem(nullptr, StringC(), SEPARATOR);
            continue;
        }
        std::unique_ptr<GSV::ContextMenuCommandI> entry(ABL::CommandRegistryC::Instance()->CreateMapCommand(command));
        // The map takes over the command when it accepts the entry, so the pointer is released
        // only then; a refused command is deleted here. Commands the registry can't create are
        // left out of the menu.
        if (entry != nullptr && VERIFY(map.AddContextMenuItem(entry.get(), StringC(0, text), command))) {
            entry.release();
        }
    }
}

}  // namespace

GtkReferencesMapControllerC::GtkReferencesMapControllerC(int mapDialogId, GtkModelC* model)
    : m_pMap(new GSV::GeospatialViewDialogC), m_selectionObserver([this](int, int) { OnGsvSelectionEventArrived(); })
{
    SetModel(model);
    AddDialog(mapDialogId, m_pMap, true);
    GSV::JobVecT further;
    // The control data jobs are shown beside the viewing job unless the model has a job to import
    // into.
    if (model->GetImportToDatabase() == nullptr) {
        further = ABL::AppSystemInfoC::Instance()->GetControlDataJobs();
    }
    if (ABL::JobHelperC* job = model->GetViewingVolumeJob()) {
        GSV::GeospatialViewCtrlSetupHelperC::SetupTemplate4(m_pMap->GetGsvCtrl(), job->GetRef(), further);
    }
    AddMenu(*m_pMap->GetGsvCtrl());
    // Points would take most taps near the ends of a line.
    m_pMap->GetSelection()->SetSelectableTypes(
        {GSV::OT_Line, GSV::OT_Area, GSV::OT_RoadElement, GSV::OT_AppData, GSV::OT_Ifc});
    m_selectionObserver.Attach(m_pMap->GetSelection()->GetSubject());
}

GtkModelC& GtkReferencesMapControllerC::GetGtkModel() const
{
    return static_cast<GtkModelC&>(*GetModel());
}

bool GtkReferencesMapControllerC::HasSelection() const
{
    // GetSelectedObject returns an empty item when nothing suitable is selected, and that has no
    // database.
    return GetSelectedObject().GetDatabase() != nullptr;
}

GLL::SelectionItemC GtkReferencesMapControllerC::GetSelectedObject() const
{
    const GSV::SelectionC& selection = *m_pMap->GetSelection();
    // Goes from the back, so the last suitable object wins. Counting from the item count down to 1
    // keeps the unsigned index from wrapping when the selection is empty.
    for (unsigned i = selection.GetItemCount(); i > 0; --i) {
        const GLL::SelectionItemC item = selection.GetItem(i - 1);
        const GSV::ObjectTypeT type = item.GetKey().type;
        // Other selectable kinds, such as OT_Ifc, are passed over, since they can't become a
        // reference.
        if (type == GSV::OT_Line || type == GSV::OT_Area || type == GSV::OT_RoadElement) {
            return item;
        }
    }
    return {};
}

void GtkReferencesMapControllerC::HighlightCurrentFeature()
{
    SelectOnMap(*m_pMap->GetGsvCtrl(), GetGtkModel().GetCurrentFeatureRef());
}

void GtkReferencesMapControllerC::OnGsvSelectionEventArrived()
{
    GtkReferencesListIteratorC* list = GetGtkModel().m_poReferencesListIter;
    const GLL::SelectionItemC object = GetSelectedObject();
    // An empty selection leaves the list's choice as it is.
    if (list != nullptr && object.GetDatabase() != nullptr &&
        !list->SelectFeature(object.GetDatabase(), object.GetUniqueId())) {
        HighlightCurrentFeature();  // what the list doesn't offer can't become the reference line
    }
}

}  // namespace GTK
