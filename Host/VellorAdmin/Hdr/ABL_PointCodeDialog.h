#pragma once

#include "ABL_PointCode.h"
#include "GUI_ModelHandler.h"
#include "GUI_StandardDialog.h"
#include "OBS_Observer.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"

#include <vector>

namespace ABL {

class CodeAttributeLineC;

/// Id and code of a point, and a line for each attribute of the code.
class VELLOR_EXPORT PointCodeDialogC : public GUI::StandardDialogC {
public:
    /// Attributes count from 1. Lines of a derived dialog have their place between these two.
    enum LineT { LN_PointId = 101, LN_Code = 104 };

    /// @param point null for one that is made later
    /// @param lastCode offered when the point has none; gets the one that is stored, and outlives the dialog
    PointCodeDialogC(const StringC& title, const ODM::DbTechnicalPointRefC& point, StringC& lastCode);

    ODM::DbTechnicalPointRefC GetPoint() const { return m_point; }
    void SetPoint(const ODM::DbTechnicalPointRefC& point) { m_point = point; }  ///< the one that was made meanwhile
    StringC GetCode() const;                                                    ///< empty for none
    void ShowCode(const StringC& code);                                         ///< and new lines for its attributes
    void FocusFirstAttribute();

    /// False, and the focus on it, when one is missing; also when the code is new to the job and turns out to be a
    /// typing error.
    bool CheckMandatoryAttributes();
    virtual void FillLastValues();  ///< as at the point before
    void FillDefaultValues();
    virtual bool IsChanged() const;
    void Store() { Store(m_point); }  ///< what was changed, inside the caller's transaction
    void Store(const ODM::DbTechnicalPointRefC& point);
    void ForgetChanges();  ///< once they are stored, where the dialog stays open
    /// Asks before what was typed is thrown away, here or on a screen that belongs to this one.
    bool ConfirmLeaving(bool isChangedThere = false) const;

    void OnInitDialog() override;
    void OnDialogActivated() override;

protected:
    /// With which the line begins: that of the point, null without one.
    virtual ODM::DbVariantC GetPresentValue(const ODM::DbCodeAttributeDescriptorRefC& attribute) const;
    /// Where attributes depend on each other: asked for every line in order, whenever a value or the code has changed.
    /// May narrow the choices; false hides the line, and then it has no value.
    virtual bool AdaptAttribute(CodeAttributeLineC&) { return true; }
    virtual void OnCodeChanged() {}                            ///< the lines are those of the new code
    virtual void FocusFirstInput() { FocusFirstAttribute(); }  ///< what the user has to give next
    virtual std::vector<StringC> GetInputs() const;            ///< all that a store would write
    void RememberInputs() { m_before = GetInputs(); }          ///< the user has typed none of them

    const std::vector<CodeAttributeLineC*>& GetAttributeLines() const { return m_attributeLines; }
    /// What the user has entered himself, and null where he has taken a value away.
    AttributeValuesT GetEnteredValues() const;
    void EnterValues(const AttributeValuesT& values);  ///< as far as there are lines for them

private:
    StringC GetStoredCode() const;  ///< that of the point
    void OnCodeEntered();
    void RebuildAttributeLines();
    void AdaptAttributes();
    void FillValues(void (CodeAttributeLineC::*enter)());

    ODM::DbTechnicalPointRefC m_point;
    StringC& m_strLastCode;
    GUI::ModelHandlerC m_codeModel;  ///< behind the line for the code
    std::vector<CodeAttributeLineC*> m_attributeLines;
    bool m_bOpening = false;
    std::vector<StringC> m_before;          ///< the inputs that the user found here
    AttributeValuesT m_valuesOfOtherCodes;  ///< whoever has taken the wrong code goes back to the first one
    OBS::ObserverC m_codeObserver{[this](int, int) { OnCodeEntered(); }};
    OBS::ObserverC m_attributeObserver{[this](int, int) { AdaptAttributes(); }};
};

}  // namespace ABL
