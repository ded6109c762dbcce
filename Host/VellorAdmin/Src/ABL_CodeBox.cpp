#include "ABL_CodeBox.h"

#include "API_HostTexts.h"
#include "GUI_ComboBoxCtrl.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"

#include <algorithm>

namespace ABL {
namespace {
}

CodeLineC::CodeLineC(int id) : ComboLineCtrlC(id, StringC(0, HT_Code), GUI::IC_ComboBox) {}

void CodeLineC::SetJob(ODM::DbDatabaseC* job, int kind)
{
    std::vector<StringC> names;
    if (job != nullptr) {
        for (auto code = ODM::DbCodeDescriptorExtentC(job).Query(); !code.IsAtEnd(); code.Next()) {
            const ODM::DbCodeDescriptorRefC descriptor = code.Get();
            if (descriptor->GetKind() == kind && (descriptor->GetFlags() & ODM::DbCodeDescriptorC::CF_Disabled) == 0) {
                names.push_back(descriptor->GetName());
            }
        }
    }
    std::ranges::sort(names);
    GetComboBoxInputCtrl()->Clear();
    GetComboBoxInputCtrl()->AddItem(StringC(0, HT_None));
    for (const StringC& name : names) {
        GetComboBoxInputCtrl()->AddItem(name);
    }
}

StringC CodeLineC::GetCode() const
{
    const StringC name = GetComboBoxInputCtrl()->GetSelectedStr();
    return name == StringC(0, HT_None) ? StringC() : name;
}

void CodeLineC::SelectCode(const StringC& name)
{
    GUI::ComboBoxCtrlC& box = *GetComboBoxInputCtrl();
    const StringC wanted = name.IsEmpty() ? StringC(0, HT_None) : name;
    if (!box.SetSelectedStr(wanted)) {
        box.AddItem(wanted);
        box.SetSelectedStr(wanted);
    }
}

void StoreCode(const ODM::DbObjectC& owner, const StringC& name, int kind)
{
    const auto instances = kind == ODM::DbCodeDescriptorC::CK_Point
                               ? ODM::DbTechnicalPointRefC(owner.GetDatabase(), owner.GetUniqueId())->GetCodeInstances()
                               : ODM::DbFeatureRefC(owner.GetDatabase(), owner.GetUniqueId())->GetCodeInstances();
    const auto present = instances.Query();
    const StringC former = present.IsAtEnd() ? StringC() : present.Get()->GetCode()->GetName();
    if (former == name) {
        return;
    }
    if (!present.IsAtEnd()) {
        present.Get()->Delete();
    }
    if (!name.IsEmpty()) {
        ODM::DbCodeInstanceC::Create(ODM::DbCodeDescriptorC::FindOrCreate(owner.GetDatabase(), name, kind, false),
                                     owner);
    }
}

}  // namespace ABL
