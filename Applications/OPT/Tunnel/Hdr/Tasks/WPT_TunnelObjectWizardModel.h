/*
 * Holds the tunnel settings of the task being edited, on top of what the road wizard keeps. The
 * values sit in one TunnelT, which the inline getters and setters reach directly, and a second
 * TunnelT serves as the backup. The overrides are the points where the base wizard starts up,
 * backs up and restores, exchanges defaults with the configuration set, and loads or stores a task
 * record. The inline setters change only the working copy.
 */
#pragma once

#include "WP_ObjectWizardModel.h"

namespace WPT {

/// What the user works on in a tunnel.
class TunnelObjectWizardModelC : public WP::ObjectWizardModelC {
public:
    using ObjectWizardModelC::LoadTask;
    using ObjectWizardModelC::StoreTask;

    void Init(WizardDataT kind) override;
    void InitTaskBackupData() override;
    void RestoreTaskBackupValues() override;
    bool GetDefaultValuesFromConfigSet() override;
    bool SetDefaultValuesToConfigSet() override;

    /// The selected layer has outlines, not only an axis.
    bool HasTunnelProfile() const;

    // The task. Metres.
    bool GetApplyShiftTunnel() const { return m_tunnel.m_shift.m_bApply; }
    void SetApplyShiftTunnel(bool value) { m_tunnel.m_shift.m_bApply = value; }
    int GetShiftTunnelMethod() const { return m_tunnel.m_shift.m_iMethod; }
    double GetShiftBeginTunnel() const { return m_tunnel.m_shift.m_dBegin; }
    void SetShiftBeginTunnel(double value) { m_tunnel.m_shift.m_dBegin = value; }
    bool GetApplyJumboGuidance() const { return m_tunnel.m_jumbo.m_bApply; }
    void SetApplyJumboGuidance(bool value) { m_tunnel.m_jumbo.m_bApply = value; }
    // Separate from m_bCheckPosition; TaskAccessorC has a key for the position check but none for
    // this option.
    bool GetJumboGuidanceOption() const { return m_tunnel.m_jumbo.m_bOption; }
    void SetJumboGuidanceOption(bool value) { m_tunnel.m_jumbo.m_bOption = value; }
    RCL::DoubleC GetJumboLength() const { return m_tunnel.m_jumbo.m_length; }
    RCL::DoubleC GetJumboLengthTolerance() const { return m_tunnel.m_jumbo.m_tolerance; }
    RCL::DoubleC GetJumboDrillLength() const { return m_tunnel.m_jumbo.m_drillLength; }
    bool GetApplyReflectorRadius() const { return m_tunnel.m_reflector.m_bApply; }
    void SetApplyReflectorRadius(bool value) { m_tunnel.m_reflector.m_bApply = value; }
    RCL::DoubleC GetReflectorRadius() const { return m_tunnel.m_reflector.m_radius; }
    void SetReflectorRadius(const RCL::DoubleC& value) { m_tunnel.m_reflector.m_radius = value; }
    RCL::DoubleC GetScanInterval() const { return m_tunnel.m_scan.m_interval; }
    RCL::DoubleC GetScanUnderbreakLimit() const { return m_tunnel.m_scan.m_underbreak; }
    void SetScanUnderbreakLimit(const RCL::DoubleC& value) { m_tunnel.m_scan.m_underbreak = value; }
    RCL::DoubleC GetScanOverbreakLimit() const { return m_tunnel.m_scan.m_overbreak; }

protected:
    // The parameter has the base type, but the tunnel keys are declared in TaskAccessorC, so the
    // tunnel fields are reached only through that class.
    void StoreTask(WP::DbRoadTaskAccessorC* record) override;
    void LoadTask(WP::DbRoadTaskAccessorC* record) override;
    StringC GetRoleNameAbbr(int setoutType) const override;
    WP::DbRoadTaskAccessorC* CreateTaskAccessor() const override;
    StringC GetTaskTypeStr() const override;

private:
    struct ShiftT {
        bool m_bApply = false;
        // Same as the default that TaskAccessorC::GetShiftTunMethod passes to Read.
        int m_iMethod = 1;
        double m_dBegin = 0.0;
        double m_dEnd = 0.0;
        RCL::ChainageC m_beginsAt = 0.0;
        RCL::ChainageC m_endsAt = 0.0;
    };
    struct JumboT {
        bool m_bApply = false;
        bool m_bCheckPosition = false;
        RCL::DoubleC m_length = 2.0;
        RCL::DoubleC m_tolerance = 0.1;
        RCL::DoubleC m_drillLength = 1.0;
        bool m_bOption = false;
    };
    struct ReflectorT {
        bool m_bApply = false;
        RCL::DoubleC m_radius = 0.25;
    };
    struct ScanT {
        int m_iTask = 0;
        int m_iMode = 1;
        RCL::DoubleC m_interval = 0.5;
        bool m_bHandling = false;
        bool m_bPrecise = false;
        int m_iHandling = 0;
        // Unlike the interval, both limits start without a number of their own, so code that uses
        // them must reckon with limits nobody has entered.
        RCL::DoubleC m_underbreak;
        RCL::DoubleC m_overbreak;
    };
    /// Without a meaning here; the configuration set keeps them.
    struct ReservedT {
        double m_dA = 1.0;
        int m_iCount = 0;
        double m_dB = 0.0;
        double m_dC = 0.01;
        double m_dD = 0.0;
        bool m_bFlag = false;
    };
    // Everything of a tunnel is in one value, so a single assignment copies it whole, the reserved
    // values included. A field added to one of these structs is then part of each such copy.
    struct TunnelT {
        ShiftT m_shift;
        JumboT m_jumbo;
        ReflectorT m_reflector;
        ScanT m_scan;
        ReservedT m_reserved;
    };

    // TunnelRefT can be deduced as const or not, so one walk over the fields can serve both
    // reading and filling them. Being static, it works on the tunnel it is given and not on
    // m_tunnel by itself.
    template <class TunnelRefT, class VisitT>
    static bool VisitStored(TunnelRefT& tunnel, VisitT&& visit);

    TunnelT m_tunnel;
    // Has the same type as m_tunnel, so backing up and restoring need no list of fields.
    TunnelT m_tunnelBackup;
};

}  // namespace WPT
