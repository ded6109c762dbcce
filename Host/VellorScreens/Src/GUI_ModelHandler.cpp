#include "GUI_ModelHandler.h"

#include "GUI_Model.h"

namespace GUI {

ModelHandlerC::ModelHandlerC(const ModelHandlerC& other)
{
    ModelHandlerC::SetModel(other.m_pModel);
}

ModelHandlerC& ModelHandlerC::operator=(const ModelHandlerC& other)
{
    ModelHandlerC::SetModel(other.m_pModel);
    return *this;
}

ModelHandlerC::~ModelHandlerC()
{
    ModelHandlerC::SetModel(nullptr);
}

bool ModelHandlerC::SetModel(ModelC* model)
{
    if (model != nullptr) {
        model->IncrementRefCount();
    }
    ModelC* former = m_pModel;
    m_pModel = model;
    if (former != nullptr) {
        former->DecrementRefCount();
    }
    return true;
}

}  // namespace GUI
