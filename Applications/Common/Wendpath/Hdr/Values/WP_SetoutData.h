#pragma once

#include "API_String.h"
#include "GMP_Line.h"
#include "RCL_Chainage.h"
#include "RCL_Collection.h"
#include "RCL_Double.h"
#include "RCL_Intersect3DResult.h"

namespace WP {

/// A block of setout values. Each operation is false, and changes nothing, for an item that the block doesn't hold as
/// this kind; the model then asks the next block.
class SetoutDataI {
public:
    /// Numbers of the blocks, for SetoutModelC::InitSetoutData.
    enum DataTypeT {
        SDT_Stringline = 1,
        SDT_Centreline = 2,
        SDT_Coordinate = 3,
        SDT_Bullseye = 4,
        SDT_Info = 4,
        SDT_Dtm = 5,
        SDT_2ndDtm = 6,
        SDT_ManDtm = 7,
        SDT_Slope = 8,
        SDT_XSlope = 9,
        SDT_Crown = 10,
        SDT_Layer = 11,
        SDT_Error = 12,
        SDT_Box = 13,
        SDT_2ndLine = 14,
        SDT_ProfileCheck = 53,
        SDT_Tunnel = 55,
    };
    using IntersectionsT = RCL::CollectionC<GMP::RefCountPtrC<RCL::Intersect3DResultC>>;

    virtual ~SetoutDataI() = default;

    virtual int GetSetoutDataType() const = 0;
    virtual bool GetChainage(int, RCL::ChainageC&) const { return false; }
    virtual bool SetChainage(int, const RCL::ChainageC&) { return false; }
    virtual bool GetDouble(int, RCL::DoubleC&) const { return false; }
    virtual bool SetDouble(int, const RCL::DoubleC&) { return false; }
    /// Also while a switch keeps it from counting.
    virtual bool GetTypedDouble(int id, RCL::DoubleC& value) const { return GetDouble(id, value); }
    virtual bool GetLong(int, int&) const { return false; }
    virtual bool SetLong(int, int) { return false; }
    virtual bool GetBool(int, bool&) const { return false; }
    virtual bool SetBool(int, bool) { return false; }
    /// Here the name of the active task.
    virtual bool GetStr(int id, StringC& value) const;
    virtual bool SetStr(int, const StringC&) { return false; }
    virtual bool GetLine(int, GMP::LineC&) const { return false; }
    virtual bool SetLine(int, const GMP::LineC&) { return false; }
    virtual bool GetPt3D(int, GMP::Point3DC&) const { return false; }
    virtual bool SetPt3D(int, const GMP::Point3DC&) { return false; }
    virtual bool GetInt3DCollection(int, IntersectionsT&) const { return false; }
    virtual bool SetInt3DCollection(int, const IntersectionsT&) { return false; }
    /// One item back to its first value.
    virtual bool InitValue(int) { return false; }
    virtual void Init() {}
};

}  // namespace WP
