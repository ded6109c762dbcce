#pragma once

#include "GMP_RefCountPtr.h"
#include "GUI_ComboLineCtrl.h"
#include "RCL_Chainage.h"
#include "RCL_Double.h"
#include "WP_SetoutFollower.h"

namespace RCL {
class StringlineC;
}

namespace WP {

/// Whether a line shows distances and chainages as the model has them, or as measured on the ground.
enum DistanceT { DIST_Grid = 0, DIST_Ground = 1 };

/// A line of a stake page: shows or takes one value of the active setout.
class RoadComboLineC : public GUI::ComboLineCtrlC, public SetoutFollowerC {
public:
    /// (this, its control id) on its subject: a defined chainage was typed.
    static constexpr int ValueEntered = 5004;

    RoadComboLineC(int kind, int item, DistanceT distance = DIST_Grid);

    /// The value of the setout into the line.
    virtual void RefreshControl();
    /// A value as the setout has it. A chainage line takes it for a distance.
    virtual void SetValue(const RCL::DoubleC& value);
    /// False, and nothing changed, on a line that must not be empty.
    bool SetEmpty();
    /// From this magnitude on distances and chainages are shown empty.
    void SetMaxValue(double maximum) { m_dMaxValue = maximum; }

    // The first one counts.
    void SetCtrlChangedSubject(OBS::SubjectC* subject);
    void SetRoadConfigChangedSubject(OBS::SubjectC* subject);

protected:
    virtual void OnCtrlChanged(int, int) {}
    virtual void OnRoadConfigChanged(int, int) {}

    int GetItem() const { return m_iItem; }
    DistanceT GetDistanceType() const { return m_eDistance; }
    void SetChainageValue(const RCL::ChainageC& chainage);

private:
    bool IsShown(double value) const;

    OBS::ObserverC m_ctrlChangedObserver;
    OBS::ObserverC m_roadConfigObserver;
    bool m_bCtrlObserved = false;
    bool m_bRoadConfigObserved = false;
    double m_dMaxValue = 1e10;
    int m_iItem;
    DistanceT m_eDistance;
};

/// The line that chainages of the layer in use count on; null without one.
GMP::RefCountPtrC<RCL::StringlineC> GetChainageStringline();

// Lines that show a value and follow it.

class RoadOutComboLineC : public RoadComboLineC {
protected:
    RoadOutComboLineC(int kind, int labelToken, int item, DistanceT distance = DIST_Grid);
    void OnSetoutModelChanged(int item, int) override;
};

class DistanceOutComboLineC : public RoadOutComboLineC {
public:
    DistanceOutComboLineC(int labelToken, int item, DistanceT distance)
        : RoadOutComboLineC(IC_Distance, labelToken, item, distance)
    {
    }
};

class DoubleOutComboLineC : public RoadOutComboLineC {
public:
    DoubleOutComboLineC(int labelToken, int item) : RoadOutComboLineC(IC_Float, labelToken, item) {}
};

class ChainageOutComboLineC : public RoadOutComboLineC {
public:
    ChainageOutComboLineC(int labelToken, int item, DistanceT distance)
        : RoadOutComboLineC(IC_Chainage, labelToken, item, distance)
    {
    }
};

class AngleHzOutComboLineC : public RoadOutComboLineC {
public:
    AngleHzOutComboLineC(int labelToken, int item) : RoadOutComboLineC(IC_AngleHz, labelToken, item) {}
};

class AngleOutComboLineC : public RoadOutComboLineC {
public:
    AngleOutComboLineC(int labelToken, int item) : RoadOutComboLineC(IC_Angle, labelToken, item) {}
};

/// In percent.
class GradeOutComboLineC : public RoadOutComboLineC {
public:
    GradeOutComboLineC(int labelToken, int item, bool alongLine)
        : RoadOutComboLineC(alongLine ? IC_Grade3 : IC_Grade2, labelToken, item)
    {
    }
};

/// As 1:n.
class SlopeOutComboLineC : public RoadOutComboLineC {
public:
    SlopeOutComboLineC(int labelToken, int item) : RoadOutComboLineC(IC_Slope, labelToken, item) {}
};

class StringOutComboLineC : public RoadOutComboLineC {
public:
    StringOutComboLineC(int labelToken, int item) : RoadOutComboLineC(IC_String, labelToken, item) {}
};

/// A height difference without sign, with the word for cut or fill.
class CutFillComboLineC : public RoadOutComboLineC {
public:
    CutFillComboLineC(int labelToken, int item, bool overDesign)
        : RoadOutComboLineC(IC_String, labelToken, item), m_bOverDesign(overDesign)
    {
    }
    void RefreshControl() override;

private:
    bool m_bOverDesign;
};

// Lines that take a value. Emptied, they put the setout's value back to what it starts with.

class RoadInComboLineC : public RoadComboLineC {
protected:
    RoadInComboLineC(int kind, int labelToken, int item, DistanceT distance = DIST_Grid);
    void OnCtrlChanged(int event, int) override;
    /// After the setout has the typed value and has announced it.
    virtual void OnValueStored() {}
};

class DistanceInComboLineC : public RoadInComboLineC {
public:
    DistanceInComboLineC(int labelToken, int item, DistanceT distance)
        : RoadInComboLineC(IC_Distance, labelToken, item, distance)
    {
    }
};

class AngleInComboLineC : public RoadInComboLineC {
public:
    AngleInComboLineC(int labelToken, int item) : RoadInComboLineC(IC_Angle, labelToken, item) {}
};

class AngleHzInComboLineC : public RoadInComboLineC {
public:
    AngleHzInComboLineC(int labelToken, int item) : RoadInComboLineC(IC_AngleHz, labelToken, item) {}
};

}  // namespace WP
