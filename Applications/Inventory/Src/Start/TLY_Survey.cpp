#include "TLY_Survey.h"

#include "ABL_CreateCtrl.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_BaseCtrl.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "TLY_AskJob.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_SamePlace.h"

namespace TLY {

SurveyControllerC::SurveyControllerC(InventoryModelC* model)
{
    SetModel(model != nullptr ? model : new InventoryModelC);
    SetTitle(StringC(TEXTS, TX_MeasureItems));
    SetKey(SHIFT_F2, StringC(0, HT_View));
}

InventoryModelC& SurveyControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void SurveyControllerC::ShowPages(ABL::SurveyModelC* surveyModel)
{
    auto* pages = new GUI::TabbedDialogC;
    auto* survey = new GUI::StandardDialogC;
    survey->SetId(PG_Survey);
    for (const int line : GetLines()) {
        VERIFY(survey->AddCtrl(ABL::CreateCtrl(line, surveyModel), line));
    }
    AddCtrls(*survey);
    pages->AddPage(survey, StringC(TEXTS, TT_TLY_SURVEY),
                   GUI::GetAppResourceUrl(TEXTS, "TabIcons/survey_$SCALEFACTOR$.png"));
    AddPages(*pages);
    auto* map = new GSV::GeospatialViewDialogC;
    map->SetId(PG_Map);
    m_pMap = map->GetGsvCtrl();
    GSV::GeospatialViewCtrlSetupHelperC::SetupTemplate4(m_pMap, GetInventoryModel().m_oMeasJobHelper.GetRef());
    pages->AddPage(map, StringC(0, TT_MAP_TOK));
    VERIFY(AddDialog(DLG_Survey, pages, true));
}

void SurveyControllerC::OnSHF2Pressed()
{
    m_pMap->ZoomAll();
}

void SurveyControllerC::OpenItem()
{
    AddController(CTL_Item, CreateItemController());
    VERIFY(SetActiveController(CTL_Item, true));
}

void SurveyControllerC::OpenItemsAtSamePlace(const StringC& pointId, ABL::IdGeneratorC* generator)
{
    InventoryModelC& model = GetInventoryModel();
    try {
        model.m_refBatchBaseTP = FindLastMeasuredPoint(model);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return;
    }
    if (model.m_refBatchBaseTP.IsNull()) {
        Tell(8456, M_NoItemYet);
        return;
    }
    Tell(8449, M_SamePlace);
    model.m_refItemTP = {};
    model.m_strBatchPointId = pointId;
    model.m_pBatchPointIdGenerator = generator;
    OpenItem();
}

void SurveyControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    ControllerC::OnActiveControllerClosed(id, exitCode);
    InventoryModelC& model = GetInventoryModel();
    if (id == CTL_PointEdit && model.m_refItemTP->IsInDB()) {
        OpenItem();
    } else if (id == CTL_Item) {
        model.m_refItemTP = model.m_refBatchBaseTP = {};
        model.m_pBatchPointIdGenerator = nullptr;
    }
}

}  // namespace TLY
