/*
 * Adds the layer task and the names of the left and right stringline to the setout header, in the
 * same record and by the same text helpers.
 */
#pragma once

#include "WP_ACS_DbHeaderAccessor.h"

namespace WP::ACS {

class DbLayerHeaderAccessorC : public DbHeaderAccessorC {
public:
    explicit DbLayerHeaderAccessorC(ODM::DbGenericResultC* fields = nullptr) : DbHeaderAccessorC(fields) {}

    const char* GetAccessorName() const override { return "WPLayerHeader"; }
    void InitDefaults() override
    {
        // Fills the inherited names through the same virtual setters; only the three layer fields
        // are left to do here.
        DbHeaderAccessorC::InitDefaults();
        SetLayerTask(L"LayerTask");
        SetLeftStringlineName(L"MyLeftStringline");
        SetRightStringlineName(L"MyRightStringline");
    }

    virtual const wchar_t* GetLayerTask() const { return ReadText("_LayerTask"); }
    virtual void SetLayerTask(const wchar_t* text) { SetValue("_LayerTask", text); }
    virtual const wchar_t* GetLeftStringlineName() const { return ReadText("_LStrlineName"); }
    virtual void SetLeftStringlineName(const wchar_t* text) { SetValue("_LStrlineName", text); }
    virtual const wchar_t* GetRightStringlineName() const { return ReadText("_RStrlineName"); }
    virtual void SetRightStringlineName(const wchar_t* text) { SetValue("_RStrlineName", text); }

    // Hides the base's Clear, which isn't virtual: called through a DbHeaderAccessorC reference,
    // the layer task stays in the record.
    void Clear()
    {
        DbHeaderAccessorC::Clear();
        Remove({"_LayerTask"});
    }
};

}  // namespace WP::ACS
