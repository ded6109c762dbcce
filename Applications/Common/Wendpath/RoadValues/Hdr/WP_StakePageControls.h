#pragma once

#include "WP_RoadCheckBox.h"
#include "WP_RoadComboLine.h"

namespace WP {

// Ready controls of the stake pages; each knows its value, its label and its limits. What is entered is computed with
// at once.

/// The offset at which pegs stand. Warns of an offset into the road.
class DefHosStkRefComboLineC : public DistanceInComboLineC {
public:
    DefHosStkRefComboLineC();

protected:
    void OnSetoutModelChanged(int item, int) override;
    void OnValueStored() override;
};

class DefVosStkRefComboLineC : public DistanceInComboLineC {
public:
    DefVosStkRefComboLineC();

protected:
    void OnSetoutModelChanged(int item, int) override;
    void OnValueStored() override;
};

class DefHos2ndLinComboLineC : public DistanceInComboLineC {
public:
    DefHos2ndLinComboLineC();

protected:
    void OnValueStored() override;
};

class DefVos2ndLinComboLineC : public DistanceInComboLineC {
public:
    DefVos2ndLinComboLineC();

protected:
    void OnValueStored() override;
};

/// The angle between line and offset, which can't be 0.
class DefOffsetAngleToCtlInOutComboLineC : public AngleInComboLineC {
public:
    DefOffsetAngleToCtlInOutComboLineC();

protected:
    void OnSetoutModelChanged(int item, int) override;
    void OnCtrlChanged(int event, int) override;
    void OnValueStored() override;
};

/// The height to stake: that of the design until the user types another one.
class DefManualHeightInOutCombolineC : public DistanceInComboLineC {
public:
    DefManualHeightInOutCombolineC();
    void RefreshControl() override;

protected:
    void OnSetoutModelChanged(int item, int) override;
    void OnValueStored() override;

private:
    RCL::DoubleC m_lastShownHeight;
};

/// An offset of the catch point: "L 2.500" or "R 2.500".
class CatchPointStoryOffsetComboLineC : public RoadOutComboLineC {
public:
    CatchPointStoryOffsetComboLineC(int labelToken, int item) : RoadOutComboLineC(IC_String, labelToken, item) {}
    void RefreshControl() override;
};

class ApplyDefOffCheckBoxC : public RoadCheckBoxC {
public:
    ApplyDefOffCheckBoxC();

protected:
    void OnValueStored() override;
};

class ApplyDefOff2ndLineCheckBoxC : public RoadCheckBoxC {
public:
    ApplyDefOff2ndLineCheckBoxC();

protected:
    void OnValueStored() override;
};

/// Offsets count away from the road, on either side.
class ApplyTogHosCheckBoxC : public RoadCheckBoxC {
public:
    ApplyTogHosCheckBoxC();

protected:
    void OnValueStored() override;
};

class ApplyDefOffAngToCtlCheckBoxC : public RoadCheckBoxC {
public:
    ApplyDefOffAngToCtlCheckBoxC();

protected:
    void OnValueStored() override;
};

class ApplyDefHosStkRefCheckBoxC : public RoadCheckBoxC {
public:
    ApplyDefHosStkRefCheckBoxC();

protected:
    void OnValueStored() override;
};

}  // namespace WP
