#include "WP_RoadCheckBox.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

namespace WP {

RoadCheckBoxC::RoadCheckBoxC(int labelToken, int item)
    : CheckBoxCtrlC(StringC(TEXTS, labelToken)),
      m_setoutModelObserver(methodToParam(&RoadCheckBoxC::OnSetoutModelChanged), this),
      m_ctrlChangedObserver(methodToParam(&RoadCheckBoxC::OnCtrlChanged), this),
      m_iItem(item)
{
    VERIFY(RoadCheckBoxC::SetModel(ConfigContainerC::Instance()->GetActiveSetoutModel()));
    m_ctrlChangedObserver.Attach(GetSubject());
}

bool RoadCheckBoxC::SetModel(GUI::ModelC* model)
{
    auto* const setoutModel = dynamic_cast<SetoutModelC*>(model);
    if (!VERIFY(setoutModel != nullptr) || !ModelHandlerC::SetModel(model)) {
        return false;
    }
    m_setoutModelObserver.Detach();
    m_setoutModelObserver.Attach(setoutModel->GetSubject());
    return true;
}

SetoutModelC* RoadCheckBoxC::GetSetoutModel() const
{
    auto* const model = dynamic_cast<SetoutModelC*>(GetModel());
    VERIFY(model != nullptr);
    return model;
}

void RoadCheckBoxC::RefreshControl()
{
    if (const SetoutModelC* const model = GetSetoutModel()) {
        SetValue(model->GetBool(m_iItem));
    }
}

void RoadCheckBoxC::OnSetoutModelChanged(int item, int)
{
    if (item == m_iItem) {
        RefreshControl();
    }
}

void RoadCheckBoxC::OnCtrlChanged(int event, int)
{
    SetoutModelC* const model = event == GUI::EV_Ticked ? GetSetoutModel() : nullptr;
    if (model != nullptr) {
        model->SetBool(m_iItem, IsChecked());
        model->GetSubject()->Notify(m_iItem, 0);
        OnValueStored();
    }
}

}  // namespace WP
