/*
 * Adds to the general point results where the point lies against a design layer and its left and
 * right stringline. The added fields are read and written directly on the record, while the
 * inherited ones run through the base's own store and read functions; both meet in one record
 * because delayed writing is off. The chainage increment is cut off at both ends: nothing stores
 * it, and it reads as 0.
 */
#pragma once

#include "WP_ACS_DbPointsAccessor.h"
#include "WP_ACS_TextRecord.h"

namespace WP::ACS {

/// The same with the point's place on a design layer; without a chainage increment.
class DbLayerPointsAccessorC : public TextRecordC<DbPointsAccessorC> {
public:
    // Keep the false: with the delay on, layer values would be in the record before
    // StorePointResultsBufferToJvq, the inherited ones only after it.
    explicit DbLayerPointsAccessorC(ODM::DbGenericResultC* fields = nullptr) : TextRecordC(fields, false) {}

    const char* GetAccessorName() const override { return "WPLayerPoints"; }
    void InitDefaults() override
    {
        DbPointsAccessorC::InitDefaults();
        SetHeightDiffRightStringline(12.45);
        SetHeightDiffLeftStringline(12.45);
        SetLayerHeightDiff(12.45);
        SetLeftStringlineName(L"MyLeftStringline");
        SetOffsetFromLayer(12.45);
        SetOffsetLeftStringline(12.45);
        SetOffsetRightStringline(12.45);
        SetRightStringlineName(L"MyRightStringline");
        SetSquareOffset(12.45);
        SetXSlopeRatio(1.5408053219380187);
    }

    double GetChainageIncrement() const override { return 0.0; }
    // Dropped without a complaint, so code that fills points through the base class can call it on
    // this record too; nothing is written.
    void SetChainageIncrement(double) override {}

    // ReadNumber is TextRecordC's here, not the private one of DbPointsAccessorC: it answers 0 for
    // a missing field and can't take another default.
    virtual double GetHeightDiffLeftStringline() const { return ReadNumber("_HDiffLStrline"); }
    virtual void SetHeightDiffLeftStringline(double value)
    {
        SetValue("_HDiffLStrline", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetHeightDiffRightStringline() const { return ReadNumber("_HDiffRStrline"); }
    virtual void SetHeightDiffRightStringline(double value)
    {
        SetValue("_HDiffRStrline", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetLayerHeightDiff() const { return ReadNumber("_LayerHeightDiff"); }
    virtual void SetLayerHeightDiff(double value) { SetValue("_LayerHeightDiff", {value, ODM::DbVariantC::VU_Length}); }
    virtual const wchar_t* GetLeftStringlineName() const { return ReadText("_LStrlineName"); }
    virtual void SetLeftStringlineName(const wchar_t* text) { SetValue("_LStrlineName", text); }
    virtual double GetOffsetFromLayer() const { return ReadNumber("_OffsetFromLayer"); }
    virtual void SetOffsetFromLayer(double value) { SetValue("_OffsetFromLayer", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetOffsetLeftStringline() const { return ReadNumber("_OffsetLStrline"); }
    virtual void SetOffsetLeftStringline(double value)
    {
        SetValue("_OffsetLStrline", {value, ODM::DbVariantC::VU_Length});
    }
    virtual double GetOffsetRightStringline() const { return ReadNumber("_OffsetRStrline"); }
    virtual void SetOffsetRightStringline(double value)
    {
        SetValue("_OffsetRStrline", {value, ODM::DbVariantC::VU_Length});
    }
    virtual const wchar_t* GetRightStringlineName() const { return ReadText("_RStrlineName"); }
    virtual void SetRightStringlineName(const wchar_t* text) { SetValue("_RStrlineName", text); }
    virtual double GetSquareOffset() const { return ReadNumber("_SquareOffset"); }
    virtual void SetSquareOffset(double value) { SetValue("_SquareOffset", {value, ODM::DbVariantC::VU_Length}); }
    virtual double GetXSlopeRatio() const { return ReadNumber("_XSlopeRatio"); }
    // Written as an angle in spite of the name: the 1.5408 from InitDefaults is in radians, about
    // 88.28 degrees.
    virtual void SetXSlopeRatio(double value) { SetValue("_XSlopeRatio", {value, ODM::DbVariantC::VU_Angle}); }
};

}  // namespace WP::ACS
