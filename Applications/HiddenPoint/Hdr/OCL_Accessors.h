#pragma once

#include "ODM_DbGenericResultAccessor.h"

namespace OCL {

class OCLModelC;
struct RodC;

/// How a hidden point was obtained.
class PointResultsAccessorC : public ODM::DbGenericResultAccessorC {
public:
    using DbGenericResultAccessorC::DbGenericResultAccessorC;

    const char* GetAccessorName() const override { return "Occlura"; }
    void InitDefaults() override;

    void Write(const OCLModelC& model, const StringC& pointId);

private:
    enum RodNumberT { RN_First = 1, RN_Second = 2, RN_Auxiliary = 3 };

    void WriteRod(int number, const OCLModelC& model, const RodC& rod, const StringC& pointId, bool withReflectors);
};

/// At the record of a rod under way.
class RodAccessorC : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "OcclusioRod"; }

    /// Its reflectors are deleted once the hidden point is stored.
    void SetTemporary() { SetValue("Temporary", 1); }
    bool IsTemporary() const { return GetIntegerValue("Temporary") != 0; }
};

}  // namespace OCL
