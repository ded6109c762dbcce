#pragma once

#include "DCW_Cover.h"
#include "DCW_Records.h"
#include "DCW_Roles.h"
#include "GUI_ModelHandler.h"
#include "ODM_DbFeature.h"
#include "TLY_Model.h"

#include <memory>

namespace GTK {
class GtkModelC;
}

namespace DCW {

class ConfigModelC;
class WeldListIteratorC;
class WeldRowDataC;
struct ConfigModelDataC;

/// The menu offers the first three.
enum TYPE_PipelineMainTasksT {
    PMT_Survey = 1,
    PMT_Items = 2,
    PMT_WeldMapping = 3,
    PMT_StakeToLine = 4,
    PMT_Intersection = 5,
};

/// With the terrain model there is none: it tells where the ground is, not the pipe.
enum DesignHeightSourceT { DHS_Line = 1, DHS_UserEntered = 2, DHS_StartPoint = 3, DHS_TerrainModel = 4 };

/// What the surveyor has seen between two welds: the joint between them has another length. Metres.
struct JointCorrectionT {
    StringC m_strItemId;
    double m_dLength;
};

/// A bend while its points are measured.
struct BendSurveyT {
    StringC m_strItemId;
    int m_iRole = CMI_FIELD_BEND;
    bool m_bSeveralPoints = true;  ///< else the next one stands for the whole bend
    bool m_bAgain = false;         ///< it has points already, which the new ones replace
    bool m_bItemOpen = false;      ///< the screen asks for the bend itself, not for one of its points
    ODM::DbTechnicalPointRefC m_formerItem = {};  ///< of a bend that is measured again
    std::vector<ODM::DbTechnicalPointRefC> m_points;
};

/// What all screens of the pipeline share beside the inventory.
class VELLOR_EXPORT PipelineModelC : public TLY::InventoryModelC {
public:
    PipelineModelC();
    ~PipelineModelC() override;

    GTK::GtkModelC& GetGtkModel() const;
    void SetConfigModel(ConfigModelC* config);  ///< of the sensor in use
    const ConfigModelDataC& GetSettings() const;

    StringC GetCoverReference() const;  ///< as the settings call it

    TYPE_PipelineMainTasksT GetPipelineMainTask() const { return m_eMainTask; }
    void SetPipelineMainTask(TYPE_PipelineMainTasksT task);

    std::vector<StringC> GetOwnColumns() const override;  ///< chainage, offset and height difference

    int GetExportUnit() const override;  ///< inventory data has its own

    int GetFirstNote() const override { return 1; }  ///< behind the place on the line

    /// Of the item measured last: joints and PUPs come in on the way, and bends have ids of their own. At the same
    /// place of the one stored there last, unless it was cut off a joint.
    StringC GetLastItemId() const override;

    /// What the user's codes call it; empty for none.
    StringC GetRoleName(RoleT role) const;
    bool HasRole(RoleT role) const { return !GetRoleName(role).IsEmpty(); }
    bool IsRole(const StringC& name, RoleT role) const { return !name.IsEmpty() && name == GetRoleName(role); }
    bool IsBend(const StringC& code) const;
    StringC GetLengthAttribute(const StringC& code) const;  ///< the one that is a length; empty for none
    bool IsJointOrPup(const StringC& code) const { return IsRole(code, CMI_JOINT) || IsRole(code, CMI_PUP); }
    /// A PUP can be told by its length. The user reads why not.
    bool IsPupCodeHasJointLength() const;

    bool ValidateCodeMapping() override;
    std::vector<StringC> ReadItemValues(const StringC& itemData, const TLY::CodeC& code) const override;
    StringC GetDataValue(const ODM::DbCodeInstanceRefC& item,
                         const ODM::DbCodeAttributeInstanceRefC& value) const override;
    void ResetRowDataDescription(unsigned pointNumber) override;
    bool CheckDuplicatePointID(const StringC& pointId) override;

    /// When it was measured; nothing when that isn't known.
    std::optional<double> GetDepthOfCover(const ODM::DbTechnicalPointRefC& point) const;

    int m_eDataFileUnit;  ///< of lengths in the inventory data, GMAT::LengthUnitT: the file doesn't name it

    // The reference line
    ODM::DbFeatureRefC m_refReferenceLine;  ///< null for none
    bool m_bLineMissed = false;             ///< goes on without the last line, which the control job doesn't have
    int m_eDesignHeightSource = DHS_Line;
    std::optional<double> m_userDesignHeight;
    StringC m_strHeightUse;  ///< what it was typed for: job, control job and line

    // The position that is being measured
    CoverReferenceC m_oCoverReference;
    std::optional<GroundT> m_ground;  ///< under which it lies
    LineResultsT m_lineResults;

    // The item at hand
    std::optional<BendSurveyT> m_bend;
    bool m_bPupStored = false;  ///< since somebody has asked

    // Of the export
    bool m_bExportChainage = false;
    bool m_bExportJointAhead = false;

    WeldListIteratorC* m_pWeldListIter = nullptr;  ///< belongs to the screen that made it, which clears it at its end

    /// The welds of the last list, for the next one while nothing changes in the job: reading thousands takes seconds.
    struct KnownWeldsT {
        unsigned m_uRevision = 0;
        std::vector<std::shared_ptr<WeldRowDataC>> m_stored;
    } m_knownWelds;

    unsigned m_uCoversRevision = 0;  ///< of the job when its depths of cover were compared with the heights

private:
    bool IsItem(const ODM::DbTechnicalPointRefC& measured) const override;
    bool ValidateAttribute(RoleT attribute, RoleT code) const;

    GUI::ModelHandlerC m_gtkModel;
    GUI::ModelHandlerC m_configModel;
    TYPE_PipelineMainTasksT m_eMainTask = PMT_Survey;
};

/// The item at hand was stored at the place of another point: it keeps what is known of the place.
VELLOR_EXPORT void KeepPlace(const PipelineModelC& model);

}  // namespace DCW
