/*
 * Gives typed access to the header of a setout's results: six job names in the base class, and in
 * the derived one also the kind of setout and the layer. All of them are texts stored in the
 * record by key. Getters return pointers into m_texts, which both classes share, so a caller who
 * needs a text for longer than the accessor lives must copy it.
 */
#pragma once

#include "WP_ACS_HeldTexts.h"

namespace WP::ACS {

/// Jobs that the results of a setout come from. The sample values of InitDefaults are for nobody's real record.
class DbHeaderAccessorBaseC : public ODM::DbGenericResultAccessorC {
public:
    explicit DbHeaderAccessorBaseC(ODM::DbGenericResultC* fields = nullptr) : DbGenericResultAccessorC(fields) {}
    // Leaves m_texts to its initializer, which binds it to the new object and not to the one
    // copied from.
    DbHeaderAccessorBaseC(const DbHeaderAccessorBaseC& other) : DbGenericResultAccessorC(other) {}
    DbHeaderAccessorBaseC& operator=(const DbHeaderAccessorBaseC& other)
    {
        // Replaces the base part only; m_texts can't be assigned, as it holds a reference, and
        // needn't be, as it reads this object.
        DbGenericResultAccessorC::operator=(other);
        return *this;
    }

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

    virtual const wchar_t* GetDtmJobName() const { return m_texts.Get("_DTM_JobName"); }
    virtual void SetDtmJobName(const wchar_t* text) { SetValue("_DTM_JobName", text); }
    virtual const wchar_t* GetProjectName() const { return m_texts.Get("_ProjectName"); }
    virtual void SetProjectName(const wchar_t* text) { SetValue("_ProjectName", text); }
    virtual const wchar_t* GetRoadJobName() const { return m_texts.Get("_RoadJobName"); }
    virtual void SetRoadJobName(const wchar_t* text) { SetValue("_RoadJobName", text); }
    virtual const wchar_t* GetTunnelJobName() const { return m_texts.Get("_TunnelJobName"); }
    virtual void SetTunnelJobName(const wchar_t* text) { SetValue("_TunnelJobName", text); }
    virtual const wchar_t* GetRailJobName() const { return m_texts.Get("_RailJobName"); }
    virtual void SetRailJobName(const wchar_t* text) { SetValue("_RailJobName", text); }
    virtual const wchar_t* GetCtrlJobName() const { return m_texts.Get("_CtrlJobName"); }
    virtual void SetCtrlJobName(const wchar_t* text) { SetValue("_CtrlJobName", text); }

protected:
    // One entry per key: reading the road job's name leaves a pointer to the project's name valid,
    // but a second GetProjectName overwrites the first one's text.
    HeldTextsC m_texts{*this};
};

/// The same with what was staked or checked.
class DbHeaderAccessorC : public DbHeaderAccessorBaseC {
public:
    // Needs no copy operations of its own: the implicit ones call those of the base, which keep
    // m_texts bound to the right object.
    explicit DbHeaderAccessorC(ODM::DbGenericResultC* fields = nullptr) : DbHeaderAccessorBaseC(fields) {}

    const char* GetAccessorName() const override { return "WPHeader"; }
    void InitDefaults() override
    {
        // The override hides the base's version, so without this call the six job names would get
        // no defaults.
        DbHeaderAccessorBaseC::InitDefaults();
        SetSetoutType("Stake Centerline");
        SetLayerName(L"MyLayer");
    }

    // The one narrow text here. Its key is _TaskType, unlike the method's name, and getter and
    // setter must use the same key.
    virtual const char* GetSetoutType() const { return m_texts.GetNarrow("_TaskType"); }
    virtual void SetSetoutType(const char* text) { SetValue("_TaskType", text); }
    virtual const wchar_t* GetLayerName() const { return m_texts.Get("_LayerName"); }
    virtual void SetLayerName(const wchar_t* text) { SetValue("_LayerName", text); }
};

}  // namespace WP::ACS
