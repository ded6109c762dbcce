/*
 * Makes models reachable by id through one shared manager that is created at first use. Ids run
 * from 1 to MODEL_COUNT, so the model with id 1 sits in slot 0. An id outside this range trips a
 * check and gives false or null.
 */
#include "WP_ModelManager.h"

#include "API_Assert.h"
#include "GUI_Model.h"

namespace WP {

namespace {
std::unique_ptr<ModelManagerC> s_pManager;
}

ModelManagerC* ModelManagerC::Instance()
{
    if (s_pManager == nullptr) {
        s_pManager = std::make_unique<ModelManagerC>();
    }
    return s_pManager.get();
}

void ModelManagerC::Cleanup()
{
    s_pManager.reset();
}

bool ModelManagerC::AddModel(GUI::ModelC* model, unsigned id)
{
    if (!VERIFY(id >= 1 && id <= MODEL_COUNT) || !VERIFY(model != nullptr)) {
        return false;
    }
    // A slot in use is not overwritten; its model has to be removed first.
    return m_models[id - 1].GetModel() == nullptr && m_models[id - 1].SetModel(model);
}

bool ModelManagerC::RemoveModel(unsigned id)
{
    return VERIFY(id >= 1 && id <= MODEL_COUNT) && m_models[id - 1].SetModel(nullptr);
}

GUI::ModelC* ModelManagerC::GetModel(unsigned id) const
{
    return VERIFY(id >= 1 && id <= MODEL_COUNT) ? m_models[id - 1].GetModel() : nullptr;
}

}  // namespace WP
