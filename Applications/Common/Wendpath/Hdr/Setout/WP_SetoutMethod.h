#pragma once

#include "GMP_Line.h"
#include "GMP_Triangle.h"
#include "GMP_Vector.h"
#include "GSV_GeospatialViewType.h"
#include "GUI_ModelHandler.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"
#include "RCL_Chainage.h"
#include "RCL_Collection.h"
#include "RCL_DropResult.h"
#include "RCL_Polyline3DInfo.h"
#include "RCL_Project3DResult.h"
#include "RCL_SectionNode.h"

#include <memory>
#include <optional>

namespace RCL {
class SectionEdgeC;
class StringlineC;
}  // namespace RCL

namespace WP {

class CogoPointStorerC;
class CogoUtilsC;
class ConfigContainerC;
class CrossSectionC;
class InfoPageConfigC;
class MenuConfigC;
class RoadStringlineC;
class SetoutDataI;
class SetoutModelC;
struct SelectedDesignT;

/// One kind of setout: turns the measured point of its setout model into chainage, offsets, heights and guidance on the
/// selected design. Derived classes hand in their setout model with SetModel.
class SetoutMethodI : public OBS::CommandC, public GUI::ModelHandlerC {
public:
    /// Notifications of the road model.
    enum RoadMessageT { RM_ResetAll = 5002, RM_Recalculate = 5005, RM_PassOn = 5006 };
    /// Answers of the section cuts.
    enum StatusT { WP_OK = 0, WP_NotPossible = 2 };

    using InfosT = RCL::CollectionC<GMP::RefCountPtrC<RCL::Polyline3DInfoI>>;
    using ProjectionsT = RCL::CollectionC<GMP::RefCountPtrC<RCL::Project3DResultC>>;
    using NodeT = GMP::RefCountPtrC<RCL::SectionNodeC>;

    SetoutMethodI();
    ~SetoutMethodI() override;
    SetoutMethodI(const SetoutMethodI&) = delete;
    SetoutMethodI& operator=(const SetoutMethodI&) = delete;

    /// The measured point on the design. What can't be computed is undefined afterwards.
    virtual void CalculateAll();
    /// 0 on success; here never.
    virtual int SetDefChainageToDefCoords() { return 12; }
    /// Forgets what was told to the user and what is known from the point before. Messages are on again.
    virtual void Init();
    /// The design at the defined chainage; 0 on success.
    virtual int CalculateDefinedPoint(bool dropCaches) = 0;
    virtual void OnRoadModelChanged(int message, int parameter);
    /// False unless this is the active kind of setout.
    virtual bool Activate();
    virtual void Deactivate();
    /// The way from the measured point to the one that counts; false when it is that point itself.
    virtual bool CalcVectoToApplyMeasCoord(const GMP::Point3DC&, GMP::VectorC&, RCL::DoubleC*, RCL::DoubleC*)
    {
        return false;
    }
    /// That of the current position; false, and undefined, unless it lies beside the line for chainages.
    virtual bool CalcDefaultDefChainage(RCL::ChainageC& chainage);
    /// Any point, into any model; no guidance, and the user is not asked.
    virtual void CalculateBasicPointResults(const GMP::Point3DC& point, SetoutModelC* model);
    virtual void CalculateAdditionalCLResults(const GMP::Point3DC&, SetoutModelC*) {}
    virtual SetoutDataI* GetCustomSetoutDataObject() { return nullptr; }
    // New ones for the caller.
    virtual CogoPointStorerC* CreateCogoPointStorer();
    virtual CogoUtilsC* GetCogoUtils();
    virtual void IgnoreMessages(const bool& ignore) { m_bIgnoreMessages = ignore; }
    bool IsIgnoreMessages() const { return m_bIgnoreMessages; }

    // Tell the user once what is wrong, until it is right again.
    virtual void HandleCutLayerResult();
    virtual void HandleProjToCtlResult(const GMP::RefCountPtrC<RCL::Project3DResultC>& projection);

