#pragma once

#include "ABL_AppConfigModel.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DataManagementController.h"
#include "ABL_IdGenerator.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "TBL_MeasResults.h"
#include "TLY_Item.h"
#include "TLY_Model.h"
#include "TLY_Survey.h"

namespace TLY {

/// Adds the sensor to a survey: each point that it stores opens the screen for its item.
/// MeasurementT is the host's measuring with the sensor, SurveyModelT goes with it.
template <class MeasurementT, class SurveyModelT>
class SensorSurveyC : public SurveyControllerC, public MeasurementT {
public:
    /// @param kind of records in the job: 2 total station, 3 receiver
    SensorSurveyC(InventoryModelC* model, const ABL::AppConfigModelC* config, int kind)
        : SurveyControllerC(model), m_uVersion(config != nullptr ? config->GetVersion() : 0), m_iKind(kind)
    {
        this->SetSurveyModel(new SurveyModelT);
        VERIFY(AddGuardController(CTL_MeasStart, MeasurementT::CreateMeasStartController()));
    }

    void OnInitController() override
    {
        constexpr int source = 130;
        ShowPages(this->GetSurveyModel());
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
        SurveyControllerC::OnActiveControllerClosed(id, exitCode);
        if (id == CTL_Item) {
            this->GetIdGenerator()->Advance();  // past the ids that its items have used
        }
    }

    void OnSHF4Pressed() override
    {
        if (this->GetMeasState() == MeasurementT::MS_Ready) {  // a keyboard has the key even when none is shown
            OpenItemsAtSamePlace(this->GetSurveyModel()->GetPointId(), this->GetIdGenerator());
        }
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
    // What a derived application has of its own.
    virtual StringC GetRecordName() const { return L"Inventory"; }
    virtual bool StorePoint() { return MeasurementT::Store(); }
    ControllerC* CreateItemController() override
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

private:
    unsigned m_uVersion;
    int m_iKind;
};

}  // namespace TLY
