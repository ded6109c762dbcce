#pragma once

#include "API_Export.h"
#include "ODM_DbGenericResultAccessor.h"

#include <optional>

namespace GTK {

/// What is kept with a line of a job that serves as a reference.
class VELLOR_EXPORT GtkFeatureAccessorC : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "GtkAccessor"; }
    void InitDefaults() override;

    double GetStartChainage() const;  ///< 0 when there is none
    void SetStartChainage(double chainage);
    std::optional<double> GetEndChainage() const;
    void SetEndChainage(double chainage);
    std::optional<double> GetLength() const;
    void SetLength(double length);
    /// A line in space that stands for an area.
    bool GetArea3D() const;
    void SetArea3D(bool area);
};

/// By how much the chainages of a design line were shifted.
class VELLOR_EXPORT StationShiftAccessorC : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "StationShiftAccessor"; }
    double GetStationShift() const;  ///< 0 when there is none
};

}  // namespace GTK
