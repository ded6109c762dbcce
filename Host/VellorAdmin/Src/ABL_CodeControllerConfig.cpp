#include "ABL_CodeControllerConfig.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointCodeDialog.h"
#include "API_HostTexts.h"
#include "GUI_Controller.h"
#include "GUI_Ctrl.h"

namespace ABL {

/// The point id stands on another page, and default values are stored even if nobody looks at this one.
class CodeControllerConfigC::PageC : public PointCodeDialogC {
public:
    explicit PageC(const ODM::DbTechnicalPointRefC& point) : PointCodeDialogC(StringC(0, HT_Code), point, m_strLastCode)
    {
        GUI::CtrlC* const id = GetCtrl(LN_PointId);
        RemoveCtrl(id);
        delete id;
    }

protected:
    ODM::DbVariantC GetPresentValue(const ODM::DbCodeAttributeDescriptorRefC& attribute) const override
    {
        return GetPoint().IsNull() ? attribute->GetDefaultValue() : PointCodeDialogC::GetPresentValue(attribute);
    }
    void FocusFirstInput() override {}  // it may open where a value is missing

private:
    StringC m_strLastCode;  ///< never offered: the screen proposes a code itself
};

GUI::ControllerC* CodeControllerConfigC::CreatePage(GUI::ModelC* model, const ODM::DbTechnicalPointRefC& point)
{
    m_pPage = new PageC(point);
    m_pPage->Init();  // it is filled in and checked before anybody looks at it
    auto* controller = new GUI::ControllerC;
    controller->SetModel(model);
    controller->AddDialog(1, m_pPage, true);
    return controller;
}

void CodeControllerConfigC::SetCode(const StringC& name)
{
    m_pPage->ShowCode(name);
}

StringC CodeControllerConfigC::GetCode() const
{
    return m_pPage->GetCode();
}

bool CodeControllerConfigC::IsChanged() const
{
    return m_pPage->IsChanged();
}

bool CodeControllerConfigC::CheckAndStore()
{
    return m_pPage->CheckMandatoryAttributes();
}

bool CodeControllerConfigC::AcceptsPointId(const StringC& id)
{
    return DBCommonFunctionsC::IsPointIdUsable(id, GetMeasurementJob());
}

/// A point measured again under its id keeps the code that it has, unless the user has chosen one.
bool CodeControllerConfigC::Store(const ODM::DbTechnicalPointRefC& point)
{
    m_pPage->Store(point);
    return true;
}

}  // namespace ABL
