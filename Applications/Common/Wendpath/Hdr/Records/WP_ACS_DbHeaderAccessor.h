/*
 * Holds the names of the jobs behind a setout, and in the derived class also the kind of setout
 * and the layer, as text fields of a generic record. Getters go through the held texts of
 * TextRecordC, setters straight to SetValue. When a record is used again, Clear has to come before
 * the setters of the next setout, or names of the former one remain in the fields that it doesn't
 * write.
 */
#pragma once

#include "WP_ACS_TextRecord.h"

#include <initializer_list>

namespace WP::ACS {

/// Jobs that the results of a setout come from. The sample values of InitDefaults are for nobody's real record.
class DbHeaderAccessorBaseC : public TextRecordC<ODM::DbGenericResultAccessorC> {
public:
    explicit DbHeaderAccessorBaseC(ODM::DbGenericResultC* fields = nullptr) : TextRecordC(fields) {}

    const char* GetAccessorName() const override { return "RoadHeaderBase"; }
    void InitDefaults() override
    {
        SetDtmJobName(L"MyDTMJob");
        SetProjectName(L"MyProject");
        SetRoadJobName(L"MyRoadJob");
        SetTunnelJobName(L"MyTunnelJob");
        SetRailJobName(L"MyRailJob");
        SetCtrlJobName(L"MyCtrlJob");
    }

    // Each key has a held text of its own, so the names of two jobs can be used side by side; a
    // second call for the same job overwrites the first text.
    virtual const wchar_t* GetDtmJobName() const { return ReadText("_DTM_JobName"); }
    virtual void SetDtmJobName(const wchar_t* text) { SetValue("_DTM_JobName", text); }
    virtual const wchar_t* GetProjectName() const { return ReadText("_ProjectName"); }
    virtual void SetProjectName(const wchar_t* text) { SetValue("_ProjectName", text); }
    virtual const wchar_t* GetRoadJobName() const { return ReadText("_RoadJobName"); }
    virtual void SetRoadJobName(const wchar_t* text) { SetValue("_RoadJobName", text); }
    virtual const wchar_t* GetTunnelJobName() const { return ReadText("_TunnelJobName"); }
    virtual void SetTunnelJobName(const wchar_t* text) { SetValue("_TunnelJobName", text); }
    virtual const wchar_t* GetRailJobName() const { return ReadText("_RailJobName"); }
    virtual void SetRailJobName(const wchar_t* text) { SetValue("_RailJobName", text); }
    virtual const wchar_t* GetCtrlJobName() const { return ReadText("_CtrlJobName"); }
    virtual void SetCtrlJobName(const wchar_t* text) { SetValue("_CtrlJobName", text); }
};

/// The same with what was staked or checked.
class DbHeaderAccessorC : public DbHeaderAccessorBaseC {
public:
    explicit DbHeaderAccessorC(ODM::DbGenericResultC* fields = nullptr) : DbHeaderAccessorBaseC(fields) {}

    const char* GetAccessorName() const override { return "WPHeader"; }
    void InitDefaults() override
    {
        DbHeaderAccessorBaseC::InitDefaults();
        SetSetoutType("Stake Centerline");
        SetLayerName(L"MyLayer");
    }

    // Read as narrow text because it is written as such, unlike the names around it. The key is
    // _TaskType, not the method's name.
    virtual const char* GetSetoutType() const { return ReadNarrowText("_TaskType"); }
    virtual void SetSetoutType(const char* text) { SetValue("_TaskType", text); }
    virtual const wchar_t* GetLayerName() const { return ReadText("_LayerName"); }
    virtual void SetLayerName(const wchar_t* text) { SetValue("_LayerName", text); }

    /// One setout after the other uses the record, and none writes all of it.
    void Clear()
    {
        // The project name isn't listed, so it stays for the next setout.
        Remove({"_DTM_JobName", "_RoadJobName", "_TunnelJobName", "_RailJobName", "_CtrlJobName", "_TaskType",
                "_LayerName"});
    }

protected:
    void Remove(std::initializer_list<const char*> keys)
    {
        for (const char* key : keys) {
            // Needs a record: an accessor made with the default null must be given one first.
            GetResult()->RemoveField(key);
        }
    }
};

}  // namespace WP::ACS
