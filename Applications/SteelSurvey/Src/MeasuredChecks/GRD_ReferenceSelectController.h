#pragma once

#include "GRD_SelectController.h"

namespace GRD {

/// Choice of what points are compared with: columns, or a line or area of a job. The measurement job remembers it.
class ReferenceSelectController : public SelectController {
public:
    /// An item of the model and its key among the settings.
    using SettingT = std::pair<int, const char*>;

    void OnInitController() override;
    void OnCtrlEvent(int event, int ctrlId) override;
    void OnUserEvent(int event, int ctrlId) override;
    void OnF5Pressed() override;
    void UpdateFunctionKeys() override;

protected:
    explicit ReferenceSelectController(std::vector<SettingT> settings) : m_settings(std::move(settings)) {}

    /// After the pages and before the column fields, which offer all points of the jobs.
    /// @param jobs at least one; whose lines or areas are offered
    void AddReferenceCtrls(const GSV::JobVecT& jobs, FeatureKindT kind);
    void SaveSettings();

private:
    void LoadSettings();
    void ShowFields();
    void TellNothingToTake();

    std::vector<SettingT> m_settings;
    GSV::JobVecT m_jobs;
    FeatureKindT m_kind = FK_Line;
    ABL::DataManagementFeatureCtrlC* m_pFeatures = nullptr;  ///< held by its page
};

}  // namespace GRD
