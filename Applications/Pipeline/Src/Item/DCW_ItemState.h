#pragma once

#include "DCW_Model.h"

#include <functional>
#include <tuple>

namespace DCW {

/// The item at hand, while a screen above it asks for another one. Comes back when this object ends.
class ItemStateC {
public:
    explicit ItemStateC(PipelineModelC& model)
    {
        Keep(model.m_refItemTP, model.m_item, model.m_strLastCode, model.m_refBatchBaseTP,
             model.m_pBatchPointIdGenerator, model.m_strBatchPointId, model.m_eTask);
    }
    ~ItemStateC() { m_restore(); }

    ItemStateC(const ItemStateC&) = delete;
    ItemStateC& operator=(const ItemStateC&) = delete;

private:
    void Keep(auto&... members)
    {
        m_restore = [&members..., kept = std::tuple(members...)] { std::tie(members...) = kept; };
    }

    std::function<void()> m_restore;
};

}  // namespace DCW
