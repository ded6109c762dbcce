#pragma once

#include "DCW_Model.h"

namespace DCW {

/// The item at hand, while a screen above it asks for another one. Comes back when this object ends.
class ItemStateC {
public:
    explicit ItemStateC(PipelineModelC& model)
        : m_model(model),
          m_refItemTP(model.m_refItemTP),
          m_refItemCodeInstance(model.m_refItemCodeInstance),
          m_strItemID(model.m_strItemID),
          m_annotations{model.m_strAnnotation1, model.m_strAnnotation2, model.m_strAnnotation3, model.m_strAnnotation4},
          m_bAnnotationsChanged(model.m_bAnnotationsChanged),
          m_pItemDataDescription(model.m_pItemDataDescription),
          m_strItemData(model.m_strItemData),
          m_strLastCode(model.m_strLastCode),
          m_bIgnoreStoredValues(model.m_bIgnoreStoredValues),
          m_refItemIdOwnerTP(model.m_refItemIdOwnerTP),
          m_refBatchBaseTP(model.m_refBatchBaseTP),
          m_pBatchPointIdGenerator(model.m_pBatchPointIdGenerator),
          m_strBatchPointId(model.m_strBatchPointId),
          m_eTask(model.m_eTask)
    {
    }

    ~ItemStateC()
    {
        m_model.m_refItemTP = m_refItemTP;
        m_model.m_refItemCodeInstance = m_refItemCodeInstance;
        m_model.m_strItemID = m_strItemID;
        m_model.m_strAnnotation1 = m_annotations[0];
        m_model.m_strAnnotation2 = m_annotations[1];
        m_model.m_strAnnotation3 = m_annotations[2];
        m_model.m_strAnnotation4 = m_annotations[3];
        m_model.m_bAnnotationsChanged = m_bAnnotationsChanged;
        m_model.m_pItemDataDescription = m_pItemDataDescription;
        m_model.m_strItemData = m_strItemData;
        m_model.m_strLastCode = m_strLastCode;
        m_model.m_bIgnoreStoredValues = m_bIgnoreStoredValues;
        m_model.m_refItemIdOwnerTP = m_refItemIdOwnerTP;
        m_model.m_refBatchBaseTP = m_refBatchBaseTP;
        m_model.m_pBatchPointIdGenerator = m_pBatchPointIdGenerator;
        m_model.m_strBatchPointId = m_strBatchPointId;
        m_model.m_eTask = m_eTask;
    }

    ItemStateC(const ItemStateC&) = delete;
    ItemStateC& operator=(const ItemStateC&) = delete;

private:
    PipelineModelC& m_model;
    ODM::DbTechnicalPointRefC m_refItemTP;
    ODM::DbCodeInstanceRefC m_refItemCodeInstance;
    StringC m_strItemID;
    std::array<StringC, 4> m_annotations;
    bool m_bAnnotationsChanged;
    const TLY::CodeC* m_pItemDataDescription;
    StringC m_strItemData;
    StringC m_strLastCode;
    bool m_bIgnoreStoredValues;
    ODM::DbTechnicalPointRefC m_refItemIdOwnerTP;
    ODM::DbTechnicalPointRefC m_refBatchBaseTP;
    ABL::IdGeneratorC* m_pBatchPointIdGenerator;
    StringC m_strBatchPointId;
    int m_eTask;
};

}  // namespace DCW
