#pragma once

#include "GUI_Controller.h"
#include "OBS_Observer.h"

#include <optional>

namespace ABL {
class SurveyModelC;
}

namespace DCW {

class PipelineModelC;
struct BendSurveyT;

/// Which bend is going to be measured: a new one, one that was measured already, or a joint that was bent. Closes with
/// EC_KEY_CONT once the model has it.
class VELLOR_EXPORT BendItemIdControllerC : public GUI::ControllerC {
public:
    BendItemIdControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel);

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnF1Pressed() override;
    void OnF2Pressed() override;

private:
    enum ControllerIdT { CTL_FindItem = 1 };
    enum DialogIdT { DLG_BendItemId = 1 };
    enum LineT { LN_ItemId = 1 };

    PipelineModelC& GetPipelineModel() const;
    /// Nothing when the item can't be a bend or the user thinks better of it.
    std::optional<BendSurveyT> ChooseBend(const StringC& typedId) const;

    ABL::SurveyModelC* m_pSurveyModel;
    OBS::ObserverC m_annotationObserver;
};

}  // namespace DCW
