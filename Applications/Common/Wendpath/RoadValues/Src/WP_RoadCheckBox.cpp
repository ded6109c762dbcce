/*
 * Ties a tick box to one bool item of the setout model, in both directions. A change of the item
 * refreshes the box; a tick is stored, announced on the model's subject and only then passed to
 * OnValueStored.
 */
#include "WP_RoadCheckBox.h"

#include "WP_SetoutModel.h"
#include "WP_Tokens.h"

namespace WP {

RoadCheckBoxC::RoadCheckBoxC(int labelToken, int item)
    : CheckBoxCtrlC(StringC(TEXTS, labelToken)),
      m_ctrlChangedObserver(methodToParam(&RoadCheckBoxC::OnCtrlChanged), this),
      m_iItem(item)
{
    m_ctrlChangedObserver.Attach(GetSubject());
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
