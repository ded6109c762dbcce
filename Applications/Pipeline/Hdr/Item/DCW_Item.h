#pragma once

#include "ABL_IdGenerator.h"
#include "ODM_DbTechnicalPoint.h"
#include "TLY_Item.h"

#include <memory>

namespace DCW {

class ItemDialogC;
class ItemStateC;
class PipelineModelC;
struct JointCorrectionT;

/// Captures an item of the pipeline. What a stored weld or a cut joint brings with it follows before the screen closes:
/// new PUPs, and joints whose length was corrected.
class VELLOR_EXPORT ItemControllerC : public TLY::ItemControllerC {
public:
    /// @param surveyModel null for an item that is edited
    explicit ItemControllerC(PipelineModelC* model, ABL::SurveyModelC* surveyModel = nullptr);
    ~ItemControllerC() override;

    void OnActiveControllerClosed(int id, int exitCode) override;
    void OnControllerClosed(int exitCode) override;
    bool ConfirmClose(bool leaving) override;
    void OnF6Pressed() override;
    void OnSHF2Pressed() override;
    void OnSHF3Pressed() override;

protected:
    enum { CTL_NewPup = 10, CTL_ItemDetails = 11, CTL_MeasureLength = 12, CTL_LengthUpdate = 13 };

    PipelineModelC& GetPipelineModel() const;
    TLY::ItemDialogC* CreateItemDialog() override;
    void OnItemStored() override;

private:
    ItemDialogC& GetItemDialog() const;
    void GoOn();  ///< with what is left to do for the stored item
    void StoreBend();
    bool CheckForPupCreation();
    /// True when a screen for it has opened.
    bool UpdateJointLengthAndCheckForPupCreation(const JointCorrectionT& correction);
    void StoreCorrectedJoint();
    void OpenPup(const ODM::DbTechnicalPointRefC& joint, const StringC& itemId,
                 const std::vector<std::pair<StringC, StringC>>& values, double length, bool isRest);

    ABL::IdGeneratorC m_pointIds;
    std::unique_ptr<ItemStateC> m_pItemState;  ///< while a child asks for an item of its own
    StringC m_strOpeningItemId;
    StringC m_strOpeningCode;
    bool m_bStored = false;  ///< and not finished
    bool m_bPupOffered = false;
};

}  // namespace DCW
