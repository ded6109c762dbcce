/*
 * Shows the map of a builder and turns taps on points into values of the builder model. A tap
 * fills the current point input and selects the next one; that change of the model comes back
 * through the observer, which shows the label of the new input and marks its point. Which objects
 * can be tapped and which commands the menu has depends on whether the model has a distance item.
 * The model must be set and its inputs added before the map dialog is created.
 */
#include "PCC_PrimitiveBuilderGsvPage.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "PCC_CircleFromArcCommand.h"
#include "PCC_PrimitiveBuilderInputPage.h"
#include "PCC_PrimitiveBuilderModel.h"
#include "PCC_Tokens.h"

namespace PCC {

PrimitiveBuilderModel* PrimitiveBuilderGsvPage::GetBuilderModel() const
{
    auto* builderModel = dynamic_cast<PrimitiveBuilderModel*>(GetModel());
    VERIFY(builderModel != nullptr);
    return builderModel;
}

void PrimitiveBuilderGsvPage::CreateMapDialog()
{
    constexpr int map = 1;

    if (GetBuilderModel() == nullptr) {
        return;
    }
    auto* dialog = new GSV::GeospatialViewDialogC;
    if (!VERIFY(AddDialog(map, dialog))) {
        delete dialog;
        return;
    }
    // The two Init methods work on the map control, so it has to be set before they run.
    SetGsv(dialog->GetGsvCtrl());
    VERIFY(SetActiveDialog(map));
    InitGsv();
    InitContextMenu();
}

void PrimitiveBuilderGsvPage::FollowSelectedItem()
{
    if (PrimitiveBuilderModel* model = GetBuilderModel()) {
        m_modelObserver.Attach(model->GetItemsSubject());
    }
}

void PrimitiveBuilderGsvPage::InitGsv()
{
    m_pGsv->OfferViewType(GSV::VT_Plan);
    m_pGsv->OfferViewType(GSV::VT_Navigation);
    // Lines can be tapped only in a builder with a distance, because only there does the menu have
    // commands for lines and arcs.
    const bool needsArcs = GetBuilderModel()->HasItem(PrimitiveBuilderModel::MI_Distances);
    m_pGsv->GetSelection()->SetSelectableTypes(needsArcs ? GSV::ObjectTypeSetC{GSV::OT_Point, GSV::OT_Line}
                                                         : GSV::ObjectTypeSetC{GSV::OT_Point});
    GsvController::InitGsv();
}

void PrimitiveBuilderGsvPage::InitContextMenu()
{
    constexpr int separator = -1;
    struct EntryT {
        int m_iCommand;
        int m_iText = 0;
        bool m_bForArcs = false;
    };
    const EntryT entries[] = {{1004, CM_IMPORT_CAD_ENTITY_TOK},
                              {1007, CM_CAD_INFO_TOK},
                              {1008, CM_MANAGE_LAYERS_TOK},
                              {separator},
                              {1009, CM_CREATE_POINT_HERE_TOK},
                              {1010, CM_TURN_TO_HERE_TOK},
                              {1012, CM_TURN_TO_POINT_TOK},
                              {separator},
                              {1013, HT_DistanceBetweenPoints},
                              {separator},
                              {1019, CM_EDIT_POINT_TOK},
                              {1045, HT_EditLine, true},
                              {1020, CM_DELETE_POINT_TOK},
                              {1046, HT_DeleteLine, true},
                              {separator}};

    // The same condition as for the selectable lines in InitGsv; the two have to change together,
    // or the menu would offer commands for objects that can't be tapped.
    const bool hasRadius = GetBuilderModel()->HasItem(PrimitiveBuilderModel::MI_Distances);
    for (const EntryT& entry : entries) {
        if (entry.m_iCommand == separator) {
            AddSeparator();
        } else if (hasRadius || !entry.m_bForArcs) {
            AddContextMenuItem(StringC(0, entry.m_iText), entry.m_iCommand);
        }
    }
    if (hasRadius) {
        AddArcCommand(true, 770, CM_PCC_USE_RADIUS_TOK);
        AddArcCommand(false, 771, CM_PCC_USE_CENTER_TOK);
        AddSeparator();
    }
    AddContextMenuItem(StringC(0, CM_CLEAR_SELECTED_OBJECT_TOK), 1021);
    AddContextMenuItem(StringC(0, CM_CLEAR_SELECTED_OBJECTS_TOK), 1022);
}

void PrimitiveBuilderGsvPage::AddArcCommand(bool useRadius, int id, int token)
{
    auto* command = new CircleFromArcCommand(useRadius);
    command->SetModel(GetModel());
    // A command that the menu didn't accept still belongs to this method.
    if (!m_pGsv->AddContextMenuItem(command, StringC(AT_AppId, token), id)) {
        delete command;
    }
}

void PrimitiveBuilderGsvPage::FollowItem()
{
    const PrimitiveBuilderModel* model = GetBuilderModel();
    // While a distance is selected, this is still the point input selected before it, so the map
    // keeps naming the input that a tap would fill. The builder needs at least one point input,
    // since label and point are looked up with at(), which throws for a missing index.
    const int itemId = model->GetPointItemId();
    m_pGsv->SetInfoText(model->GetItemLabel(itemId));
    m_pGsv->ShowInfoText(true);
    // For an empty input there is nothing to mark, and the present mark stays.
    if (const unsigned uniqueId = model->GetItemPoint(itemId).uniqueId; uniqueId > 0) {
        HighlightPoint(m_JobHelperRef.GetDatabase(), uniqueId);
    }
}

void PrimitiveBuilderGsvPage::HighlightPoint(ODM::DbDatabaseC* database, unsigned uniqueId)
{
    if (VERIFY(m_pGsv != nullptr)) {
        m_pGsv->GetSelection()->Select({database, GSV::OT_Point, uniqueId});
    }
}

void PrimitiveBuilderGsvPage::OnGsvSelectionEvent(int, int type)
{
    if (type == GSV::OT_Point) {
        HandleMapSelection();
    }
}

void PrimitiveBuilderGsvPage::HandleMapSelection()
{
    PrimitiveBuilderModel* model = GetBuilderModel();
    const int itemId = model->GetPointItemId();
    GSV::SelectionC* selection = m_pGsv->GetSelection();
    if (selection->GetItemCount() == 0) {
        return;
    }
    // Copied, because selecting the next input below runs FollowItem, which may mark another point
    // and so replace the selection of the map.
    const GLL::SelectionItemC item = selection->GetItem(0);
    const bool isTaken = model->ReadItemPoint(itemId, item.GetUniqueId(), item.GetDatabase());
    // With inputs 2 and 3, a tap for 2 selects 3, and a tap for 3 selects 2 again. After a refused
    // point the same input stays selected for another try.
    model->SetSelectedItemId(isTaken ? model->GetNextItemId() : itemId);
    selection->Select(item.GetKey());  // the menu is for what was tapped, not for the point of the next input
    if (!isTaken) {
        ShowHeightMissing(item.GetName());
    }
}

}  // namespace PCC
