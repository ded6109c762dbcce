#pragma once

#include "GMP_SpatialReference.h"
#include "GUI_Model.h"
#include "OBS_Subject.h"
#include "ODM_DbApplication.h"
#include "WP_CrossSection.h"
#include "WP_SetoutData.h"
#include "WP_SetoutItem.h"

#include <memory>
#include <vector>

namespace ODM {
class DbPointResultRefC;
}

namespace WP {

namespace ACS {
class DbHeaderAccessorC;
class DbPointsAccessorC;
}  // namespace ACS

/// The values of a running setout, by item. Methods write them and then notify (5001, 0); screens, results and guidance
/// read them.
class SetoutModelC : public GUI::ModelC {
public:
    enum NotificationT { SM_AllChanged = 5001 };

    SetoutModelC() = default;
    SetoutModelC(const SetoutModelC&) = delete;
    SetoutModelC& operator=(const SetoutModelC&) = delete;

    virtual bool StorePointResult(const ODM::DbPointResultRefC& result) = 0;
    virtual bool StoreApplSettings() = 0;
    /// Warns the user; true when he then refuses the point.
    virtual bool IsOutOfTolerance() const;
    /// Of what the user is warned of when he stores: the limit on that side, on the ground. Undefined for other values.
    double GetLimit(int item) const;
    virtual unsigned GetCfgArchiveKey() const { return 26; }
    virtual unsigned GetCfgArchiveVersionNo() const { return 1; }
    virtual bool LoadCfgSetData();
    virtual bool StoreCfgSetData();
    virtual bool IsStoreModifiedCoordinates() const { return true; }

    // An item that no block holds is reported, but for a chainage that is read; it reads as undefined, empty, 0 or
    // false.
    RCL::ChainageC GetChainage(int id) const;
    void SetChainage(int id, const RCL::ChainageC& value);
    RCL::DoubleC GetDouble(int id) const;
    void SetDouble(int id, const RCL::DoubleC& value);
    /// What the user has typed, also while it doesn't count; undefined without such an item.
    RCL::DoubleC GetTypedDouble(int id) const;
    int GetLong(int id) const;
    void SetLong(int id, int value);
    bool GetBool(int id) const;
    void SetBool(int id, bool value);
    StringC GetStr(int id) const;
    void SetStr(int id, const StringC& value);
    GMP::LineC GetLine(int id) const;
    void SetLine(int id, const GMP::LineC& value);
    GMP::Point3DC GetPt3D(int id) const;
    void SetPt3D(int id, const GMP::Point3DC& value);
    SetoutDataI::IntersectionsT GetInt3DCollection(int id) const;
    void SetInt3DCollection(int id, const SetoutDataI::IntersectionsT& value);
    void InitValue(int id);
    /// All blocks for 0, else the first of this type.
    void InitSetoutData(int type);

    /// Offsets don't run at right angles to the line. The switch is the user's own and outlives the task: it doesn't
    /// count where there is none.
    bool IsOffsetSkew() const;
    bool GetDtmActive() const { return m_bDtm; }
    void SetDtmActive(bool active) { m_bDtm = active; }
    bool Get2ndDtmActive() const { return m_b2ndDtm; }
    void Set2ndDtmActive(bool active) { m_b2ndDtm = active; }
    bool IsOrientationReverse() const { return m_bReverse; }
    void SetOrientationReverse(bool reverse) { m_bReverse = reverse; }
    bool WasOutsideDtm() const { return m_bOutsideDtm; }
    void SetOutsideDtm(bool outside) { m_bOutsideDtm = outside; }

    OBS::SubjectC* GetSubject() { return &m_subject; }
    void SetDbApplication(const ODM::DbApplicationRefC& application) { m_application = application; }
    const ODM::DbApplicationRefC& GetDbApplication() const { return m_application; }
    GMP::RefCountPtrC<GMP::SpatialReferenceC> GetCurrentPosSpatialReference() const { return m_pReference; }
    void SetCurrentPosSpatialReference(GMP::RefCountPtrC<GMP::SpatialReferenceC> reference)
    {
        m_pReference = reference;
    }

    // Of the measuring application; 0 without one.
    float GetTargetHeight() const;
    float GetVerticalOffset() const;

    /// The design at the current chainage, a section for each layer.
    RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>>* GetSectionCollection() { return &m_sections; }
    /// That of the selected layer.
    GMP::RefCountPtrC<CrossSectionC> GetSection() const;
    /// Adds the point to stake.
    void FillPlotCrossSection();

    /// Where the defined point lies, in the orientation that the user has chosen.
    void CalcGuidanceValues();

protected:
    static constexpr std::size_t MAX_DATA_COUNT = 20;

    /// Takes it. Of several blocks with the same item the first one answers.
    void AddSetoutData(SetoutDataI* data);

    /// One text for each limit that is exceeded. False when nothing could be checked.
    virtual bool CheckTolerance(StringC& text1, StringC& text2, StringC& text3) const;
    /// Writes what is staked or checked.
    virtual void StoreSetoutType(ACS::DbHeaderAccessorC& header) const = 0;

    // The part of the results that all setouts share. Inside the caller's transaction.
    bool StoreCommonPointResult(ACS::DbPointsAccessorC& record) const;
    bool StoreCommonApplSettings(ACS::DbHeaderAccessorC& header) const;
    // False without a point or after a database error.
    bool Store2ndDtmPointResult(const ODM::DbPointResultRefC& result) const;
    bool Store2ndLinePointResult(const ODM::DbPointResultRefC& result) const;

private:
    double GetLimitFromDesign(int item, int checkedItem) const;

    std::vector<std::unique_ptr<SetoutDataI>> m_data;
    bool m_bDtm = false;
    bool m_b2ndDtm = false;
    bool m_bReverse = false;
    bool m_bOutsideDtm = false;
    RCL::CollectionC<GMP::RefCountPtrC<CrossSectionC>> m_sections;
    OBS::SubjectC m_subject;
    ODM::DbApplicationRefC m_application;
    GMP::RefCountPtrC<GMP::SpatialReferenceC> m_pReference;
};

}  // namespace WP
