#pragma once

#include "ODM_DbApplication.h"
#include "TBL_Measurement.h"

namespace OCL {

class OCLModelC;

/// What a power cut has left of the last rod: reflectors that were to go with the hidden point.
void DeleteInterruptedRod(ODM::DbDatabaseC* job);

/// Whether the job has a point of this id that is more than a prism of another rod, which are often called alike.
bool IsOfAnotherPoint(const StringC& id);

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
