#pragma once

#include "ABL_AppConfigModel.h"
#include "ABL_CreateCtrl.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_IdGenerator.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewCtrlSetupHelper.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_BaseCtrl.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "ODM_DbError.h"
#include "TBL_MeasResults.h"
#include "TLY_Item.h"
#include "TLY_Message.h"
#include "TLY_Model.h"
#include "TLY_SamePlace.h"

namespace TLY {

/// What measuring points for items has in common with every sensor: each stored point opens the screen for its item.
/// MeasurementT is the host's measuring with the sensor, SurveyModelT goes with it.
template <class MeasurementT, class SurveyModelT>
class SensorSurveyC : public GUI::ControllerC, public MeasurementT {
public:
    enum ControllerIdT { CTL_MeasStart = 1, CTL_Item = 2, CTL_PointEdit = 3 };
    enum DialogIdT { DLG_Survey = 1 };

    /// @param model null for one of its own, when the host makes the screen
    /// @param kind of records in the job: 2 total station, 3 receiver
    SensorSurveyC(InventoryModelC* model, const ABL::AppConfigModelC* config, int kind)
        : m_uVersion(config != nullptr ? config->GetVersion() : 0), m_iKind(kind)
    {
        SetModel(model != nullptr ? model : new InventoryModelC);
        this->SetSurveyModel(new SurveyModelT);
        SetTitle(StringC(TEXTS, TX_MeasureItems));
        VERIFY(AddGuardController(CTL_MeasStart, MeasurementT::CreateMeasStartController()));
    }

    void OnInitController() override
    {
        constexpr int source = 130;
        auto* pages = new GUI::TabbedDialogC;
        auto* survey = new GUI::StandardDialogC;
        survey->SetId(PG_Survey);
        for (const int line : GetLines()) {
            VERIFY(survey->AddCtrl(ABL::CreateCtrl(line, this->GetSurveyModel()), line));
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
        SetKey(GUI::SHIFT_F2, StringC(0, HT_View));
        this->GetMeasResults()->SetSource(source);
        this->GetMeasResults()->SetApplication(
            this->GetApplicationRecord(GetRecordName(), m_iKind, GetInventoryModel().GetApplicationId(), m_uVersion));
    }

    void OnControllerActivated() override { this->Activate(); }

    void OnControllerClosed(int exitCode) override
    {
        MeasurementT::OnControllerClosed(exitCode);
        ControllerC::OnControllerClosed(exitCode);
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        ControllerC::OnActiveControllerClosed(id, exitCode);
        InventoryModelC& model = GetInventoryModel();
        if (id == CTL_PointEdit && model.m_refItemTP->IsInDB()) {
            OpenItem();
        } else if (id == CTL_Item) {
            model.m_refItemTP = model.m_refBatchBaseTP = {};
            model.m_pBatchPointIdGenerator = nullptr;
            this->GetIdGenerator()->Advance();  // past the ids that its items have used
        }
    }

    void OnSHF2Pressed() override { m_pMap->ZoomAll(); }

    /// Further items at the place of the point that was measured last.
    void OnSHF4Pressed() override
    {
        if (this->GetMeasState() != MeasurementT::MS_Ready) {
            return;  // a keyboard has the key even when none is shown
        }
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
        model.m_strBatchPointId = this->GetSurveyModel()->GetPointId();
        model.m_pBatchPointIdGenerator = this->GetIdGenerator();
        OpenItem();
    }

    void OnSHF5Pressed() override
    {
        if (this->GetMeasState() == MeasurementT::MS_Ready && this->GetIdGenerator()->ToggleIndividual()) {
            this->UpdateDisplay(this->GetMeasState());
        }
    }

    bool Store() override
    {
        InventoryModelC& model = GetInventoryModel();
        if (!model.CheckDuplicatePointID(this->GetSurveyModel()->GetPointId()) || !StorePoint()) {
            return false;
        }
        model.m_refItemTP = this->GetMeasResults()->GetStoredPoint();
        if (GetActiveControllerID() != CTL_PointEdit) {
            OpenItem();
        }
        return true;
    }

protected:
    enum PageT { PG_Survey = 1, PG_Map = 2 };

    virtual std::vector<int> GetLines() const = 0;  ///< kinds of ABL::CreateCtrl

    // What a derived application adds.
    virtual StringC GetRecordName() const { return L"Inventory"; }
    virtual void AddCtrls(GUI::StandardDialogC& /*survey*/) {}
    virtual void AddPages(GUI::TabbedDialogC& /*pages*/) {}  ///< between survey and map
    virtual bool StorePoint() { return MeasurementT::Store(); }
    virtual ControllerC* CreateItemController()
    {
        return new ItemControllerC(&GetInventoryModel(), this->GetSurveyModel());
    }

    /// The keys that do not depend on the sensor.
    void ShowCommonKeys(bool isReady)
    {
        if (isReady) {
            SetKey(GUI::SHIFT_F4, StringC(TEXTS, TX_SamePlace));
            SetKey(GUI::SHIFT_F5,
                   StringC(0, this->GetSurveyModel()->GetPointIdMode() == 1 ? HT_RunningId : HT_SingleId));
        } else {
            RemoveKey(GUI::SHIFT_F4);
            RemoveKey(GUI::SHIFT_F5);
        }
        RefreshKeys();
    }

    /// The job has measurements of this point already: their mean counts, and the user sees them when they differ.
    void TellAveraging()
    {
        const TBL::MeasResultsC& results = *this->GetMeasResults();
        const int measured = results.GetAveragingCount(0);
        if (measured == 2 && results.IsAveragingWanted()) {
            GUI::ShowInfoText(StringC(0, HT_TwoDiffer));
            const auto mean = results.GetAveragedPoint();
            AddController(CTL_PointEdit,
                          new ABL::DMPointEditControllerC(new ABL::DMPointEditModelC(mean.GetDatabase(), mean)));
            VERIFY(SetActiveController(CTL_PointEdit, true));
        } else if (results.GetAveragingCount(1) > 1) {
            GUI::ShowInfoText(GUI::FormatText(0, measured == 2 ? HT_MeanOfTwo : HT_MeanOfMany, measured));
        }
    }

    InventoryModelC& GetInventoryModel() const { return static_cast<InventoryModelC&>(*GetModel()); }
    GSV::GeospatialViewCtrlC& GetMap() const { return *m_pMap; }

    /// Of the model's m_refItemTP or m_refBatchBaseTP.
    void OpenItem()
    {
        AddController(CTL_Item, CreateItemController());
        VERIFY(SetActiveController(CTL_Item, true));
    }

private:
    unsigned m_uVersion;
    int m_iKind;
    GSV::GeospatialViewCtrlC* m_pMap = nullptr;  ///< held by its page
};

}  // namespace TLY
