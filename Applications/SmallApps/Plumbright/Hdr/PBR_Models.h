#pragma once

#include "GUI_ModelHandler.h"
#include "PBR_ConfigModel.h"
#include "PBR_Deviation.h"
#include "PBR_ResultLog.h"
#include "TBL_SurveyModel.h"

namespace PBR {

/// What the screens of the application share: the reference point, the last result, the log.
class AppModel : public GUI::ModelC {
public:
    AppModel();
    ~AppModel() override;

    AppConfigModel* GetConfigModel() const { return static_cast<AppConfigModel*>(m_config.GetModel()); }
    void SetConfigModel(AppConfigModel* model);
    const AppConfigModel::SettingsT& GetSettings() const { return GetConfigModel()->m_settings; }
    TBL::SurveyModelC* GetSurveyModel() const { return static_cast<TBL::SurveyModelC*>(m_survey.GetModel()); }

    const StringC& GetReferenceId() const { return m_strReferenceId; }
    const SDI::PositionC& GetReferencePosition() const { return m_referencePosition; }
    void SetReference(const StringC& id, const SDI::PositionC& position);  ///< drops the result
    /// 0 station or point of the measurement job, 1 point of other jobs; record id -1 for the station.
    void SetReferenceKind(int kind, int recordId) { m_iReferenceKind = kind, m_iReferenceRecord = recordId; }
    int GetReferenceKind() const { return m_iReferenceKind; }
    int GetReferenceRecordId() const { return m_iReferenceRecord; }

    const PrismCalcResult& GetResult() const { return m_result; }
    void ResetResult() { m_result.Reset(); }
    bool HasResult() const { return m_result.IsPresent(); }
    void CalculateDeviation(int faceKind = 0);  ///< from the newest measurement; 0 keeps its face
    bool IsCalculationMeasValid() const;        ///< within the tolerance, or none is checked

    double GetNextMeasTime() const { return m_dNextMeasTime; }
    void SetNextMeasTime(double dateTime) { m_dNextMeasTime = dateTime; }

    ResultLog& GetLog() { return m_log; }
    StringC GetRow(const PrismCalcResult& result) const;  ///< for the log and for whoever listens at the port
    void SendResult(const PrismCalcResult& result) const;

private:
    GUI::ModelHandlerC m_config;
    GUI::ModelHandlerC m_survey;
    StringC m_strReferenceId;
    SDI::PositionC m_referencePosition;
    int m_iReferenceKind = 0;
    int m_iReferenceRecord = -1;
    PrismCalcResult m_result;
    double m_dNextMeasTime = 0.0;  ///< date-time; -1 while automatic measuring is off
    ResultLog m_log;
};

}  // namespace PBR
