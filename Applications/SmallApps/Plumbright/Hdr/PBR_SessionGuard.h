#pragma once

#include "API_String.h"

namespace TBL {
class SurveyModelC;
}

namespace PBR {

class AppModel;
class Application;

/// Keeps enough of automatic measuring that the application can go on with it after the battery fell out.
class SessionGuard {
public:
    static SessionGuard& Instance();

    /// Offers to go on with an interrupted session.
    void SetApplication(Application* application);
    /// State 1 while automatic measuring runs, else 0.
    void Save(int state, const AppModel& model);
    /// The prism of the interrupted session with its height, and what its next point gets.
    void PutInForce(TBL::SurveyModelC& survey) const;
    void Close();  ///< a regular end: there is nothing to go on with
    /// An interrupted session waits for its job, or for the station, until automatic measuring starts anew.
    bool IsWaiting() const { return m_bIsRestoring; }
    int GetState() const { return m_values.m_uState; }

private:
    SessionGuard();
    void Load();
    bool Write();
    void Restore(Application& application);

    static constexpr double NOWHERE = -99999.0;

    struct ValuesT {
        bool m_bActive = false;  ///< false only after a regular end
        unsigned short m_uState = 0;
        StringC m_strReferenceId;
        double m_dX = NOWHERE;
        double m_dY = NOWHERE;
        double m_dZ = NOWHERE;
        int m_iReferenceKind = 0;
        int m_iReferenceRecord = -1;
        StringC m_strJob;  ///< empty in archives of earlier versions
        float m_fPrismHeight = 0.0F;
        StringC m_strPrism;
        StringC m_strPointId;  ///< empty in archives of earlier versions, too
        StringC m_strCode;

        template <class VisitT>
        bool Visit(VisitT visit)
        {
            return visit(m_bActive) && visit(m_uState) && visit(m_strReferenceId) && visit(m_dX) && visit(m_dY) &&
                   visit(m_dZ) && visit(m_iReferenceKind) && visit(m_iReferenceRecord) && visit(m_strJob) &&
                   visit(m_fPrismHeight) && visit(m_strPrism) && visit(m_strPointId) && visit(m_strCode);
        }
    };

    bool m_bIsRestoring = false;
    ValuesT m_values;
};

/// Whether a measuring screen begins measuring by itself. Not while an interrupted session waits.
bool IsAutomaticStored();
void StoreAutomatic(bool on);

}  // namespace PBR
