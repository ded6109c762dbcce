#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_ModelHandler.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"

namespace WP {

class SetoutModelC;

/// Whether a line shows distances and chainages as the model has them, or as measured on the ground.
enum DistanceT { DIST_Grid = 0, DIST_Ground = 1 };

/// A line of a stake page: shows or takes one value of the active setout.
class RoadComboLineC : public OBS::CommandC, public GUI::ComboLineCtrlC, public GUI::ModelHandlerC {
public:
    /// A line told that a value was typed announces (ValueEntered, its id).
    static constexpr int ValueEntered = 5004;

    RoadComboLineC(int kind, int item, DistanceT distance = DIST_Grid);

    /// A SetoutModelC; the active one is set already.
    bool SetModel(GUI::ModelC* model) override;
    /// The value of the setout into the line.
    virtual void RefreshControl();
    /// A value that is not the item's. A chainage line takes it for a distance.
    virtual void SetValue(const RCL::DoubleC& value);
    /// False, and nothing changed, on a line that must not be empty.
    bool SetEmpty();
    /// From this magnitude on distances and chainages are shown empty.
    void SetMaxValue(double maximum) { m_dMaxValue = maximum; }

    // The first one counts.
    void SetCtrlChangedSubject(OBS::SubjectC* subject);
    void SetRoadConfigChangedSubject(OBS::SubjectC* subject);

protected:
    virtual void OnSetoutModelChanged(int, int) {}
    virtual void OnCtrlChanged(int, int) {}
    virtual void OnRoadConfigChanged(int, int) {}

    /// Reported when missing.
    SetoutModelC* GetSetoutModel() const;
    int GetItem() const { return m_iItem; }
    DistanceT GetDistanceType() const { return m_eDistance; }
    /// By value, for lines that show what somebody else computes.
    void SetLabelToken(int token);
    void SetChainageValue(const RCL::ChainageC& chainage);
    void SetStringValue(const StringC& text);

private:
    bool IsShown(const RCL::DoubleC& value) const;

    OBS::ObserverC m_setoutModelObserver;
    OBS::ObserverC m_ctrlChangedObserver;
    OBS::ObserverC m_roadConfigObserver;
    bool m_bCtrlObserved = false;
    bool m_bRoadConfigObserved = false;
    double m_dMaxValue = 1e10;
    int m_iItem;
    DistanceT m_eDistance;
};

/// Chainage at which the layer in use begins: there ground and grid chainages are the same. Undefined without one.
RCL::DoubleC GetReferenceChainage();

}  // namespace WP