    /// What only this kind of setout has.
    virtual void CalculateSpecificResults() = 0;
    virtual void ModifyPlot();
    /// The user may be asked about extensions of other lines than the centreline, too.
    virtual bool IsCheckLineExtensions() const;
    virtual void HandleChainageChange(RCL::ChainageC&, RCL::DoubleC&, const GMP::RefCountPtrC<RCL::Project3DResultC>&)
    {
    }
    virtual bool GetChainageAlongCentreline(RCL::ChainageC& chainage) const { return chainage.IsValid(); }

    SetoutModelC* GetSetoutModel() const;
    int GetSetoutType() const;  ///< 0 without an information page
    InfoPageConfigC* GetInfoPageConfig() const { return m_pInfoPage.get(); }
    const MenuConfigC* GetExtraMenuConfig() const { return m_pExtraMenu.get(); }

    void SetActiveViewType(GSV::GeospatialViewTypeT type);
    bool IsCrossSectionViewActive() const { return m_eViewType == GSV::VT_CrossSection; }

    /// Elements of the centreline at the measured point.
    const InfosT& GetPolyline3DInfoCollection() const { return m_infos; }
    void InvalidatePolyline3DInfo();
    /// The part of the centreline that is meant where it comes by more than once, by its distance; undefined for the
    /// nearest. A defined chainage goes first.
    void SetMeantPlace(const RCL::DoubleC& distance) { m_meantPlace = distance; }
    /// Leaves one of several projections; gives how many are left.
    unsigned GetClosestProjectResult(InfosT& infos, ProjectionsT& projections, const RCL::DoubleC* reference) const;

    void OnManualHeightChanged();
    /// The user decides anew whether lines go on beyond their ends.
    void ForgetExtensions() { m_iExtensions = 0; }

    /// Settings that staking a single point changes; of several backups the first one counts.
    void BackupSettingsOnStakePoint();
    void RestoreSettingsExitStakePoint();
    bool IsSinglePointStaked() const { return m_backup.has_value(); }
    /// Counts as if the user had typed it, as long as this point is staked.
    void SetSinglePointHeight(double height);

    /// The user types the height to stake, or a single point brings its own.
    static bool IsManualHeightUsed(const ConfigContainerC& configs);

protected:
    // Take it.
    void SetInfoPageConfig(InfoPageConfigC* config);
    void SetExtraMenuConfig(MenuConfigC* config);

    InfosT& GetPolyline3DInfoCollection() { return m_infos; }
    const RCL::DoubleC& GetMeantPlace() const { return m_meantPlace; }
    /// The foot on the line that counts, of several that nearest to the reference distance; without any a result in
    /// which all is undefined. `infos` then holds its elements.
    static GMP::RefCountPtrC<RCL::Project3DResultC> ProjectOnLine(const RCL::StringlineC& line,
                                                                  const GMP::Point3DC& point, InfosT& infos,
                                                                  const RCL::DoubleC* reference = nullptr);

    /// Writes both shifts of the design at the chainage; false when one is undefined.
    virtual bool CalcShifts(const RCL::ChainageC& chainage) const;
    void HandleShiftResult(bool isShifted);

    /// Undefined while none is used or typed: the design counts.
    RCL::DoubleC GetManualHeight(const ConfigContainerC& configs) const;
    /// To stake there: the one that the user has typed, else that of a terrain model, undefined beside it. None while
    /// the design counts.
    std::optional<RCL::DoubleC> GetHeightInsteadOfDesign(const GMP::Point3DC& point,
                                                         const ConfigContainerC& configs) const;
    bool CalcHeightOnManualDtm() const;
    bool CalcHeightOn2ndDtm() const;

    // Road limits: the outermost nodes of the design within the working corridor.
    int CalcRoadLimits();
    void SetRoadLimits(const NodeT& left, const NodeT& right) { m_pLeftLimit = left, m_pRightLimit = right; }
    int IsMeasuredPosWithinRoadLimits(bool& inside) const;
    int IsPointWithinRoadLimits(const GMP::Point3DC& point, bool& within) const;
    int IsPointWithinRoadLeftLimit(const GMP::Point3DC& point, bool& within) const;
    int IsPointWithinRoadRightLimit(const GMP::Point3DC& point, bool& within) const;
    int GetCrossSectionRoadBorders(GMP::LineC& line) const;
    /// Shortens the segment to the part between the limits; its ends in the section and in the job.
    int TrimOutsideLimitPart(GMP::Point3DC& first, GMP::Point3DC& second, const GMP::Point3DC& firstInJob,
                             const GMP::Point3DC& secondInJob) const;

