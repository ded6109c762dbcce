/*
 * Carries four independent deviations between whoever computes them and the panel. Each value
 * travels with its own flag, and every getter reports that flag, so a caller can tell a deviation
 * of 0.0 from one that was not given.
 */
#pragma once

#include "API_Export.h"

#include <optional>

namespace MAT {

/// Deviations for the navigation panel, in metres; none set when new.
class VELLOR_EXPORT StakeDeltaC {
public:
    bool GetHeight(double& value) const { return Get(m_height, value); }
    void SetHeight(double value, bool isSet = true) { Set(m_height, value, isSet); }
    bool GetDeltaNorthing(double& value) const { return Get(m_deltaNorthing, value); }
    void SetDeltaNorthing(double value, bool isSet = true) { Set(m_deltaNorthing, value, isSet); }
    bool GetDeltaEasting(double& value) const { return Get(m_deltaEasting, value); }
    void SetDeltaEasting(double value, bool isSet = true) { Set(m_deltaEasting, value, isSet); }
    bool GetDeltaHeight(double& value) const { return Get(m_deltaHeight, value); }
    void SetDeltaHeight(double value, bool isSet = true) { Set(m_deltaHeight, value, isSet); }

    /// In plan; undefined unless both horizontal deviations are set.
    double GetDistance() const;

private:
    struct ValueT {
        double m_dValue = 0.0;
        bool m_bSet = false;
    };
    // Writes `value` even when it answers false: 0.0 for a new record, or the number last handed
    // over with `isSet` false. Callers must test the answer before they use it.
    static bool Get(const ValueT& from, double& value)
    {
        value = from.m_dValue;
        return from.m_bSet;
    }
    static void Set(ValueT& to, double value, bool isSet) { to = {value, isSet}; }

    ValueT m_height;
    ValueT m_deltaNorthing;
    ValueT m_deltaEasting;
    ValueT m_deltaHeight;
};

}  // namespace MAT
