/*
 * Gives typed access to the tunnel fields of a road task record, with one key string for each
 * value. Getters go through Read, while setters use WriteLength for lengths and chainages and
 * SetValue for flags, kinds and modes. Nothing is cached or checked here, so ranges are up to the
 * caller. A getter and its setter must use exactly the same key, or a stored value would not be
 * found again.
 */
#pragma once

#include "WP_DbRoadTaskAccessor.h"

namespace WPT {

/// A road task with the shift, jumbo, reflector and scan settings of a tunnel. Metres.
class TaskAccessorC : public WP::DbRoadTaskAccessorC {
public:
    TaskAccessorC() : DbRoadTaskAccessorC(nullptr) {}

    void SetTaskTypeTunnel(unsigned char value) { SetValue("_TaskTypeTunnel", value); }
    bool GetApplyShiftTun() const { return Read<bool>("_ApplyShiftTun"); }
    void SetApplyShiftTun(bool value) { SetValue("_ApplyShiftTun", value); }
    // The 1 equals the starting method in TunnelObjectWizardModelC, so the two should change
    // together. The model holds an int, but the record takes an unsigned char: 256 would arrive as
    // 0.
    unsigned char GetShiftTunMethod() const { return Read<unsigned char>("_ShiftTunMethod", 1); }
    void SetShiftTunMethod(unsigned char value) { SetValue("_ShiftTunMethod", value); }
    double GetShiftTunnel() const { return Read<double>("_ShiftTunnel"); }
    void SetShiftTunnel(double value) { WriteLength("_ShiftTunnel", value); }
    double GetShiftEndTunnel() const { return Read<double>("_ShiftEndTunnel"); }
    void SetShiftEndTunnel(double value) { WriteLength("_ShiftEndTunnel", value); }
    // A plain double here, while the wizard's model holds both ends of the shifted stretch as
    // RCL::ChainageC, so values are converted on the way in and out.
    double GetChBegShfTunnel() const { return Read<double>("_ChBegShfTunnel"); }
    void SetChBegShfTunnel(double value) { WriteLength("_ChBegShfTunnel", value); }
    double GetChEndShfTunnel() const { return Read<double>("_ChEndShfTunnel"); }
    void SetChEndShfTunnel(double value) { WriteLength("_ChEndShfTunnel", value); }
    bool GetApplyJumboGuid() const { return Read<bool>("_ApplyJumboGuid"); }
    void SetApplyJumboGuid(bool value) { SetValue("_ApplyJumboGuid", value); }
    bool GetCheckJumboPos() const { return Read<bool>("_CheckJumboPos"); }
    void SetCheckJumboPos(bool value) { SetValue("_CheckJumboPos", value); }
    // Neither this getter nor those of the tolerance and the drill length name a default; the
    // starting values of 2.0, 0.1 and 1.0 m are in the wizard's model.
    double GetJumboLength() const { return Read<double>("_JumboLength"); }
    void SetJumboLength(double value) { WriteLength("_JumboLength", value); }
    double GetJumboLenghtTol() const { return Read<double>("_JumboLenghtTol"); }
    void SetJumboLenghtTol(double value) { WriteLength("_JumboLenghtTol", value); }
    double GetJumboDriLength() const { return Read<double>("_JumboDriLength"); }
    void SetJumboDriLength(double value) { WriteLength("_JumboDriLength", value); }
    bool GetApplyReflRadius() const { return Read<bool>("_ApplyReflRadius"); }
    void SetApplyReflRadius(bool value) { SetValue("_ApplyReflRadius", value); }
    double GetReflRadius() const { return Read<double>("_ReflRadius"); }
    void SetReflRadius(double value) { WriteLength("_ReflRadius", value); }
    short GetScanTask() const { return Read<short>("_ScanTask"); }
    void SetScanTask(short value) { SetValue("_ScanTask", value); }
    short GetScanMode() const { return Read<short>("_ScanMode", 1); }
    void SetScanMode(short value) { SetValue("_ScanMode", value); }
    // The 0.5 m, like the scan mode's 1, repeats the starting value of the wizard's model; change
    // both places together.
    double GetScanInterval() const { return Read<double>("_ScanInterval", 0.5); }
    void SetScanInterval(double value) { WriteLength("_ScanInterval", value); }
    bool GetScanIntvalPrec() const { return Read<bool>("_ScanIntvalPrec"); }
    void SetScanIntvalPrec(bool value) { SetValue("_ScanIntvalPrec", value); }
    // The break limits are read as RCL::DoubleC and not as double, matching the wizard's model,
    // which gives them no starting number. The setters pass on the bare double from GetDbl.
    RCL::DoubleC GetScanUnderBrkLim() const { return Read<RCL::DoubleC>("_ScanUnderBrkLim"); }
    void SetScanUnderBrkLim(const RCL::DoubleC& value) { WriteLength("_ScanUnderBrkLim", value.GetDbl()); }
    RCL::DoubleC GetScanOverBrkLim() const { return Read<RCL::DoubleC>("_ScanOverBrkLim"); }
    void SetScanOverBrkLim(const RCL::DoubleC& value) { WriteLength("_ScanOverBrkLim", value.GetDbl()); }
    bool GetScanHandleOn() const { return Read<bool>("_ScanHandleOn"); }
    void SetScanHandleOn(bool value) { SetValue("_ScanHandleOn", value); }
    short GetScanHandleT() const { return Read<short>("_ScanHandleT"); }
    void SetScanHandleT(short value) { SetValue("_ScanHandleT", value); }
};

}  // namespace WPT
