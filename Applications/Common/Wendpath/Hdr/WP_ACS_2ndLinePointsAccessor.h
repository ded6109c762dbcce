/*
 * Gives typed access to the fields that a point result has for a second line: its name, and the
 * chainage and offsets as lengths. Setters write straight to the underlying record by key, and
 * getters read it again at each call, so no number is cached here. Only the name needs storage of
 * its own, in m_texts, because it is returned as a pointer.
 */
#pragma once

#include "WP_ACS_HeldTexts.h"

namespace WP::ACS {

/// The point and a second line.
class Db2ndLinePointsAccessorC : public ODM::DbGenericResultAccessorC {
public:
    explicit Db2ndLinePointsAccessorC(ODM::DbGenericResultC* fields = nullptr) : DbGenericResultAccessorC(fields) {}
    // Copies the base only. m_texts is built anew on this object, since a copied one would go on
    // reading the other record.
    Db2ndLinePointsAccessorC(const Db2ndLinePointsAccessorC& other) : DbGenericResultAccessorC(other) {}
    Db2ndLinePointsAccessorC& operator=(const Db2ndLinePointsAccessorC& other)
    {
        // m_texts stays bound to this object, and names already handed out keep their old text
        // until the name is read again.
        DbGenericResultAccessorC::operator=(other);
        return *this;
    }

    const char* GetAccessorName() const override { return "WP2ndLinPoints"; }
    void InitDefaults() override
    {
        // The defaults are an empty name and real zeros, which can't be told from measured zeros
        // afterwards.
        Set2ndLinName(L"");
        Set2ndLinActCh(0.0);
        Set2ndLinActHos(0.0);
        Set2ndLinActVos(0.0);
        Set2ndLinDefHos(0.0);
        Set2ndLinDefVos(0.0);
    }

    virtual const wchar_t* Get2ndLinName() const { return m_texts.Get("_2nd_Lin_Name"); }
    virtual void Set2ndLinName(const wchar_t* text) { SetValue("_2nd_Lin_Name", text); }
    virtual double Get2ndLinActCh() const { return ReadField("_2nd_Lin_Act_Ch"); }
    virtual void Set2ndLinActCh(double value) { SetValue("_2nd_Lin_Act_Ch", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinActHos() const { return ReadField("_2nd_Lin_Act_Hos"); }
    virtual void Set2ndLinActHos(double value) { SetValue("_2nd_Lin_Act_Hos", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinActVos() const { return ReadField("_2nd_Lin_Act_Vos"); }
    virtual void Set2ndLinActVos(double value) { SetValue("_2nd_Lin_Act_Vos", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinDefHos() const { return ReadField("_2nd_Lin_Def_Hos"); }
    virtual void Set2ndLinDefHos(double value) { SetValue("_2nd_Lin_Def_Hos", {value, ODM::DbVariantC::VU_Length}); }
    virtual double Get2ndLinDefVos() const { return ReadField("_2nd_Lin_Def_Vos"); }
    virtual void Set2ndLinDefVos(double value) { SetValue("_2nd_Lin_Def_Vos", {value, ODM::DbVariantC::VU_Length}); }

private:
    double ReadField(const char* key) const
    {
        // Starts at 0.0, so that is the result if GetValue leaves the variant untouched.
        ODM::DbVariantC value(0.0);
        GetValue(key, value);
        return value.GetDoubleVal();
    }

    HeldTextsC m_texts{*this};
};

}  // namespace WP::ACS
