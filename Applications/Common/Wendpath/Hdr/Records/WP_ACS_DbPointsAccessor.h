/*
 * Gives typed access to what a road setout found for one point, kept in a generic record under
 * fixed text keys. Setters wrap lengths and angles with their unit and hand them to StoreValue;
 * getters read with a default for missing fields. In delayed mode the writes gather in m_writes,
 * and getters see just these, until StorePointResultsBufferToJvq passes them on to the record. The
 * accessor only carries values: differences and distances are worked out by whoever sets them.
 * Keys are literals repeated in getter and setter, so a change has to be made in both.
 */
#pragma once

#include "ODM_DbGenericResultAccessor.h"

#include <vector>

namespace WP::ACS {

/// What a road setout found out about a point. Metres, radians. Fields that were never written read as 0, the scale
/// factor as 1. The sample values of InitDefaults are for nobody's real record.
class DbPointsAccessorC : public ODM::DbGenericResultAccessorC {
public:
    /// @param delayed writes wait for StorePointResultsBufferToJvq, and only they can be read
    explicit DbPointsAccessorC(ODM::DbGenericResultC* fields = nullptr, bool delayed = false)
        : DbGenericResultAccessorC(fields), m_bDelayed(delayed)
    {
    }

    const char* GetAccessorName() const override { return "WPPoints"; }
    void InitDefaults() override;

    bool IsDelayedStore() const { return m_bDelayed; }
    // Waiting writes are lost if the accessor is destroyed before this call: there is no
    // destructor here that stores them.
    void StorePointResultsBufferToJvq();

