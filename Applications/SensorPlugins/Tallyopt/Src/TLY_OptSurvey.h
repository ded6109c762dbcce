#pragma once

#include "API_HostTexts.h"
#include "GUI_Message.h"
#include "TLY_OptMeasuring.h"

#include <utility>

namespace TLY::OPT {

/// Measures the points of items with the total station.
class OptSurveyControllerC : public OptMeasuringC<SurveyControllerC> {
public:
    explicit OptSurveyControllerC(InventoryModelC* model = nullptr, const ABL::AppConfigModelC* config = nullptr)
        : OptMeasuringC(model, config)
    {
    }

    void OnControllerActivated() override
    {
        OptMeasuringC::OnControllerActivated();
        const bool isFirst = !std::exchange(m_bOpened, true);
        if (isFirst && GetSurveyModel()->GetMeasConfig().GetReflectorHeight() == 0.0F) {
            GUI::ShowInfoText(StringC(0, HT_NoPrismHeight));  // a forgotten rod shows in no item
        }
    }

private:
    bool m_bOpened = false;
};

}  // namespace TLY::OPT
