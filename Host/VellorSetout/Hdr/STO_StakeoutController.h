#pragma once

#include "API_Export.h"
#include "GUI_Controller.h"
#include "OBS_Command.h"
#include "ODM_DbTechnicalPoint.h"
#include "STO_MapViewController.h"

#include <memory>
#include <vector>

namespace ABL {
struct PegTargetT;
}
namespace GUI {
class ApplicationC;
}
namespace ODM {
class DbGenericResultC;
}
namespace SDI {
class PositionC;
}

namespace STO {

class ConfigModelC;
class StakeCalculatorC;
class StakeoutModelC;
class StakePageDialogC;

/// Guides to points of the data job, without one of the measurement job, and stores where the surveyor stood.
///
/// Each position: calculation, OnStakeCalculated, RefreshDialog; also while a message or a child screen is in front.
///
/// A store: CheckStakeDeviation; the point is written and its target marked as staked, in one transaction;
/// SelectNextPoint. All before the store returns. At the place just stored it is refused until the surveyor has moved
/// on or chosen a point himself.
class VELLOR_EXPORT StakeoutControllerC : public MapViewControllerC, public OBS::CommandC, public GUI::ControllerC {
public:
    enum DialogT { DLG_Stakeout = 10 };

    /// @param config, model made here when null
    /// @param ownDialog 1 adds the stakeout dialog, with 0 the derived class adds one as DLG_Stakeout
    StakeoutControllerC(GUI::ApplicationC* application, ConfigModelC* config, StakeoutModelC* model, int ownDialog,
                        int = 0);
    ~StakeoutControllerC() override;

    /// Never null, whatever SetModel of a derived class does.
    StakeoutModelC* GetStakeoutModel() const;
    StakeCalculatorC* GetStakeCalculator() const;
    /// Null before the dialog is shown.
    StakePageDialogC* GetPointSelection() const;
    /// The job whose points are staked; null without a job.
    ODM::DbDatabaseC* GetStakeoutJob() const;

    /// With the present position.
    void Recalculate();
    /// Brings a new target to calculator, page and map.
    void ShowTarget();
    /// What the guide says about its direction.
    StringC GetAheadText() const;

    // Overrides call the base. The bases do nothing unless said.
    /// Once after each activation, with the first position.
    virtual void OnStakeoutStarted(int, int) {}
    virtual void OnStakeCalculated() {}
    /// Base: the stake page shows the present values.
    virtual void RefreshDialog();
    /// Before the calculator gets an alignment. Base: the line that the settings name becomes the model's; false when
    /// there is none.
    virtual bool BuildOrientationLine();
    /// What the application raised at the settings' notifier.
    virtual void OnAppEvent(int /*event*/, int /*payload*/) {}
    /// Base: a notice for a checked limit that is exceeded; the store goes on.
    virtual void CheckStakeDeviation(int);
    /// Base: the next point as the settings say; true when there is one.
    virtual bool SelectNextPoint();
    /// Base: the nearest in plan.
    virtual bool FindNextPoint(const SDI::PositionC& position, bool onlyUnstaked, ODM::DbTechnicalPointRefC& point);

    /// Base: a job point of the page's list becomes the target.
    bool OnMapSelection(int id, int type) override;

    void OnInitController() override;
    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF2Pressed() override;  ///< nearest unstaked point
    void OnF5Pressed() override;  ///< next point of the list
    void OnSHF2Pressed() override;

protected:
    /// One step forward in the list, to a point without a peg. True when it moved. Who has just set a peg anew may do
    /// so with a whole line: then to any point.
    bool StepOn();

    /// A store with the mix-in of either sensor.
    template <class MeasurementT>
    bool StoreStaked(MeasurementT& measurement)
    {
        auto* const results = measurement.GetMeasResults();
        auto* const survey = measurement.GetSurveyModel();
        if (!IsReadyToStore() || !measurement.PrepareStore()) {
            return false;
        }
        CheckStakeDeviation(0);
        if (survey->GetResult() == nullptr) {
            survey->SetResult(ODM::DbTechnicalPointC::STAKEOUT, 2);
        }
        WriteDifferences(*survey->GetResult());
        const ReplacedT replaced = FindReplaced(survey->GetPointId());
        results->SetReplaced(replaced.m_points, replaced.m_better);
        if (!results->Check()) {
            return false;
        }
        if (!MarkTarget(results->GetStoredPoint())) {
            results->Abort();
            return false;
        }
        if (!results->Complete()) {
            return false;
        }
        const StringC id = survey->GetPointId();
        results->Finish();
        measurement.AfterStore();
        FinishStore(id);
        return true;
    }

    /// The target is another one than before. Base: nothing.
    virtual void OnTargetShown() {}
    /// What counts as ahead where the settings leave it open, as a bearing; undefined: the direction of walking.
    virtual double GetSensorAhead(const SDI::PositionC& position) const;
    /// Nobody has moved on since a peg was stored, nor chosen the next point himself; he is told so.
    bool IsStillAtStored() const;

private:
    struct StateT;
    struct ReplacedT {
        std::vector<ODM::DbTechnicalPointRefC> m_points;
        ODM::DbTechnicalPointRefC m_better;  ///< stands right, while the present one does not
    };

    void OnPosition(int, int);
    void OnSettingsEvent(int event, int payload);
    void ProposeId();
    StringC MakePointId() const;
    bool IsTaken(const StringC& id) const;
    void Align();
    void ShowAndSound(const SDI::PositionC& position);
    bool IsReadyToStore() const;
    ABL::PegTargetT GetPegTarget() const;
    void WriteDifferences(ODM::DbGenericResultC& result) const;
    bool RenewTarget();
    ReplacedT FindReplaced(const StringC& id) const;
    bool MarkTarget(const ODM::DbTechnicalPointRefC& peg);
    void FinishStore(const StringC& id);

    std::unique_ptr<StateT> m_pState;
};

}  // namespace STO