    virtual double GetCentreLineGrade() const { return ReadNumber("_CentreLineGrade"); }
    // Carries the angle unit, so by the rule of the class it is in radians; a percentage has to be
    // converted first.
    virtual void SetCentreLineGrade(double value)
    {
        StoreValue("_CentreLineGrade", {value, ODM::DbVariantC::VU_Angle});
    }
    virtual double GetCentreLineHeight() const { return ReadNumber("_CLineHeight"); }
    virtual void SetCentreLineHeight(double value) { StoreValue("_CLineHeight", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetCentreLineRadius() const { return ReadNumber("_CLineRadius"); }
    virtual void SetCentreLineRadius(double value) { StoreValue("_CLineRadius", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetCentreLineTangent() const { return ReadNumber("_CLineTangent"); }
    virtual void SetCentreLineTangent(double value) { StoreValue("_CLineTangent", {value, ODM::DbVariantC::VU_Angle}); }
    // The number comes back as a double and is cut to a whole one: 2.0 gives 2. Only 0 to 255 fit;
    // beyond that the result of the cast is undefined.
    virtual unsigned char GetCentreLineType() const { return static_cast<unsigned char>(ReadNumber("_CLineType")); }
    virtual void SetCentreLineType(unsigned char value) { StoreValue("_CLineType", value); }
    virtual double GetChainageIncrement() const { return ReadNumber("_ChainageInc"); }
    virtual void SetChainageIncrement(double value) { StoreValue("_ChainageInc", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetCurrentChainage() const { return ReadNumber("_CurrentChainage"); }
    virtual void SetCurrentChainage(double value)
    {
        StoreValue("_CurrentChainage", {value, ODM::DbVariantC::VU_Length});
    }
    // Key and method name differ widely for this pair and the next. Go by the key, not the name,
    // when tracing a field in a record.
    virtual double GetActSqrVosPntCtl() const { return ReadNumber("_SqrOffVertAlign"); }
    virtual void SetActSqrVosPntCtl(double value)
    {
        StoreValue("_SqrOffVertAlign", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetActVtlLenPntCtl() const { return ReadNumber("_LenOnVertAlign"); }
    virtual void SetActVtlLenPntCtl(double value)
    {
        StoreValue("_LenOnVertAlign", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetActHgtEndVtlPnt() const { return ReadNumber("_ActHgtEndVtlPnt"); }
    virtual void SetActHgtEndVtlPnt(double value)
    {
        StoreValue("_ActHgtEndVtlPnt", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetDelHgtEndVtlPnt() const { return ReadNumber("_DelHgtEndVtlPnt"); }
    virtual void SetDelHgtEndVtlPnt(double value)
    {
        StoreValue("_DelHgtEndVtlPnt", {value, ODM::DbVariantC::VU_Length});
    }
    virtual const char* GetCutFill() const;  ///< valid until the next call
    virtual void SetCutFill(const char* text) { StoreValue("_CutFill", text); }
    virtual double GetDefinedChainage() const { return ReadNumber("_DefinedChainage"); }
    virtual void SetDefinedChainage(double value)
    {
        StoreValue("_DefinedChainage", {value, ODM::DbVariantC::VU_Length});
    }
    // Current, defined and delta chainage are three separate fields. Setting two of them doesn't
    // update the third.
    virtual double GetDeltaChainage() const { return ReadNumber("_DeltaChainage"); }
    virtual void SetDeltaChainage(double value) { StoreValue("_DeltaChainage", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetDeltaHeight() const { return ReadNumber("_DeltaHeight"); }
    virtual void SetDeltaHeight(double value) { StoreValue("_DeltaHeight", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetDeltaOffset() const { return ReadNumber("_DeltaOffset"); }
    virtual void SetDeltaOffset(double value) { StoreValue("_DeltaOffset", {value, ODM::DbVariantC::VU_Length}); }
    // This key begins with _DesignPt, that of the northing with _DesPt. A key built for one after
    // the pattern of the other finds no field and reads as 0.
    virtual double GetDesignPointEasting() const { return ReadNumber("_DesignPtEasting"); }
    virtual void SetDesignPointEasting(double value)
    {
        StoreValue("_DesignPtEasting", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetDesignPointEllHeight() const { return ReadNumber("_DesPtEllHeight"); }
    virtual void SetDesignPointEllHeight(double value)
    {
        StoreValue("_DesPtEllHeight", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetDesignPointNorthing() const { return ReadNumber("_DesPtNorthing"); }
    virtual void SetDesignPointNorthing(double value)
    {
        StoreValue("_DesPtNorthing", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetDesignPointOrthoHeight() const { return ReadNumber("_DesPtOrtHeight"); }
    virtual void SetDesignPointOrthoHeight(double value)
    {
        StoreValue("_DesPtOrtHeight", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetHeightDiffCentreLine() const { return ReadNumber("_HeightDiffCLine"); }
    virtual void SetHeightDiffCentreLine(double value)
    {
        StoreValue("_HeightDiffCLine", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetNearestTangentPoint() const { return ReadNumber("_NearestTangPt"); }
    virtual void SetNearestTangentPoint(double value)
    {
        StoreValue("_NearestTangPt", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetNearestVerticalTangentPoint() const { return ReadNumber("_NearestVtTangPt"); }
    virtual void SetNearestVerticalTangentPoint(double value)
    {
        StoreValue("_NearestVtTangPt", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetOffsetCentreLine() const { return ReadNumber("_OffsetCLine"); }
    virtual void SetOffsetCentreLine(double value) { StoreValue("_OffsetCLine", {value, ODM::DbVariantC::VU_Length}); }
    // _StakeHeightDiff is a different field from _StakeDiffHeight further down. Mixing them up
    // compiles and reads 0 or the other value.
    virtual double GetStakeHeightDiff() const { return ReadNumber("_StakeHeightDiff"); }
    virtual void SetStakeHeightDiff(double value)
    {
        StoreValue("_StakeHeightDiff", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetStakeOffset() const { return ReadNumber("_StakeOffset"); }
    virtual void SetStakeOffset(double value) { StoreValue("_StakeOffset", {value, ODM::DbVariantC::VU_Length}); }
    // The 1D, 2D and 3D values are stored as given. Nothing here derives them from the easting,
    // northing and height differences, so whoever changes one of those has to set these anew.
    virtual double GetStakeDiff1D() const { return ReadNumber("_StakeDiff1D"); }
    virtual void SetStakeDiff1D(double value) { StoreValue("_StakeDiff1D", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetStakeDiff2D() const { return ReadNumber("_StakeDiff2D"); }
    virtual void SetStakeDiff2D(double value) { StoreValue("_StakeDiff2D", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetStakeDiff3D() const { return ReadNumber("_StakeDiff3D"); }
    virtual void SetStakeDiff3D(double value) { StoreValue("_StakeDiff3D", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetStakeDiffEasting() const { return ReadNumber("_StakeDiffEast"); }
    virtual void SetStakeDiffEasting(double value)
    {
        StoreValue("_StakeDiffEast", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetStakeDiffHeight() const { return ReadNumber("_StakeDiffHeight"); }
    virtual void SetStakeDiffHeight(double value)
    {
        StoreValue("_StakeDiffHeight", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetStakeDiffNorthing() const { return ReadNumber("_StakeDiffNorth"); }
    virtual void SetStakeDiffNorthing(double value)
    {
        StoreValue("_StakeDiffNorth", {value, ODM::DbVariantC::VU_Length});
    }
    // Kept apart from the DesignPoint fields above: writing the current design point leaves
    // _DesignPtEasting and _DesPtNorthing as they are.
    virtual double GetCurrentDesignPointEasting() const { return ReadNumber("_CurrDesEast"); }
    virtual void SetCurrentDesignPointEasting(double value)
    {
        StoreValue("_CurrDesEast", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetCurrentDesignPointNorthing() const { return ReadNumber("_CurrDesNorth"); }
    virtual void SetCurrentDesignPointNorthing(double value)
    {
        StoreValue("_CurrDesNorth", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetCurrentDesignPointHeight() const { return ReadNumber("_CurrDesHeight"); }
    virtual void SetCurrentDesignPointHeight(double value)
    {
        StoreValue("_CurrDesHeight", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetDirToPoint() const { return ReadNumber("_DirToPoint"); }
    // In radians, so a quarter turn is passed as 1.5708, not as 90.
    virtual void SetDirToPoint(double value) { StoreValue("_DirToPoint", {value, ODM::DbVariantC::VU_Angle}); }
    virtual double GetDistToPoint() const { return ReadNumber("_DistToPoint"); }
    virtual void SetDistToPoint(double value) { StoreValue("_DistToPoint", {value, ODM::DbVariantC::VU_Length}); }
    virtual unsigned char GetOffsetDirectionMethod() const
    {
        return static_cast<unsigned char>(ReadNumber("_OffDirMethod"));
    }
    virtual void SetOffsetDirectionMethod(unsigned char value) { StoreValue("_OffDirMethod", value); }
    virtual double GetDefinedOffsetAngleToAlignment() const { return ReadNumber("_DefAngleToAlgn"); }
    virtual void SetDefinedOffsetAngleToAlignment(double value)
    {
        StoreValue("_DefAngleToAlgn", {value, ODM::DbVariantC::VU_Angle});
    }
    virtual double GetCurrentOffsetAngleToAlignment() const { return ReadNumber("_ActAngleToAlgn"); }
    virtual void SetCurrentOffsetAngleToAlignment(double value)
    {
        StoreValue("_ActAngleToAlgn", {value, ODM::DbVariantC::VU_Angle});
    }
    // 1 is the neutral factor: a length of 250 m stays 250 m when the field is missing, where 0
    // would make it 0.
    virtual double GetRoadScaleFactor() const { return ReadNumber("_RoadScaleFactor", 1.0); }
    virtual void SetRoadScaleFactor(double value) { StoreValue("_RoadScaleFactor", {value, ODM::DbVariantC::VU_None}); }
    virtual double GetSquareSlopeDist() const { return ReadNumber("_SquSlopeDist"); }
    virtual void SetSquareSlopeDist(double value) { StoreValue("_SquSlopeDist", {value, ODM::DbVariantC::VU_Length}); }

protected:
    /// Of several writes that wait the first counts.
    bool ReadValue(const char* key, ODM::DbVariantC& value) const;
    // Lets the write wait or passes it on, depending on m_bDelayed. The setters above drop the
    // answer, so their callers don't learn it; a derived class that needs it has to call this
    // directly.
    bool StoreValue(const char* key, const ODM::DbVariantC& value);

private:
    // Private and not virtual: the getters above keep using it in derived records, though
    // TextRecordC brings a ReadNumber of its own, which knows no default but 0 and doesn't see
    // waiting writes.
    double ReadNumber(const char* key, double missing = 0.0) const;

    // One write that waits. The key is copied, so it doesn't matter how long the caller's text
    // lives.
    struct WriteT {
        std::string m_strKey;
        ODM::DbVariantC m_value;
    };
    // Keeps the text that GetCutFill points to, so that pointer ends with the accessor. Mutable
    // because the getter is const: two threads that read the same accessor would both write here.
    mutable ODM::DbVariantC m_cutFill;
    // A vector, as the same key may wait more than once and the rule of ReadValue goes by which
    // write came first; a map would lose that order.
    std::vector<WriteT> m_writes;
    // Set by the constructor. Derived records that write fields of their own directly pass false.
    bool m_bDelayed;
};

}  // namespace WP::ACS
