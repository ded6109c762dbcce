/*
 * Wraps the host's reflector line so that a choice can be kept apart from the instrument's
 * setting. Each line gets a survey model of its own, and showing and reading go through that
 * model's configuration, not through the text of the line.
 */
#include "FWT_ReflectorLine.h"

#include "ABL_CreateCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_ModelHandler.h"
#include "TBL_SurveyModel.h"

namespace FWT {
namespace {

TBL::SurveyModelC& GetSurveyModel(const GUI::ComboLineCtrlC& line)
{
    // Takes only lines with a survey model behind them, as CreateReflectorLine makes them; a model
    // of another type ends in std::bad_cast.
    return dynamic_cast<TBL::SurveyModelC&>(*dynamic_cast<const GUI::ModelHandlerC&>(line).GetModel());
}

}  // namespace

GUI::ComboLineCtrlC* CreateReflectorLine(int id, const StringC& label)
{
    auto* const model = new TBL::SurveyModelC;
    model->SetMeasConfig(model->GetMeasConfig(), true, false);
    auto* const line = static_cast<GUI::ComboLineCtrlC*>(ABL::CreateCtrl(ABL::SMC_TYP_Reflector, model));
    line->SetId(id);
    line->SetLabel(label);
    line->SetEmptyAllowed(true);  // the user's own reflectors have no text
    return line;
}

void ShowReflector(GUI::ComboLineCtrlC& line, const StringC& name)
{
    TPI::MeasDataC config;
    // Filled first, so that the reflector is the one thing that differs from the present
    // configuration.
    config.Get();
    config.SetReflector(name.c_str());
    GetSurveyModel(line).SetMeasConfig(config, true, true);
}

StringC GetReflector(const GUI::ComboLineCtrlC& line)
{
    return GetSurveyModel(line).GetMeasConfig().GetReflectorName();
}

}  // namespace FWT
