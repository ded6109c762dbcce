/*
 * Reads and writes the fields that a point has on a second terrain model, in the same record as
 * the general point results. The fields added here are read by the helpers of TextRecordC and
 * written by SetValue, past the base's queue of waiting writes. The setout fields of the base are
 * overridden in pairs: the getter answers 0 without looking at the record, the setter ends in
 * Refuse. Fields left alone, such as the centreline grade, the distance to the point or the scale
 * factor, work as in DbPointsAccessorC.
 */
#pragma once

#include "API_Assert.h"
#include "WP_ACS_DbPointsAccessor.h"
#include "WP_ACS_TextRecord.h"

namespace WP::ACS {

/// The point on a second terrain model. What belongs to the setout itself reads as 0 and is refused.
class Db2ndDTMPointsAccessorC : public TextRecordC<DbPointsAccessorC> {
public:
    // The false keeps the base from delaying. With delayed writes the base's getters would see
    // only the queue, while the fields added here bypass it, so one half of the record would be
    // written before the other.
    explicit Db2ndDTMPointsAccessorC(ODM::DbGenericResultC* fields = nullptr) : TextRecordC(fields, false) {}

    const char* GetAccessorName() const override { return "WP2ndDTMPoints"; }
    void InitDefaults() override
    {
        // Qualified, as a plain call would recurse. Virtual calls from the base's part land in the
        // overrides below.
        DbPointsAccessorC::InitDefaults();
        Set2ndDtmHeight(340.0);
        Set2ndDtmHeightDiff(12.45);
        Set2ndDtmName(L"My2ndDTM");
        Set2ndDtmFlDir(54.0);
        Set2ndDtmFlRat(1.0 / 2.145);
    }

    virtual double Get2ndDtmHeight() const { return ReadNumber("_2nd_DTM_Height"); }
    virtual void Set2ndDtmHeight(double value) { SetValue("_2nd_DTM_Height", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndDtmHeightDiff() const { return ReadNumber("_2nd_DTM_H_Diff"); }
    virtual void Set2ndDtmHeightDiff(double value) { SetValue("_2nd_DTM_H_Diff", {value, ODM::DbVariantC::VU_Length}); }
    // The text lives in the accessor and ends with it, so copy it to keep it longer.
    virtual const wchar_t* Get2ndDtmName() const { return ReadText("_2nd_DTM_Name"); }
    virtual void Set2ndDtmName(const wchar_t* text) { SetValue("_2nd_DTM_Name", text); }
    virtual double Get2ndDtmFlDir() const { return ReadNumber("_2nd_DTM_FlDir"); }
    virtual void Set2ndDtmFlDir(double value) { SetValue("_2nd_DTM_FlDir", {value, ODM::DbVariantC::VU_Angle}); }
    virtual double Get2ndDtmFlRat() const { return ReadNumber("_2nd_DTM_FlRat"); }
    // A plain ratio without a unit, unlike the direction above: InitDefaults passes 1 / 2.145,
    // about 0.466.
    virtual void Set2ndDtmFlRat(double value) { SetValue("_2nd_DTM_FlRat", {value, ODM::DbVariantC::VU_None}); }

    // From here on the zeros are constants. They come back even if the record holds such a field,
    // and a caller can't tell them from a measured zero.
    double GetCentreLineHeight() const override { return 0.0; }
    void SetCentreLineHeight(double) override { Refuse(); }
    double GetCentreLineRadius() const override { return 0.0; }
    void SetCentreLineRadius(double) override { Refuse(); }
    double GetCentreLineTangent() const override { return 0.0; }
    void SetCentreLineTangent(double) override { Refuse(); }
    double GetChainageIncrement() const override { return 0.0; }
    void SetChainageIncrement(double) override { Refuse(); }
    double GetCurrentChainage() const override { return 0.0; }
    void SetCurrentChainage(double) override { Refuse(); }
    double GetDefinedChainage() const override { return 0.0; }
    void SetDefinedChainage(double) override { Refuse(); }
    double GetDeltaChainage() const override { return 0.0; }
    void SetDeltaChainage(double) override { Refuse(); }
    double GetDeltaHeight() const override { return 0.0; }
    void SetDeltaHeight(double) override { Refuse(); }
    double GetDeltaOffset() const override { return 0.0; }
    void SetDeltaOffset(double) override { Refuse(); }
    double GetDesignPointEasting() const override { return 0.0; }
    void SetDesignPointEasting(double) override { Refuse(); }
    double GetDesignPointNorthing() const override { return 0.0; }
    void SetDesignPointNorthing(double) override { Refuse(); }
    double GetHeightDiffCentreLine() const override { return 0.0; }
    void SetHeightDiffCentreLine(double) override { Refuse(); }
    double GetNearestTangentPoint() const override { return 0.0; }
    void SetNearestTangentPoint(double) override { Refuse(); }
    double GetOffsetCentreLine() const override { return 0.0; }
    void SetOffsetCentreLine(double) override { Refuse(); }
    double GetStakeHeightDiff() const override { return 0.0; }
    void SetStakeHeightDiff(double) override { Refuse(); }
    double GetStakeOffset() const override { return 0.0; }
    void SetStakeOffset(double) override { Refuse(); }
    double GetStakeDiff1D() const override { return 0.0; }
    void SetStakeDiff1D(double) override { Refuse(); }
    double GetStakeDiff2D() const override { return 0.0; }
    void SetStakeDiff2D(double) override { Refuse(); }
    double GetStakeDiff3D() const override { return 0.0; }
    void SetStakeDiff3D(double) override { Refuse(); }
    double GetStakeDiffEasting() const override { return 0.0; }
    void SetStakeDiffEasting(double) override { Refuse(); }
    double GetStakeDiffHeight() const override { return 0.0; }
    void SetStakeDiffHeight(double) override { Refuse(); }
    double GetStakeDiffNorthing() const override { return 0.0; }
    void SetStakeDiffNorthing(double) override { Refuse(); }
    unsigned char GetCentreLineType() const override { return 0; }
    void SetCentreLineType(unsigned char) override { Refuse(); }

private:
    // A string literal is never null, so its negation is false and the check fails on each call;
    // the text only names the reason. The value is dropped and the record isn't touched.
    static void Refuse() { VERIFY(!"a field of this record"); }
};

}  // namespace WP::ACS
