#pragma once

#include "GUI_ModelHandler.h"
#include "OCL_ConfigModel.h"
#include "OCL_Rod.h"
#include "ODM_DbApplication.h"
#include "TBL_SurveyModel.h"

#include <optional>
#include <vector>

namespace OCL {

/// A rod that lies with one end on the hidden point. The reflector rod touches it at point 1 and at its far end.
struct AuxiliaryRodC {
    double m_dLength = 1.0;
    double m_dToPoint1 = 0.3;  ///< from the hidden point

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_dLength) && visit(m_dToPoint1);
    }
    void Load();  ///< as stored last
    bool Store() const;
};

/// What the screens of the application share: the rods of one hidden point, in the order measured.
class OCLModelC : public TBL::SurveyModelC {
public:
    enum ModeT { MD_HiddenPoint = 1, MD_AuxiliaryRod = 2 };
    enum NotificationT { NF_Reset = 5003, NF_Points = 5004 };

    explicit OCLModelC(ConfigModelC* config);
    ~OCLModelC() override;

    ConfigModelC& GetConfig() const { return static_cast<ConfigModelC&>(*m_config.GetModel()); }
    const ConfigModelC::SettingsT& GetSettings() const { return GetConfig().m_settings; }
    OBS::SubjectC* GetRodSubject() { return &m_subject; }

    int GetMode() const { return m_iMode; }
    void SetMode(int mode) { m_iMode = m_iChosenMode = mode; }
    /// The settings may have given up the auxiliary rod, or taken it back. What was begun is finished as it was.
    void UpdateMode();

    const std::vector<RodC>& GetRods() const { return m_rods; }
    const RodC& GetAuxRod() const { return m_auxRod; }
    const RodC& GetCurrentRod() const { return m_rods.back(); }
    /// The one whose tip is the hidden point.
    const RodC& GetResultRod() const { return m_iMode == MD_AuxiliaryRod ? m_auxRod : m_rods.back(); }

    /// One rod whose first reflector is to be measured.
    /// @param firstId its id; when empty, it goes on from the last one
    void ResetRods(const StringC& firstId = {});
    /// A code that was typed for a reflector is the hidden point's.
    void TakeOverCode();
    /// The current reflector gets what the instrument measured last.
    void TakeOverMeasurement();
    /// As it goes into the job.
    SDI::CoordinatePointC GetPlaceInJob(const RodPointC& point) const;
    void SetStored(const ODM::DbTechnicalPointRefC& point);
    /// False when the last reflector of the last rod is measured.
    bool GoToNextReflector();
    /// The one that waits to be measured, when the settings have fewer by now. False when it is needed.
    bool DropSurplusReflector();
    /// Takes the reflector measured last out of the job, to be measured again. False when none is left.
    bool StepBack();
    /// Those of these rods that have taken this id, which the user wants for the hidden point.
    std::vector<ODM::DbTechnicalPointRefC> FindReflectors(const StringC& id) const;
    /// Deletes the measured reflectors from the job, inside the caller's transaction.
    void DelAuxPointsFromDatabase() const;
    /// Another length was typed than the rod had at the first place of the auxiliary one, and nobody has said why.
    bool IsLengthOpen() const;
    /// It is a correction, which counts for both places, or the rod was made longer or shorter in between.
    void SetLengthAnswer(bool isCorrection);
    /// The tips of the rods from what is measured so far.
    void Calculate();
    /// Redraws what shows the rods.
    void NotifyPoints() { m_subject.Notify(NF_Points); }

    AuxiliaryRodC m_auxiliaryRod;
    /// To which the points of one hidden point belong; null until the first is stored.
    ODM::DbApplicationRefC m_source;
    StringC m_strPresetCode;    ///< for the next hidden point
    bool m_bCodeTyped = false;  ///< it was, while this one's reflectors were measured

private:
    void TakeLengths();  ///< from the settings

    GUI::ModelHandlerC m_config;
    OBS::SubjectC m_subject;
    int m_iMode = MD_HiddenPoint;
    int m_iChosenMode = MD_HiddenPoint;  ///< holds as long as the settings have an auxiliary rod
    bool m_bHasHeights = true;           ///< or the station has none, and those of the rod begin at its foot
    std::vector<RodC> m_rods;
    std::optional<double> m_firstLength;  ///< of a rod that was made longer or shorter between its two places
    RodC m_auxRod;
};

}  // namespace OCL
