/*
 * Runs the measuring of points and the entry of items on them. The controller shows a survey page,
 * further pages and a map, and registers itself with the measurement results to hear about
 * averaging. StoreMeasured checks the point id, stores the point and opens the item controller for
 * it; if averaging has opened the point editor meanwhile, the item waits until that closes.
 * SHIFT_F4 instead starts items at the place of the last measured point. When the item controller
 * closes, the model's references to these points are cleared for the next measurement.
 */
#include "TLY_Survey.h"

#include "ABL_AppConfigModel.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_IdGenerator.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_BaseCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "SDI_Position.h"
#include "TBL_MeasResults.h"
#include "TLY_AskJob.h"
#include "TLY_Item.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_SamePlace.h"

namespace TLY {

// Without a model it creates its own, and without a configuration the version is 0.
SurveyControllerC::SurveyControllerC(InventoryModelC* model, const ABL::AppConfigModelC* config, int kind)
    : m_uVersion(config != nullptr ? config->GetVersion() : 0), m_iKind(kind)
{
    SetModel(model != nullptr ? model : new InventoryModelC);
    SetTitle(StringC(TEXTS, TX_MeasureItems));
    SetKey(SHIFT_F2, StringC(0, HT_View));
}

InventoryModelC& SurveyControllerC::GetInventoryModel() const
{
    return static_cast<InventoryModelC&>(*GetModel());
}

void SurveyControllerC::OnInitController()
{
    ShowPages();
    TBL::MeasResultsC& results = *GetMeasResults();
    results.SetSource(SDI::PositionC::CSRC_Application);
    results.SetApplication(
        results.GetApplicationRecord(GetRecordName(), m_iKind, GetInventoryModel().GetApplicationId(), m_uVersion));
    // The results call back while a point is being stored, so CheckPointAveraging can open the
    // point editor before StorePoint returns.
    results.SetAveragingReporter([this] { CheckPointAveraging(); });
}

void SurveyControllerC::ShowPages()
{
    auto* pages = new GUI::TabbedDialogC;
    auto* survey = new GUI::StandardDialogC;
    survey->SetId(PG_Survey);
    // Each control is added under the number of its line. GetAnswer must therefore name one of
    // GetLines, or there is no control to find below.
    for (const int line : GetLines()) {
        VERIFY(survey->AddCtrl(ABL::CreateCtrl(line, GetSurveyModel()), line));
    }
    survey->GetCtrl(GetAnswer())->SetAnswer();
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

void SurveyControllerC::ShowCommonKeys(bool isReady)
{
    SetKey(SHIFT_F4, StringC(TEXTS, TX_SamePlace));
    // The label names the mode that the key leads to, not the present one: while the id is an
    // individual one, the key offers running ids.
    SetKey(SHIFT_F5, StringC(0, GetSurveyModel()->IsIndividualId() ? HT_RunningId : HT_SingleId));
    ShowKey(SHIFT_F4, isReady);
    ShowKey(SHIFT_F5, isReady);
    RefreshKeys();
}

void SurveyControllerC::OnSHF2Pressed()
{
    m_pMap->ZoomAll();
}

void SurveyControllerC::OnSHF4Pressed()
{
    InventoryModelC& model = GetInventoryModel();
    ODM::DbTechnicalPointRefC place;
    try {
        place = FindLastMeasuredPoint(model);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return;
    }
    // A null reference is the normal answer when there is no suitable point, unlike the database
    // error above, which is reported as such.
    if (place.IsNull()) {
        Tell(8456, M_LastPointElsewhere);
        return;
    }
    Tell(8449, M_SamePlace, place->GetName());
    // Kept until the item controller closes, where it is reset.
    m_itemBefore.emplace(model);
    // No point has been measured for the item here. The place serves as base, and the model gets
    // the current point id and borrows the generator for further ids until the item controller
    // closes.
    model.m_refItemTP = {};
    model.m_refBatchBaseTP = place;
    model.m_strBatchPointId = GetSurveyModel()->GetPointId();
    model.m_pBatchPointIdGenerator = GetIdGenerator();
    OpenItem();
}

void SurveyControllerC::OnSHF5Pressed()
{
    if (GetIdGenerator()->ToggleIndividual()) {
        RefreshDisplay();
    }
}

std::unique_ptr<GUI::ControllerC> SurveyControllerC::CreateItemController()
{
    return std::make_unique<ItemControllerC>(&GetInventoryModel(), GetSurveyModel());
}

void SurveyControllerC::OpenItem()
{
    Open(CTL_Item, CreateItemController());
}

void SurveyControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    ControllerC::OnActiveControllerClosed(id, exitCode);
    InventoryModelC& model = GetInventoryModel();
    // StoreMeasured left the item out while the point editor was open, so it is opened now, but
    // only if the point is still in the database.
    if (id == CTL_PointEdit && model.m_refItemTP->IsInDB()) {
        OpenItem();
    } else if (id == CTL_Item) {
        // The reference may be null after SHIFT_F4, so that is tested before the database is
        // asked. The message appears only if the user left without EC_KEY_CONT, the point is
        // stored and the item has no code instance.
        const bool isLeft = exitCode != EC_KEY_CONT && !model.m_refItemTP.IsNull() && model.m_refItemTP.IsInDB();
        if (isLeft && model.m_item.m_refItemCodeInstance.IsNull()) {
            GUI::ShowInfoText(GUI::FormatText(TEXTS, M_StoredWithoutCode, model.m_refItemTP->GetName()));
        }
        m_itemBefore.reset();  // with the code that the next point is offered
        model.m_refItemTP = model.m_refBatchBaseTP = {};
        model.m_pBatchPointIdGenerator = nullptr;
        GetIdGenerator()->Advance();  // past the ids that its items have used
    }
}

bool SurveyControllerC::StoreMeasured()
{
    InventoryModelC& model = GetInventoryModel();
    // The id is checked first, so the user isn't asked to confirm a point whose id was turned
    // down. Either refusal is passed on to the results.
    if (!model.CheckDuplicatePointID(GetSurveyModel()->GetPointId()) || !ConfirmStore()) {
        GetMeasResults()->OnRefused();
        return false;
    }
    if (!StorePoint()) {
        return false;
    }
    model.m_refItemTP = GetMeasResults()->GetStoredPoint();
    // If CheckPointAveraging opened the point editor during StorePoint, the item follows when that
    // closes.
    if (GetActiveControllerID() != CTL_PointEdit) {
        OpenItem();
    }
    return true;
}

/// With all that the application adds, or not at all.
bool SurveyControllerC::StorePoint()
{
    TBL::MeasResultsC& results = *GetMeasResults();
    // Nothing has been added to the point yet, so these refusals need no Abort.
    if (IsOnHold() || !PrepareStore() || !results.Check()) {
        return false;
    }
    // A point that lacks the application's own data must not be stored, so the attempt is aborted
    // before Complete.
    if (!AddToPoint(results.GetPointResultRef())) {
        results.Abort();
        return false;
    }
    if (!results.Complete()) {
        return false;
    }
    // Runs between Complete and Finish: the stored point exists by now, and the results haven't
    // been finished yet.
    OnPointStored(results.GetStoredPoint());
    results.Finish();
    AfterStore();
    return true;
}

/// The job has measurements of this point already: their mean counts, and the user sees them when they differ.
void SurveyControllerC::CheckPointAveraging()
{
    const TBL::MeasResultsC& results = *GetMeasResults();
    const int measured = results.GetAveragingCount(0);
    // Only exactly two measurements open the editor. With three, the user gets the HT_MeanOfMany
    // text with the number 3, provided that GetAveragingCount(1) is above 1, even if averaging is
    // wanted.
    if (measured == 2 && results.IsAveragingWanted()) {
        GUI::ShowInfoText(StringC(0, HT_TwoDiffer));
        const auto mean = results.GetAveragedPoint();
        Open(CTL_PointEdit,
             std::make_unique<ABL::DMPointEditControllerC>(new ABL::DMPointEditModelC(mean.GetDatabase(), mean)));
    } else if (results.GetAveragingCount(1) > 1) {
        GUI::ShowInfoText(GUI::FormatText(0, measured == 2 ? HT_MeanOfTwo : HT_MeanOfMany, measured));
    }
}

}  // namespace TLY
