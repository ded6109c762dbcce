/*
 * Adds the pipeline's work to the measuring screen of TLY::SensorSurveyC by handing it to
 * m_survey. New positions and timer ticks both arrive in TakePosition, which passes the current
 * position on. Whether the model has a bend decides what F4 does and whether leaving the screen
 * means giving up the bend first. A store runs through StorePoint, where the pipeline's data is
 * written between the check of the results and their completion.
 */
#pragma once

#include "DCW_BendItemId.h"
#include "DCW_ConfigModel.h"
#include "DCW_Item.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_Survey.h"
#include "TLY_SensorSurvey.h"

namespace DCW {

/// Measuring points of the pipeline with one kind of sensor: see TLY::SensorSurveyC.
template <class MeasurementT, class SurveyModelT>
class SensorSurveyC : public TLY::SensorSurveyC<MeasurementT, SurveyModelT> {
    using BaseT = TLY::SensorSurveyC<MeasurementT, SurveyModelT>;

public:
    /// @param model null for one of its own, when the host makes the screen
    SensorSurveyC(PipelineModelC* model, const ConfigModelC* config, int kind)
        : BaseT(model != nullptr ? model : new PipelineModelC, config, kind),
          m_survey(GetPipelineModel(), *this),
          m_positionObserver([this](int, int) { TakePosition(); })
    {
    }

    void OnInitController() override
    {
        // The base goes first, since the map and the survey model's position subject are fetched
        // from it afterwards. One observer serves both subjects, so a tick refreshes the values
        // even when no new position comes in.
        BaseT::OnInitController();
        m_survey.SetMap(this->GetMap());
        m_positionObserver.Attach(this->GetSurveyModel()->GetPositionSubject());
        m_positionObserver.Attach(m_survey.GetRefreshSubject());
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        // Closing the item reports whether it was stored, while a bend starts only when its id was
        // confirmed; any other exit leaves the model without a started bend. The display is
        // updated last because its keys depend on m_bend.
        BaseT::OnActiveControllerClosed(id, exitCode);
        if (id == BaseT::CTL_Item) {
            m_survey.OnItemClosed(exitCode == EC_KEY_CONT);
        } else if (id == CTL_BendItemID && exitCode == EC_KEY_CONT) {
            m_survey.StartBend();
        }
        this->UpdateDisplay(this->GetMeasState());
    }

    /// A bend that is given up leaves the screen open.
    bool ConfirmClose(bool leaving) override
    {
        // Returns false whether or not the user gives the bend up, so leaving takes a second
        // attempt once the bend is gone. In a state other than MS_Ready the base decides alone.
        if (leaving && GetPipelineModel().m_bend && this->GetMeasState() == BaseT::MS_Ready) {
            m_survey.ConfirmAbort();
            this->UpdateDisplay(this->GetMeasState());
            return false;
        }
        return BaseT::ConfirmClose(leaving);
    }

    /// Begins a bend, and finishes it.
    void OnF4Pressed() override
    {
        PipelineModelC& model = GetPipelineModel();
        if (model.m_bend) {
            // Without a measured point FinishBend returns false and no item opens. Otherwise the
            // point id and its generator go into the model before the item screen is opened.
            if (m_survey.FinishBend()) {
                model.m_strBatchPointId = this->GetSurveyModel()->GetPointId();
                model.m_pBatchPointIdGenerator = this->GetIdGenerator();
                this->OpenItem();
            }
        } else if (!model.HasRole(CMI_JOINT) || !model.HasRole(CMI_FIELD_BEND) ||
                   !model.HasRole(CMI_MANUFACTURED_BEND)) {
            Tell(8536, M_NoBendRoles, GetRoleText(CMI_JOINT), GetRoleText(CMI_PUP), GetRoleText(CMI_FIELD_BEND),
                 GetRoleText(CMI_MANUFACTURED_BEND));
        } else {
            this->AddController(CTL_BendItemID, new BendItemIdControllerC(&model, this->GetSurveyModel()));
            VERIFY(this->SetActiveController(CTL_BendItemID, true));
        }
    }

protected:
    void ShowCommonKeys(bool isReady)
    {
        constexpr int finish = 4709;
        const auto& bend = GetPipelineModel().m_bend;
        BaseT::ShowCommonKeys(isReady);
        this->SetKey(GUI::F4, bend ? StringC(0, finish) : StringC(APP_ID, TX_BendKey));
        // F4 needs item ids in use. During a bend it also needs m_bSeveralPoints, so a bend
        // without that flag shows no key to finish it. This comes after the base's call so that
        // the base's own key settings don't override it.
        this->ShowKey(GUI::F4, isReady && GetPipelineModel().m_bUseItemId && (!bend || bend->m_bSeveralPoints));
        if (bend) {
            this->ShowKey(GUI::SHIFT_F4, false);
        }
        this->RefreshKeys();
    }

private:
    enum { CTL_BendItemID = 7 };

    // The cast holds because the constructor gives the base a PipelineModelC, either the caller's
    // or a new one.
    PipelineModelC& GetPipelineModel() const { return static_cast<PipelineModelC&>(*this->GetModel()); }

    StringC GetRoleText(RoleT role) const
    {
        const StringC name = GetPipelineModel().GetRoleName(role);
        return name.IsEmpty() ? StringC(0, HT_None) : name;
    }

    void TakePosition() { m_survey.TakePosition(this->GetSurveyModel()->GetCurrentPosition()); }

    StringC GetRecordName() const override { return L"Pipeline"; }
    void AddCtrls(GUI::StandardDialogC& survey) override { m_survey.AddCtrls(survey); }
    void AddPages(GUI::TabbedDialogC& pages) override { m_survey.AddPages(pages); }
    GUI::ControllerC* CreateItemController() override
    {
        return new ItemControllerC(&GetPipelineModel(), this->GetSurveyModel());
    }

    /// The point with its place in the pipeline, or nothing.
    bool StorePoint() override
    {
        TBL::MeasResultsC& results = *this->GetMeasResults();
        if (this->IsOnHold() || !this->PrepareStore()) {
            return false;
        }
        // Brings the survey up to the current position, so that the question about the cover and
        // the values written below belong to the point being stored and not to the last tick.
        TakePosition();
        if (!m_survey.ConfirmCover()) {
            return false;
        }
        this->GetSurveyModel()->SetResult(L"measured", 2);
        if (!results.Check()) {
            return false;
        }
        // Runs before Complete so that the pipeline's values belong to the same transaction as the
        // point; if writing them fails, Abort drops the whole point.
        if (!m_survey.StorePointResult(results.GetPointResultRef())) {
            results.Abort();
            return false;
        }
        if (!results.Complete()) {
            return false;
        }
        // Only after Complete has succeeded, since the survey expects a committed point here.
        m_survey.OnPointStored(results.GetStoredPoint());
        results.Finish();
        this->AfterStore();
        return true;
    }

    // Declared before the observer and therefore destroyed after it: the observer's callback uses
    // m_survey and is attached to its timer.
    SurveyC m_survey;
    OBS::ObserverC m_positionObserver;
};

}  // namespace DCW