    // Terrain and drawings in the cross section. `normal` starts on the centreline and points to the right.
    bool CutTriangle(const GMP::TriangleC& triangle, const GMP::LineC& line, bool trim,
                     GMP::RefCountPtrC<RCL::SectionEdgeC>& edge) const;
    void CutCurrentTriangle(const GMP::LineC& line, CrossSectionC* section) const;
    int CreateEdges(const GMP::LineC& normal, CrossSectionC* section, bool fromMesh) const;
    int CreateEdgesFromDTMCuts(const GMP::LineC& normal, CrossSectionC* section) const;
    int CreateEdgesFromCadMeshCuts(const GMP::LineC& normal, CrossSectionC* section) const;
    int CreatePointsFromCadLineCuts(const GMP::LineC& normal, CrossSectionC* section) const;

private:
    struct StakeSettingsT {
        bool m_bApplyDefinedOffset = false;
        RCL::DoubleC m_height;       ///< that the user had typed
        RCL::DoubleC m_pointHeight;  ///< that of the single point, when it is staked, too
    };

    bool CalculateOnCentreline(SetoutModelC& model, const ConfigContainerC& configs);
    GMP::RefCountPtrC<RCL::Project3DResultC> ProjectOnCentreline(const GMP::Point3DC& point,
                                                                 const RoadStringlineC& centreline,
                                                                 const RCL::DoubleC& reference);
    void CutBesidePoint(const SelectedDesignT& design, const GMP::LineC& offsetLine, const RCL::ChainageC& chainage,
                        GMP::RefCountPtrC<RCL::Project3DResultC>& projection);
    GMP::RefCountPtrC<RCL::Project3DResultC> ProjectAlongDefinedDirection(const GMP::Point3DC& point,
                                                                          const RCL::StringlineC& centreline,
                                                                          const RCL::DoubleC& reference);
    RCL::DoubleC GetOffsetDirection(const RCL::DoubleC& reference, int setoutType, const RCL::DoubleC& direction) const;
    void ClearAllModelValues();

    GMP::RefCountPtrC<RCL::Project3DResultC> ProjectPointToSecondLine(const GMP::Point3DC& point);
    void CheckLineExtensionResults(RoadStringlineC* centreline, GMP::RefCountPtrC<RCL::Project3DResultC>& result,
                                   RoadStringlineC* secondLine, RoadStringlineC* workingLine);
    void UpdateExtendStatus(RoadStringlineC* line, RCL::ExtStatusT horizontal, RCL::ExtStatusT vertical) const;
    bool CalcHeightOnDtm(const GMP::Point3DC& point, RCL::DropResultC& result, unsigned short index) const;
    /// On the terrain model that takes the place of the design, and is shifted as that would be.
    std::optional<RCL::DropResultC> DropOnDesignDtm(const GMP::Point3DC& point, const ConfigContainerC& configs) const;
    void CalculateBasicDtmHeights(const GMP::Point3DC& point, SetoutModelC& model,
                                  const ConfigContainerC& configs) const;
    void Recalculate();

    std::unique_ptr<InfoPageConfigC> m_pInfoPage;
    std::unique_ptr<MenuConfigC> m_pExtraMenu;
    OBS::ObserverC m_roadModelObserver;
    bool m_bCorridorMessageShown = false;
    bool m_bCutLayerMessageShown = false;
    bool m_bShiftMessageShown = false;
    bool m_bIgnoreMessages = false;
    RCL::DoubleC m_meantPlace;
    InfosT m_infos;
    InfosT m_secondLineInfos;
    NodeT m_pLeftLimit;
    NodeT m_pRightLimit;
    std::optional<StakeSettingsT> m_backup;
    GSV::GeospatialViewTypeT m_eViewType = GSV::VT_Plan;
    /// Extensions of lines that the user accepts: bit 0 horizontal, bit 1 vertical ones.
    int m_iExtensions = 0;
};

}  // namespace WP
