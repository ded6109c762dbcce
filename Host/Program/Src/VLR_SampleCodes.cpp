/*
 * Adds a fixed table of inventory codes to a job. GetCodes holds the codes with their attributes,
 * types and choices; AddInventoryCodes walks the table and stores group, code, attribute and
 * choices in this order, as each needs the one before. AddPieces of the sample job calls it inside
 * its transaction.
 */
#include "VLR_SampleCodes.h"

#include "API_String.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbVariant.h"

#include <vector>

namespace VLR {
namespace {

struct AttributeT {
    const wchar_t* m_szName;
    int m_iType = API::VT_WString;
    // Empty means that no choice list is stored for the attribute.
    std::vector<const wchar_t*> m_choices = {};
};

struct CodeT {
    const wchar_t* m_szName;
    std::vector<AttributeT> m_attributes;
};

const std::vector<CodeT>& GetCodes()
{
    // Built at the first call and kept, so the returned reference stays valid. An attribute given
    // by name alone, such as Text of SIGN, is text without choices.
    static const std::vector<CodeT> codes = {
        {L"LAMP",
         {{L"Pole", API::VT_WString, {L"Wood", L"Steel"}},
          {L"Height", API::VT_WString, {L"6 m", L"8 m", L"10 m", L"12 m"}},
          {L"Paint", API::VT_WString, {L"Good", L"Flaking", L"Rusty"}}}},
        {L"SIGN", {{L"Kind", API::VT_WString, {L"Warning", L"Order", L"Direction"}}, {L"Text"}}},
        {L"JOINT", {{L"Length", API::VT_Real}, {L"Heat number"}}},
        {L"WELD",
         {{L"Location", API::VT_WString, {L"Main line", L"Tie-in"}},
          {L"Joint behind"},
          {L"Joint ahead"},
          {L"Cover", API::VT_Real}}},
        {L"FIELD BEND", {{L"Length", API::VT_Real}, {L"Heat number"}}},  // as a joint, from which it was bent
        {L"MADE BEND", {{L"Length", API::VT_Real}, {L"Heat number"}}},
        {L"BEND POINT", {{L"Bend id"}}},
        {L"LOOSE END", {{L"Location", API::VT_WString, {L"Main line", L"Tie-in"}}, {L"Joint"}}},
        {L"PUP", {{L"Length", API::VT_Real}, {L"Heat number"}}},
        {L"GROUND", {}},
    };
    return codes;
}

}  // namespace

void AddInventoryCodes(ODM::DbDatabaseC* job)
{
    using ODM::DbCodeAttributeDescriptorC;
    const auto group = ODM::DbCodeGroupC::Create(job, L"Inventory");
    for (const CodeT& code : GetCodes()) {
        // A code that is found is skipped whole, attributes included; nothing is merged into it.
        if (!ODM::DbCodeDescriptorC::Find(job, code.m_szName).IsNull()) {
            continue;  // the user's own
        }
        const auto stored = ODM::DbCodeDescriptorC::Create(job, code.m_szName, group);
        for (const AttributeT& attribute : code.m_attributes) {
            const auto line = DbCodeAttributeDescriptorC::Create(stored, attribute.m_szName, attribute.m_iType);
            if (!attribute.m_choices.empty()) {
                line->SetChoices({attribute.m_choices.begin(), attribute.m_choices.end()});
                // Set only together with choices: Joint behind has none and keeps the status it
                // was created with.
                line->SetStatus(DbCodeAttributeDescriptorC::CAS_HasChoiceList, 0);
            }
        }
    }
}

}  // namespace VLR
