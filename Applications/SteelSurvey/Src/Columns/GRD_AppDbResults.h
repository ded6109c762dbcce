#pragma once

#include "GRD_Column.h"
#include "ODM_DbApplication.h"
#include "ODM_DbGenericResultAccessor.h"

namespace GRD {

/// Which points a centre was computed from, and how well its estimates agreed.
class DbColumnResultAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PointResult"; }

    void WriteColumn(const Column& column);
    void ReadColumn(Column& column) const;
};

/// The records of measured columns in the measurement job.
class AppDbResults {
public:
    /// Beside the column's measured centre, in place of what that was computed from before. False: nothing was stored,
    /// and the user knows.
    bool StoreColumn(const ODM::DbApplicationRefC& application, const Column& column) const;
    /// The same with the place of the centre.
    bool StoreCentre(const ODM::DbApplicationRefC& application, const Column& column) const;
    /// Not yet computed.
    ColumnVecT LoadColumns() const;
};

}  // namespace GRD
