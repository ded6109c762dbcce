#include "DCW_Items.h"

#include "API_HostTexts.h"
#include "DCW_Bends.h"
#include "DCW_Export.h"
#include "DCW_Item.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "TLY_PointList.h"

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

GUI::ControllerC* PointsControllerC::CreateItemController()
{
    return new ItemControllerC(&GetPipelineModel());
}

GUI::ControllerC* PointsControllerC::CreateExportController()
{
    return new ExportControllerC(&GetPipelineModel());
}

bool PointsControllerC::IsBend(const TLY::PointRowDataC& row) const
{
    return row.HasItemId() && GetPipelineModel().IsBend(row.m_strCode);
}

bool PointsControllerC::ConfirmDelete(const TLY::PointRowDataC& row) const
{
    return IsBend(row) ? Ask(8546, M_DeleteBend, row.m_strItemId) : TLY::PointsControllerC::ConfirmDelete(row);
}

bool PointsControllerC::DeleteItem(const TLY::PointRowDataC& row)
{
    return TLY::PointsControllerC::DeleteItem(row) &&
           (!IsBend(row) || DeleteBendPoints(FindBendPoints(GetPipelineModel(), row.m_strItemId)));
}

void PointsControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    TLY::PointsControllerC::OnActiveControllerClosed(id, exitCode);
    if (std::exchange(GetPipelineModel().m_bPupStored, false)) {
        Refresh(true);  // also when the joint itself was left as it is
    }
}

}  // namespace DCW
