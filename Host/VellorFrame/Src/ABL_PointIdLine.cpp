/*
 * Shows the point id of a model and writes an entered one back. Input reaches the model when
 * EV_Entered is raised, and the model's notifications come back through ShowPointId, which also
 * unlocks the line for an individual id.
 */
#include "ABL_PointIdLine.h"

#include "ABL_PointIdModel.h"
#include "API_HostTexts.h"
#include "GUI_EditStringCtrl.h"

namespace ABL {

class PointIdLineC::InputC : public GUI::EditStringCtrlC {
public:
    explicit InputC(GUI::ModelHandlerC& handler) : m_handler(handler) {}

    void RaiseEvent(int code) override
    {
        auto* model = dynamic_cast<PointIdModelC*>(m_handler.GetModel());
        if (code == GUI::EV_Entered && model != nullptr) {
            StringC id = GetString();
            id.Trim();  // keyboards on the screen add a blank to each word
            // The model gets the id before the base class deals with the event. Without a model
            // the text stays in the input alone.
            model->SetPointId(id);
        }
        EditStringCtrlC::RaiseEvent(code);
    }

private:
    GUI::ModelHandlerC& m_handler;
};

PointIdLineC::PointIdLineC()
    : ComboLineCtrlC(HT_PointId, StringC(0, HT_PointId), IC_String),
      m_modelObserver([this](int, int) { ShowPointId(); })
{
    auto* input = new InputC(*this);
    input->SetCharsCountMax(ODM::DbAbstractPointC::MAX_POINT_ID_SIZE);
    input->SetAllowedCharsDef(GUI::AC_PointId);
    SetInputCtrl(input, IC_String);
}

bool PointIdLineC::SetModel(GUI::ModelC* model)
{
    auto* pointIds = dynamic_cast<PointIdModelC*>(model);
    // Another type of model is refused without any change, while null takes the model away.
    if (model != nullptr && pointIds == nullptr) {
        return false;
    }
    m_modelObserver.Detach();
    ModelHandlerC::SetModel(model);
    if (pointIds != nullptr) {
        m_modelObserver.Attach(pointIds->GetSubject());
    }
    ShowPointId();
    return true;
}

void PointIdLineC::Refresh()
{
    ShowPointId();
    ComboLineCtrlC::Refresh();
}

void PointIdLineC::ShowPointId()
{
    const auto* model = dynamic_cast<const PointIdModelC*>(GetModel());
    if (model == nullptr) {
        return;
    }
    // An equal text is not set again, which leaves the input alone when the notification stems
    // from it.
    if (GetStringInputCtrl()->GetString() != model->GetPointId()) {
        SetText(model->GetPointId());
    }
    // Pages lock the line while the ids run by themselves.
    if (model->IsIndividualId() && !m_bIndividual) {
        // Only the change to an individual id unlocks the line. If a page locks it afterwards,
        // later refreshes respect that.
        SetCtrlState(GUI::CS_ReadWrite);
    }
    m_bIndividual = model->IsIndividualId();
}

}  // namespace ABL
