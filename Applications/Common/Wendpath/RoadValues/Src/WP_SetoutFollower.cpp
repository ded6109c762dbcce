/*
 * Keeps an observer attached to the subject of the setout model in use, beginning with the active
 * one.
 */
#include "WP_SetoutFollower.h"

#include "API_Assert.h"
#include "WP_ConfigContainer.h"
#include "WP_SetoutModel.h"

namespace WP {

SetoutFollowerC::SetoutFollowerC() : m_setoutModelObserver(methodToParam(&SetoutFollowerC::OnSetoutModelChanged), this)
{
    VERIFY(SetoutFollowerC::SetModel(ConfigContainerC::Instance()->GetActiveSetoutModel()));
}

bool SetoutFollowerC::SetModel(GUI::ModelC* model)
{
    auto* const setoutModel = dynamic_cast<SetoutModelC*>(model);
    // A model of another type is refused before the observer is touched, so the former model is
    // still followed.
    if (!VERIFY(setoutModel != nullptr) || !ModelHandlerC::SetModel(model)) {
        return false;
    }
    // Without the detach, changes of the former model would still arrive.
    m_setoutModelObserver.Detach();
    m_setoutModelObserver.Attach(setoutModel->GetSubject());
    return true;
}

SetoutModelC* SetoutFollowerC::GetSetoutModel() const
{
    auto* const model = dynamic_cast<SetoutModelC*>(GetModel());
    VERIFY(model != nullptr);
    return model;
}

}  // namespace WP
