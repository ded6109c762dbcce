#pragma once

#include "API_Export.h"

namespace GUI {

class ModelC;

/// Holds one model. Copies hold it too.
class VELLOR_EXPORT ModelHandlerC {
public:
    ModelHandlerC() = default;
    ModelHandlerC(const ModelHandlerC& other);
    ModelHandlerC& operator=(const ModelHandlerC& other);
    virtual ~ModelHandlerC();

    /// Null clears. Overrides refuse a model of another class with false.
    virtual bool SetModel(ModelC* model);
    ModelC* GetModel() const { return m_pModel; }

private:
    ModelC* m_pModel = nullptr;
};

}  // namespace GUI
