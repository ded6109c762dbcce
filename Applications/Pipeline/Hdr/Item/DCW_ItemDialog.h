#pragma once

#include "DCW_KnownItem.h"
#include "DCW_Model.h"
#include "TLY_ItemDialog.h"

#include <algorithm>
#include <optional>

namespace DCW {

/// The item of a point, with what its code means for the pipeline: joints go on from the last weld, the depth of cover
/// is the measured one.
class VELLOR_EXPORT ItemDialogC : public TLY::ItemDialogC {
public:
    explicit ItemDialogC(PipelineModelC& model);

    // Metres.
    std::optional<double> GetJointLength() const;
    void SetJointLength(double length);
    /// Before anything was cut off on this screen. No cut makes a joint longer: a greater length corrects it.
    std::optional<double> GetOriginalLength() const { return std::max(m_originalLength, GetJointLength()); }
    void CutOff(double piece);                                   ///< from the joint on the screen
    std::vector<std::pair<StringC, StringC>> GetValues() const;  ///< by attribute

    /// Of the joint on which the cursor stands; empty elsewhere.
    StringC GetFocusedJoint() const;
    StringC GetFocusedLabel() const;
    void FocusJointLength();

    bool ValidateItem() override;
    void StoreItem() override;
    void FillLastValues() override;
    void TakeItemIdFromAnnotation3(const StringC& annotation) override;
    void TakeOverFoundItem() override;

    void OnInitDialog() override;
    void OnFocusedCtrlChanged(int ctrlId) override;

protected:
    void TakeOverData(const TLY::DataItemT& item) override;
    void OfferItemId() override;
    bool MayTakeItemIdFrom(const ODM::DbTechnicalPointRefC& owner) override;
    bool GoesWithItemId(const ODM::DbTechnicalPointRefC& owner) const override;
    bool LosesCode(const ODM::DbTechnicalPointRefC& owner) const override;
    void OnCodeChanged() override;

    void FixJoint();  ///< which one it is, and how long

private:
    ABL::CodeAttributeLineC* FindLine(RoleT attribute) const;  ///< null when the code doesn't have it
    StringC GetText(RoleT attribute) const;
    void ShowFixedCode(const StringC& code);
    void ShowFixedItemId(const StringC& itemId);
    ODM::DbTechnicalPointRefC GetMeasuredPoint() const;
    void FillJoint();  ///< where the pipe goes on
    void FillCover();  ///< as it was measured
    void FillLooseEnd();
    void EnterText(RoleT attribute, const StringC& text);
    void EnterJoint(const StringC& itemId);
    void SpellJoints();
    void ShowFieldKeys();
    bool CheckWeld();
    std::optional<KnownItemT> FindRenamedPipe() const;
    void AskAboutWelds();

    PipelineModelC& m_pipeline;
    std::optional<double> m_originalLength;
    std::optional<double> m_givenLength;          ///< the office's, of the id that was entered last
    std::vector<JointCorrectionT> m_corrections;  ///< of the joints at a weld, which wait for it to be stored
    std::vector<std::shared_ptr<WeldRowDataC>> m_renamedWelds;  ///< follow the joint that they name to its new id
    int m_iFocusedCtrl = -1;
};

}  // namespace DCW
