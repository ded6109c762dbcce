/*
 * Offers the codes of a job in a combo box that takes typed names as well, and writes the chosen
 * one to a point, line or area. CodeLineC puts a box of its own into the line, and the box works
 * on a NamesC list. SetJob has to come before SelectCode, because it replaces the whole list and
 * drops the selection. StoreCode needs none of these controls and works on the records alone.
 */
#include "ABL_CodeBox.h"

#include "ABL_RowList.h"
#include "API_HostTexts.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbFeature.h"
#include "ODM_DbTechnicalPoint.h"

#include <nlohmann/json.hpp>

#include <algorithm>

namespace ABL {
namespace {

/// By name, and behind them what was typed.
class NamesC : public RowListC {
public:
    void SetNames(std::vector<StringC> names)
    {
        m_names = std::move(names);
        // Marks where the names of the job end, so it has to be taken before Add appends anything.
        m_iOfJob = std::ssize(m_names);
        SelectNone();
    }

    /// A new code may be typed in other letters once more, one of the job keeps its own.
    void Add(const StringC& name)
    {
        // With "Tree" in the job, a typed "TREE" adds nothing. With no such code there, "kerb" and
        // then "KERB" both become rows, since typed names are compared letter by letter.
        const auto isOfJob = [&name](const StringC& code) { return code.CompareNoCase(name) == 0; };
        if (std::none_of(m_names.begin(), m_names.begin() + m_iOfJob, isOfJob) &&
            std::ranges::find(m_names, name) == m_names.end()) {
            m_names.push_back(name);
        }
    }

    /// The same letters before others: a job may have both.
    bool Search(const StringC& text, bool nearest) override
    {
        const auto exact = std::ranges::find(m_names, text);
        return exact != m_names.end() ? ChooseRow(static_cast<int>(exact - m_names.begin()))
                                      : RowListC::Search(text, nearest);
    }

protected:
    int CountRows() const override { return static_cast<int>(m_names.size()); }
    // There is no range check: row has to lie between 0 and CountRows() - 1.
    StringC GetRowText(int row) const override { return m_names[static_cast<std::size_t>(row)]; }

private:
    std::vector<StringC> m_names;
    std::ptrdiff_t m_iOfJob = 0;
};

}  // namespace

class CodeLineC::BoxC final : public GUI::ComboBoxDynCtrlC {
public:
    BoxC() { InitList(true); }

    GUI::ListIteratorC* CreateListIterator() override { return new NamesC; }
    // The cast holds because CreateListIterator makes nothing but a NamesC.
    NamesC& GetNames() { return *static_cast<NamesC*>(GetListIterator()); }

    void Describe(nlohmann::json& state, int firstRow, int rows) const override
    {
        ComboBoxDynCtrlC::Describe(state, firstRow, rows);
        state["takesNew"] = true;
    }

    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override
    {
        // The type is tested before the text is read, as get throws for anything but a string. The
        // name joins the list before the base class handles the same call.
        if (call == "Enter" && !arguments.empty() && arguments[0].is_string() && IsWritable(error)) {
            StringC typed(arguments[0].get<std::string>());
            typed.Trim();
            if (!typed.IsEmpty()) {
                AddName(typed);
            }
        }
        return ComboBoxDynCtrlC::Operate(call, arguments, error);
    }

    void AddName(const StringC& name)
    {
        // Remembers the selection by name and restores it, so that adding a name chooses nothing.
        const bool isNone = GetNames().IsNoneSelected();
        const StringC present = GetNames().GetElementStr();
        GetNames().Add(name);
        isNone ? GetNames().SelectNone() : void(GetNames().Search(present, false));
    }
};

CodeLineC::CodeLineC(int id) : ComboLineCtrlC(id, StringC(0, HT_Code), GUI::IC_ComboBoxDyn), m_pBox(new BoxC)
{
    SetInputCtrl(m_pBox, GUI::IC_ComboBoxDyn);
}

void CodeLineC::SetJob(ODM::DbDatabaseC* job, int kind)
{
    // Without a job the list becomes empty, and names typed earlier go too.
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
    m_pBox->GetNames().SetNames(std::move(names));
    m_pBox->UpdateShownText();
}

StringC CodeLineC::GetCode() const
{
    return m_pBox->IsEmpty() ? StringC() : m_pBox->GetSelectedStr();
}

void CodeLineC::SelectCode(const StringC& name)
{
    // The name has to be in the list before it can be selected: SetJob leaves out disabled codes,
    // but a point may still have one.
    if (!name.IsEmpty()) {
        m_pBox->AddName(name);
    }
    m_pBox->SetSelectedStr(name.IsEmpty() ? StringC(0, HT_None) : name);
}

void StoreCode(const ODM::DbObjectC& owner, const StringC& name, int kind)
{
    // Any kind other than CK_Point is looked up as a feature.
    const auto instances = kind == ODM::DbCodeDescriptorC::CK_Point
                               ? ODM::DbTechnicalPointRefC(owner.GetDatabase(), owner.GetUniqueId())->GetCodeInstances()
                               : ODM::DbFeatureRefC(owner.GetDatabase(), owner.GetUniqueId())->GetCodeInstances();
    const auto present = instances.Query();
    const StringC former = present.IsAtEnd() ? StringC() : present.Get()->GetCode()->GetName();
    // The same name leaves the present instance untouched; a change of case alone counts as
    // another code.
    if (former == name) {
        return;
    }
    if (!present.IsAtEnd()) {
        // Goes before the new one is created, or the owner would have two.
        present.Get()->Delete();
    }
    if (!name.IsEmpty()) {
        ODM::DbCodeInstanceC::Create(ODM::DbCodeDescriptorC::FindOrCreate(owner.GetDatabase(), name, kind, false),
                                     owner);
    }
}

}  // namespace ABL
