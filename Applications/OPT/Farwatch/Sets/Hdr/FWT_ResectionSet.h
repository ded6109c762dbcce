#pragma once

#include "FWT_Accessors.h"
#include "FWT_PositionSet.h"

namespace FWT {

/// Targets on firm ground from which the station finds its own position again.
class ResectionSet : public PositionSet {
public:
    enum MethodT {
        RM_PositionHeightOrientation = 1,
        RM_PositionHeight = 2,
        RM_PositionOrientation = 3,
        RM_Position = 4,
        RM_Orientation = 5,
    };
    static constexpr int INTERVAL_MIN_SECONDS = 300;
    static constexpr int INTERVAL_MAX_SECONDS = 356400;
    static constexpr int DEFAULT_INTERVAL = 3600;
    static constexpr short DEFAULT_MIN_REFLECTORS = 3;
    static constexpr double DEFAULT_TOL_ORI = 0.00015707963267948968;  ///< 0.01 gon
    static constexpr double DEFAULT_TOL_POS = 0.025;
    static constexpr double DEFAULT_TOL_HEIGHT = 0.025;

    ResectionSet();
    static std::shared_ptr<ResectionSet> Create() { return std::make_shared<ResectionSet>(); }

    int GetMethod() const { return m_iMethod; }
    void SetMethod(int method) { m_iMethod = method; }
    bool ComputesPosition() const;
    bool ComputesHeight() const;
    bool ComputesOrientation() const;

    /// By the timer, every so many seconds.
    bool GetIsAutomatic() const { return m_bIsAutomatic; }
    void SetIsAutomatic(bool on) { m_bIsAutomatic = on; }
    int GetInterval() const { return m_iInterval; }
    void SetInterval(int seconds) { m_iInterval = seconds; }
    /// The surveyor decides about the result; otherwise the tolerances do.
    bool GetShowResults() const { return m_bShowResults; }
    void SetShowResults(bool on) { m_bShowResults = on; }
    short GetMinReflectors() const { return m_nMinReflectors; }
    void SetMinReflectors(short count) { m_nMinReflectors = count; }
    /// The set's own tolerances count, not the defaults. Radians and metres.
    bool GetCQ_On() const { return m_bCQ_On; }
    void SetCQ_On(bool on) { m_bCQ_On = on; }
    double GetTolOri() const { return m_dTolOri; }
    void SetTolOri(double radians) { m_dTolOri = radians; }
    float GetTolPos() const { return m_fTolPos; }
    void SetTolPos(float metres) { m_fTolPos = metres; }
    float GetTolHeight() const { return m_fTolHeight; }
    void SetTolHeight(float metres) { m_fTolHeight = metres; }
    bool GetCalcScale() const { return m_bCalcScale; }
    void SetCalcScale(bool on) { m_bCalcScale = on; }

private:
    int m_iMethod = RM_PositionHeightOrientation;
    bool m_bIsAutomatic = true;
    int m_iInterval = DEFAULT_INTERVAL;
    bool m_bShowResults = true;
    short m_nMinReflectors = DEFAULT_MIN_REFLECTORS;
    bool m_bCQ_On = true;
    double m_dTolOri = DEFAULT_TOL_ORI;
    float m_fTolPos = DEFAULT_TOL_POS;
    float m_fTolHeight = DEFAULT_TOL_HEIGHT;
    bool m_bCalcScale = false;
};

/// Its record, on the set's own entry.
class DbResectionSetAccessor : public DbPositionSetAccessor {
public:
    const char* GetAccessorName() const override { return "ResectionSet"; }
    void InitDefaults() override;

    int GetMethod() const;
    void SetMethod(int method);
    bool GetIsAutomatic() const;
    void SetIsAutomatic(bool on);
    int GetInterval() const;
    void SetInterval(int seconds);
    bool GetShowResults() const;  ///< off when missing, unlike in a new set
    void SetShowResults(bool on);
    short GetMinReflectors() const;
    void SetMinReflectors(short count);
    bool GetCQ_On() const;
    void SetCQ_On(bool on);
    double GetTolOri() const;
    void SetTolOri(double radians);
    float GetTolPos() const;
    void SetTolPos(float metres);
    float GetTolHeight() const;
    void SetTolHeight(float metres);
    bool GetCalcScale() const;  ///< on when missing, unlike in a new set
    void SetCalcScale(bool on);
    /// Made by the editor, and not stored by the surveyor yet.
    bool GetIsProposal() const;
    void SetIsProposal(bool on);
};

}  // namespace FWT
