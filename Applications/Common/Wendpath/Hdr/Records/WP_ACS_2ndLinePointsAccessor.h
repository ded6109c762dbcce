/*
 * Reads and writes the name of a second line and a point's chainage and offsets on it, each under
 * a fixed key of one generic record. It derives from the generic accessor, not from
 * DbPointsAccessorC, so it has no delayed writes: a setter passes its value to SetValue at once.
 */
#pragma once

#include "WP_ACS_TextRecord.h"

namespace WP::ACS {

/// The point and a second line.
class Db2ndLinePointsAccessorC : public TextRecordC<ODM::DbGenericResultAccessorC> {
public:
    explicit Db2ndLinePointsAccessorC(ODM::DbGenericResultC* fields = nullptr) : TextRecordC(fields) {}

    const char* GetAccessorName() const override { return "WP2ndLinPoints"; }
    void InitDefaults() override
    {
        Set2ndLinName(L"");
        // Zeros in place of sample values: after InitDefaults the numbers read the same as in a
        // record where they were never written.
        Set2ndLinActCh(0.0);
        Set2ndLinActHos(0.0);
        Set2ndLinActVos(0.0);
        Set2ndLinDefHos(0.0);
        Set2ndLinDefVos(0.0);
    }

    virtual const wchar_t* Get2ndLinName() const { return ReadText("_2nd_Lin_Name"); }
    virtual void Set2ndLinName(const wchar_t* text) { SetValue("_2nd_Lin_Name", text); }
    virtual double Get2ndLinActCh() const { return ReadNumber("_2nd_Lin_Act_Ch"); }
    virtual void Set2ndLinActCh(double value) { SetValue("_2nd_Lin_Act_Ch", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinActHos() const { return ReadNumber("_2nd_Lin_Act_Hos"); }
    virtual void Set2ndLinActHos(double value) { SetValue("_2nd_Lin_Act_Hos", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinActVos() const { return ReadNumber("_2nd_Lin_Act_Vos"); }
    virtual void Set2ndLinActVos(double value) { SetValue("_2nd_Lin_Act_Vos", {value, ODM::DbVariantC::VU_Length}); }
    // The Act and Def offsets are separate fields; nothing here compares them or works out one
    // from the other.
    virtual double Get2ndLinDefHos() const { return ReadNumber("_2nd_Lin_Def_Hos"); }
    virtual void Set2ndLinDefHos(double value) { SetValue("_2nd_Lin_Def_Hos", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinDefVos() const { return ReadNumber("_2nd_Lin_Def_Vos"); }
    virtual void Set2ndLinDefVos(double value) { SetValue("_2nd_Lin_Def_Vos", {value, ODM::DbVariantC::VU_Length}); }
};

}  // namespace WP::ACS
