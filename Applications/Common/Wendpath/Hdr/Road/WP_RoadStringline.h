#pragma once

#include "RCL_Stringline.h"
#include "WP_ElementIdentity.h"

namespace RCL {
class SectionNodeC;
}

namespace WP {

/// A line of a road: knows its job, and what the user decided about positions beyond its ends.
class RoadStringlineC : public RCL::StringlineC {
public:
    RoadStringlineC() = default;
    /// The user is asked again about a copy.
    RoadStringlineC(const RoadStringlineC& other);
    RoadStringlineC& operator=(const RoadStringlineC&) = default;

    StringlineSourceT GetSourceData() const { return m_eSource; }
    ODM::DbDatabaseC* GetSourceDatabase() const { return m_pJob; }
    void SetSourceData(StringlineSourceT source, ODM::DbDatabaseC* job)
    {
        m_eSource = source;
        m_pJob = job;
    }

    // Where the line counts beyond its own ends: EXT_BeforeStart or EXT_BeyondEnd once the user has accepted it.
    RCL::ExtStatusT GetHorizExtStatus() const { return m_horizontal.m_eStatus; }
    RCL::ExtStatusT GetVertExtStatus() const { return m_vertical.m_eStatus; }
    bool HasHorizExtStatusChanged(RCL::ExtStatusT status) const { return m_horizontal.IsNew(status); }
    bool HasVertExtStatusChanged(RCL::ExtStatusT status) const { return m_vertical.IsNew(status); }
    void ExtendLine(RCL::ExtStatusT horizontal, RCL::ExtStatusT vertical);
    void DeactivateExtStatus();
    /// The user is asked anew.
    void UseExtensions(bool use) override;
    // False only when first asked for a position off the line: the caller then puts the question.
    bool HasHorizExtensionQuestionBeenAsked(RCL::ExtStatusT status) { return m_horizontal.TakeQuestion(status); }
    bool HasVertExtensionQuestionBeenAsked(RCL::ExtStatusT status) { return m_vertical.TakeQuestion(status); }

    /// Forgets where it was cut last.
    void InvalidatePolyline3DInfo() { m_infos.Clear(); }
    /// False also when the job refuses it.
    bool StoreChainageShift() override;

    /// Makes undefined what the line does not have there: values in gaps, and beyond ends that are not extended. Tells
    /// the user of gaps.
    void HandleProjPtExtStatus(GMP::RefCountPtrC<RCL::Project3DResultC>& result, bool ignoreMessages = false);
    /// Null only for an empty cutting line. A line that is not met on itself has a node of usage 0; whether and where
    /// it was met tells WP::HasStringlineCutFailed.
    /// @param centreline where the cutting line starts; null for this line
    void CutStringline(const GMP::LineC& cuttingLine, GMP::RefCountPtrC<RCL::SectionNodeC>& node, bool useCache,
                       const RCL::StringlineC* centreline = nullptr);

private:
    struct ExtensionT {
        RCL::ExtStatusT m_eStatus = RCL::EXT_None;
        RCL::ExtStatusT m_eReported = RCL::EXT_None;
        bool m_bAsked = false;

        bool IsNew(RCL::ExtStatusT status) const { return status != m_eStatus && status != m_eReported; }
        bool TakeQuestion(RCL::ExtStatusT status);
        bool IsReportDue(RCL::ExtStatusT status, bool continuous) const;
        bool HoldsAt(RCL::ExtStatusT status) const;
    };

    void ReportGap(RCL::ExtStatusT horizontal, RCL::ExtStatusT vertical);

    RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>> m_infos;  ///< where the next search starts
    ExtensionT m_horizontal;
    ExtensionT m_vertical;
    StringlineSourceT m_eSource = SD_RoadJob;
    ODM::DbDatabaseC* m_pJob = nullptr;
};

/// The line was not met on itself.
bool HasStringlineCutFailed(const GMP::RefCountPtrC<RCL::SectionNodeC>& node, bool checkVertical);
/// An extension counts, too, when the user has accepted it on this line.
bool HasStringlineCutFailedIncludingExtensions(const GMP::RefCountPtrC<RCL::SectionNodeC>& node,
                                               RoadStringlineC* stringline, bool checkVertical);

}  // namespace WP
