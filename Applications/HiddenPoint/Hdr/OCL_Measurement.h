#pragma once

#include "ODM_DbApplication.h"
#include "TBL_Measurement.h"

namespace OCL {

class OCLModelC;

/// What a power cut has left of the last rod: reflectors that were to go with the hidden point.
void DeleteInterruptedRod(ODM::DbDatabaseC* job);

/// Whether only prisms of other rods have this id. They are often called alike, and nobody wants their mean.
bool IsOnlyOfReflectors(const StringC& id);

/// Stores what belongs to a hidden point under one record of its own.
class HiddenPtMeasurementC : public TBL::MeasurementC {
protected:
    void SetOclModel(OCLModelC* model);
    OCLModelC& GetOclModel() const;

    /// The next stored points belong to this hidden point. False without a job.
    bool RegisterSource();
    /// No hidden point came of it: its record goes, too.
    void DeleteStation();
};

}  // namespace OCL
