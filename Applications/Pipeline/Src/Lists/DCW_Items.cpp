/*
 * Puts the pipeline's own controllers under the item lists of TLY and adds what bends and welds
 * need when a row is deleted. The user is told which welds name the piece, and with a bend its
 * points go too. When a screen above has closed, the list is refreshed if a piece was stored
 * there.
 */
#include "DCW_Items.h"

#include "ABL_PointUse.h"
#include "DCW_Bends.h"
#include "DCW_Export.h"
#include "DCW_Item.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_WeldList.h"

namespace DCW {

ItemsControllerC::ItemsControllerC(PipelineModelC* model) : TLY::ItemsControllerC(model) {}

TLY::PointsControllerC* ItemsControllerC::CreatePointsController()
{
    return new PointsControllerC(this, static_cast<PipelineModelC*>(GetModel()));
}

PointsControllerC::PointsControllerC(ItemsControllerC* items, PipelineModelC* model)
    : TLY::PointsControllerC(items, model)
{
}

PipelineModelC& PointsControllerC::GetPipelineModel() const
{
    return static_cast<PipelineModelC&>(*GetModel());
}

std::unique_ptr<GUI::ControllerC> PointsControllerC::CreateItemController()
{
    return std::make_unique<ItemControllerC>(&GetPipelineModel());
}

std::unique_ptr<GUI::ControllerC> PointsControllerC::CreateExportController()
{
    return std::make_unique<ExportControllerC>(&GetPipelineModel());
}

// A bend without an item id counts as an ordinary row, as its points are looked up by that id.
bool PointsControllerC::IsBend(const TLY::PointRowDataC& row) const
{
    return row.HasItemId() && GetPipelineModel().IsBend(row.m_strCode);
}

/// A sentence on the welds that name this piece of pipe; empty without any.
StringC PointsControllerC::FindWelds(const TLY::PointRowDataC& row) const
{
    if (!row.HasItemId() || !(IsBend(row) || GetPipelineModel().IsJointOrPup(row.m_strCode))) {
        return {};
    }
    const StringC ids = JoinIds(FindWeldsOf(GetPipelineModel(), row.m_strItemId));
    return ids.IsEmpty() ? ids : Text(M_WeldsNameIt, ids);
}

bool PointsControllerC::ConfirmDelete(const TLY::PointRowDataC& row) const
{
    const StringC welds = FindWelds(row);
    return IsBend(row) ? GUI::Ask(8546, Text(M_DeleteBend, row.m_strItemId) + L" " + welds)
                       : ABL::ConfirmDeleteRow(row.m_refTP, welds);
}

bool PointsControllerC::DeleteItem(const TLY::PointRowDataC& row)
{
    // The item goes first: if that fails, the bend keeps its points. The result is true only when
    // both steps have worked.
    return TLY::PointsControllerC::DeleteItem(row) &&
           (!IsBend(row) || DeleteBendPoints(GetRows(FindBendPoints(GetPipelineModel(), row.m_strItemId))));
}

void PointsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    TLY::PointsControllerC::OnActiveControllerClosed(id, exitCode);
    // Reading also clears the flag that NewPupControllerC sets, so a stored piece doesn't cause a
    // refresh again later.
    if (std::exchange(GetPipelineModel().m_bPupStored, false)) {
        Refresh(true);  // also when the joint itself was left as it is
    }
}

}  // namespace DCW
