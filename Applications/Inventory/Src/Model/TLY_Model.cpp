/*
 * Finds, names and checks the items of a job, where an item is a point with an annotation made of
 * ITEM_ID_MARK and the item id. GetAnnotation and GetItemId convert between the two forms, and the
 * point searches share the class and status filters of QueryItems. Items can also come from the
 * inventory data file: FindDataItem reads them with m_inventoryDataCodelist, which
 * ValidateInventoryDataFile has to fill first. GenerateItemId starts from GetLastItemId and steps
 * on until FindItem knows no point with the new id. Code instances are checked against the parent
 * conditions and choice filters of a CodeC.
 */
#include "TLY_Model.h"

#include "ABL_PointCode.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "CVT_Converter.h"
#include "GMAT_Length.h"
#include "GUI_FileLength.h"
#include "GUI_Message.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeAttributeInstance.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechPointAnnotationFilter.h"
#include "ODM_DbTechPointClassFilter.h"
#include "ODM_DbTechPointIdFilter.h"
#include "ODM_DbTechPointStatusFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbVariant.h"
#include "SDI_Position.h"
#include "TLY_AskJob.h"
#include "TLY_CodeRules.h"
#include "TLY_DataText.h"
#include "TLY_ItemData.h"
#include "TLY_ItemId.h"
#include "TLY_ItemIdGenerator.h"
#include "TLY_JobCode.h"
#include "TLY_Message.h"
#include "TLY_PointList.h"
#include "TLY_SamePlace.h"
#include "TLY_TextList.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <unordered_map>

namespace TLY {
namespace {

constexpr const wchar_t* ITEM_ID_MARK = ODM::DbApplicationC::ITEM_ID_MARK;
constexpr const wchar_t* NO_VALUE = L"-----";

/// The points that can carry items, and that pass one more filter.
ODM::DbTechnicalPointIteratorC QueryItems(ODM::DbDatabaseC* job, const ODM::DbFilterC& filter,
                                          const ODM::DbSortCriterionC& order = {})
{
    using SDI::PositionC;
    const ODM::DbTechPointClassFilterC classes(PositionC::CCF_Averaged | PositionC::CCF_Measured |
                                               PositionC::CCF_Navigated);
    const ODM::DbTechPointStatusFilterC status(0, ODM::DbTechnicalPointC::TS_LogDeleted);
    ODM::DbTechnicalPointFilterListC filters;
    // The list is given addresses, so the three filters have to live until Query has been called.
    filters.Add(&classes);
    filters.Add(&status);
    filters.Add(&filter);
    return ODM::DbTechnicalPointExtentC(job).Query(&filters, order);
}

/// Also for a mean, and for an item at the place of another one; 0 when nobody knows.
int GetMeasuringApplication(const ODM::DbTechnicalPointRefC& item)
{
    const ODM::DbTechnicalPointRefC base = FindBase(item);
    // If FindBase gives null, the item itself is asked. For a mean the application of the last
    // measurement counts; if there is no such measurement, point becomes null and the result 0,
    // which GetLastItemId accepts like its own application.
    ODM::DbTechnicalPointRefC point = base.IsNull() ? item : base;
    if (point->GetPurpose() == ODM::DbTechnicalPointC::PU_Mean) {
        point = ABL::FindLastMeasurement(point->GetAbstractPoint());
    }
    const auto application = point.IsNull() ? ODM::DbApplicationRefC() : point->GetApplication();
    return application.IsNull() ? 0 : application->GetApplType();
}

using ValuesT = std::unordered_map<std::wstring, StringC>;  ///< by the name of the attribute

// An attribute without an entry reads as NO_VALUE, so conditions and filters can compare it like
// an entered value.
StringC GetValue(const ValuesT& values, const StringC& attribute)
{
    const auto found = values.find(attribute.c_str());
    return found != values.end() ? found->second : StringC(NO_VALUE);
}

// One condition that isn't met hides the attribute; without conditions it is visible. If the
// condition lists Steel and Iron for the parent Material, the value Wood hides the attribute. So
// does a parent without an entry, unless the condition lists NO_VALUE.
bool IsHiddenCodeAttribute(const AttributeC& attribute, const ValuesT& values)
{
    return std::ranges::any_of(attribute.GetParentConditions(), [&values](const AttributeParentConditionC& condition) {
        return !condition.HasValue(GetValue(values, condition.GetParentAttributeName()));
    });
}

// A filter counts only while the parent holds the filter's parent value. If a filter allows Oak
// and Beech for the parent value Tree, Pine fails under Tree but passes under Shrub. Where several
// filters count, the value has to stand in each of them.
bool ValidateAttributeValue(const AttributeC& attribute, const StringC& value, const ValuesT& values)
{
    return std::ranges::all_of(attribute.GetChoiceListFilters(), [&](const AttributeChoiceListFilterC& filter) {
        return GetValue(values, filter.GetParentAttributeName()) != filter.GetParentAttributeValue() ||
               filter.HasValue(value);
    });
}

}  // namespace

// Members are initialised in the order of their declaration, so m_eLastCodeRulesFilesDevice has to
// be declared before the two devices that copy it.
InventoryModelC::InventoryModelC(int applicationId)
    : m_eLastCodeRulesFilesDevice(ABL::AppSystemInfoC::GetDefaultDevice()),
      m_eLastInventoryDataFilesDevice(m_eLastCodeRulesFilesDevice),
      m_eExportDevice(m_eLastCodeRulesFilesDevice),
      m_iApplicationId(applicationId)
{
    m_oMeasJobHelper.Open(ABL::JobHelperC::JUT_MeasJob);
}

InventoryModelC::~InventoryModelC()
{
    // The model doesn't delete the iterator of the point list; whoever set it has to clear the
    // pointer before the model goes.
    VERIFY(m_pPointListIter == nullptr);
}

bool InventoryModelC::ValidateCodelist() const
{
    if (m_strCodelistName.IsEmpty()) {
        Tell(8427, M_NoCodesInJob);
        return false;
    }
    return true;
}

bool InventoryModelC::IsPointCodeExist(const StringC& code) const
{
    return AskJob([&] { return !ODM::DbCodeDescriptorC::Find(GetJob(), code).IsNull(); });
}

// Sets type only when the result is true; otherwise the caller's variable keeps its old value. A
// code that isn't in the job is treated like one without attributes.
bool InventoryModelC::IsAttributeBelongToCode(const StringC& code, const StringC& attribute,
                                              TYPE_AttributeValueTypeT& type) const
{
    return AskJob([&] {
        const auto descriptor = ODM::DbCodeDescriptorC::Find(GetJob(), code);
        const auto attributes = descriptor.IsNull() ? std::vector<JobAttributeT>() : ReadJobAttributes(descriptor);
        const auto found = std::ranges::find(attributes, attribute, &JobAttributeT::m_strName);
        if (found == attributes.end()) {
            return false;
        }
        type = found->m_eType;
        return true;
    });
}

bool InventoryModelC::ValidateCodeAttributeValues(const ODM::DbCodeInstanceRefC& instance, const CodeC* code) const
{
    if (!VERIFY(!instance.IsNull() && code != nullptr)) {
        return false;
    }
    // All values are gathered before the first check, because an attribute can depend on the value
    // of another one wherever that stands in the instance.
    ValuesT values;
    for (const auto& value : instance->GetAttributeInstances()) {
        values[value->GetDescriptor().GetName().c_str()] = GetVariantString(value->GetValue());
    }
    return std::ranges::all_of(code->GetAttributes(), [&values](const AttributeC& attribute) {
        const StringC value = GetValue(values, attribute.GetName());
        const bool isHidden = IsHiddenCodeAttribute(attribute, values);
        // Empty and NO_VALUE both count as not entered. That is accepted for a hidden attribute
        // even if it is mandatory, whereas a hidden attribute that still has a value makes the
        // instance invalid.
        if (value.IsEmpty() || value == StringC(NO_VALUE)) {
            return isHidden || !attribute.IsMandatory();
        }
        return !isHidden && ValidateAttributeValue(attribute, value, values);
    });
}

void InventoryModelC::DeleteCodeInstance(const ODM::DbCodeInstanceRefC& instance) const
{
    instance->Delete();
}

StringC InventoryModelC::GetVariantString(const ODM::DbVariantC& value)
{
    return ABL::FormatAttributeValue(value);
}

StringC InventoryModelC::GetAnnotation(const StringC& itemId)
{
    // An empty id gives an empty annotation instead of a bare mark, so after SetItemId with an
    // empty id the point no longer matches the search for the mark in GetLastItemId.
    return itemId.IsEmpty() ? StringC() : ITEM_ID_MARK + itemId;
}

StringC InventoryModelC::GetItemId(const StringC& annotation3)
{
    // Text that doesn't begin with the mark gives an empty string, which the callers here read as
    // no item.
    return annotation3.BeginsWith(ITEM_ID_MARK) ? annotation3.Mid(StringC(ITEM_ID_MARK).GetLength()) : StringC();
}

StringC InventoryModelC::GetItemId(const ODM::DbTechnicalPointC& point)
{
    StringC annotation;
    ODM::DbTechnicalPointGenResultAccessorC(point).GetPointAnnotation(ITEM_ID_ANNOTATION, annotation);
    return GetItemId(annotation);
}

void InventoryModelC::SetItemId(const ODM::DbTechnicalPointC& point, const StringC& itemId)
{
    ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(ITEM_ID_ANNOTATION,
                                                                      GetAnnotation(itemId).c_str());
}

ODM::DbTechnicalPointRefC InventoryModelC::FindItem(const StringC& itemId) const
{
    using FilterC = ODM::DbTechPointAnnotationFilterC;
    const StringC annotation = GetAnnotation(TrimItemId(itemId));
    // Ends the search for an empty id with null. GenerateItemId relies on this to leave its loop
    // when it gets an empty id.
    if (annotation.IsEmpty()) {
        return {};
    }
    // The exact spelling goes first, because two ids may differ only in case: with both ab1 and
    // AB1 in the job, AB1 finds its own point. Only if there is none does any case do.
    const auto exact = QueryItems(GetJob(), FilterC(ITEM_ID_ANNOTATION, annotation)).Get();
    return !exact.IsNull() ? exact
                           : QueryItems(GetJob(), FilterC(ITEM_ID_ANNOTATION, annotation, FilterC::AM_AnyCase)).Get();
}

ODM::DbTechnicalPointIteratorC InventoryModelC::FindItemsByEnd(const StringC& end) const
{
    const ODM::DbTechPointAnnotationFilterC annotation(ITEM_ID_ANNOTATION, end,
                                                       ODM::DbTechPointAnnotationFilterC::AM_End);
    return QueryItems(GetJob(), annotation);
}

StringC InventoryModelC::GetLastItemId() const
{
    const ODM::DbTechPointAnnotationFilterC marked(ITEM_ID_ANNOTATION, ITEM_ID_MARK,
                                                   ODM::DbTechPointAnnotationFilterC::AM_Beginning);
    StringC itemId;
    // Goes from the newest point back and stops at the first id of this application or of an
    // unknown one. Points that another application measured are passed over, so their ids don't
    // steer the numbering here.
    for (auto points = QueryItems(GetJob(), marked, ODM::NEWEST_FIRST); itemId.IsEmpty() && !points.IsAtEnd();
         points.Next()) {
        const int application = GetMeasuringApplication(points.Get());
        if (application == 0 || application == m_iApplicationId) {
            itemId = GetItemId(points.Get());
        }
    }
    return itemId;
}

ODM::DbTechnicalPointIteratorC InventoryModelC::FindOwnPoints() const
{
    return QueryItems(GetJob(), ODM::DbApplicationTypeFilterC(m_iApplicationId), ODM::NEWEST_FIRST);
}

StringC InventoryModelC::GetLastCode() const
{
    for (auto points = FindOwnPoints(); !points.IsAtEnd(); points.Next()) {
        // Compared by the abstract point, so other technical points that belong to the item at
        // hand are skipped as well.
        const bool isAtHand =
            !m_refItemTP.IsNull() && points.Get()->GetAbstractPoint() == m_refItemTP->GetAbstractPoint();
        if (!isAtHand && IsItem(points.Get())) {
            // The newest item decides. If it has no code the result is empty, and older items
            // aren't asked.
            const auto code = ABL::GetPointCode(points.Get());
            return code.IsNull() ? StringC() : code->GetCode()->GetName();
        }
    }
    return {};
}

ODM::DbTechnicalPointRefC InventoryModelC::GetItem(const StringC& itemId) const
{
    return AskJob([&] { return FindItem(itemId); });
}

bool InventoryModelC::IsItemIdExist(const StringC& itemId) const
{
    // The data file is searched only when the job has no point with this id.
    return !itemId.IsEmpty() && (!GetItem(itemId).IsNull() || FindDataItem(itemId));
}

std::optional<DataItemT> InventoryModelC::FindDataItem(const StringC& itemId) const
{
    // The codelist is tested because ReadDataItem dereferences it. The text found is cut at its
    // first comma: Tree,T12,Oak gives the code Tree and the line T12,Oak. Without a comma, as in
    // an empty text, there is no item.
    const StringC found = m_inventoryDataCodelist ? m_oInventoryDataFile.GetCodeAndItemLine(itemId) : StringC();
    const int comma = found.Find(L",");
    auto item = comma >= 0 ? ReadDataItem(found.Left(comma), found.Mid(comma + 1)) : std::nullopt;
    if (item && FoldItemId(item->m_strItemId) != FoldItemId(itemId)) {
        item->m_strItemId = itemId;  // the file can't write all its characters
    }
    return item;
}

std::optional<DataItemT> InventoryModelC::ReadDataItem(const StringC& code, const StringC& line) const
{
    const auto& codes = m_inventoryDataCodelist->GetCodes();
    const auto description = FindWritten(codes, code, &CodeC::GetName);
    if (description == codes.end()) {
        return std::nullopt;
    }
    // The item holds a pointer into m_inventoryDataCodelist, so it must not be used after
    // ValidateInventoryDataFile has reset that list.
    return DataItemT{SplitTexts(line).front(), &*description, ReadItemValues(line, *description)};
}

std::vector<StringC> InventoryModelC::ReadItemValues(const StringC& itemData, const CodeC& code) const
{
    return ReadDataValues(SplitItemData(itemData), code);
}

StringC InventoryModelC::GetDataValue(const ODM::DbCodeInstanceRefC&,
                                      const ODM::DbCodeAttributeInstanceRefC& value) const
{
    return GetVariantString(value->GetValue());
}

int InventoryModelC::GetExportUnit() const
{
    return GMAT::GetUserLengthUnit(UTL::UtilitySettingsC::Get().GetDistanceUnit()).m_eUnit;
}

StringC InventoryModelC::FormatExportLength(double metres) const
{
    const auto getMetres = [](int unit) { return GMAT::GetLengthUnitInfo(unit).m_dMetres; };
    // The qualified call takes the unit of this class even if a derived class overrides
    // GetExportUnit, while the plain call can reach the override. Equal units cancel out. With
    // 0.3048 for the unit of this class and 1 for the other, 10 is passed on as 3.048.
    return GUI::FormatFileLength(metres * getMetres(InventoryModelC::GetExportUnit()) / getMetres(GetExportUnit()));
}

StringC InventoryModelC::GenerateItemId() const
{
    if (m_eItemIdIncrement == II_None) {
        return {};
    }
    return AskJob([this]() -> StringC {
        const StringC last = GetLastItemId();
        if (last.IsEmpty()) {
            return {};  // the user types the first one
        }
        ItemIdGeneratorC ids;
        ids.SetLastItemId(last);
        // Each call moves the generator on by one id, up or down, so calling it again continues
        // from the id before.
        const auto generate = [&] {
            return m_eItemIdIncrement == II_Up ? ids.GetNextItemId() : ids.GetPreviousItemId();
        };
        StringC next = generate();
        // Skips ids that already have a point. With T5 as the last id and T6 in the job, counting
        // up ends at T7. An empty id also ends the loop, since FindItem gives null for it, and is
        // then reported.
        while (!FindItem(next).IsNull()) {
            next = generate();  // that one has its point; those of the data file wait for theirs
        }
        if (next.IsEmpty()) {
            Tell(8443, M_NoItemIdLeft, last);
        }
        return next;
    });
}

bool InventoryModelC::CheckDuplicatePointID(const StringC& pointId)
{
    const StringC itemId = AskJob([&] {
        ODM::DbTechPointIdFilterC filter;
        filter.Set(pointId);
        StringC found;
        for (auto points = QueryItems(GetJob(), filter); found.IsEmpty() && !points.IsAtEnd(); points.Next()) {
            found = GetItemId(points.Get());
        }
        return found;
    });
    // Without an item id there is no question and the flag becomes false. Otherwise the answer is
    // both the flag and the result, so true means that the point carries no item or that the user
    // agreed to take its id over.
    m_bItemIdTakenOver =
        !itemId.IsEmpty() && GUI::Ask(8459, GUI::FormatText(TEXTS, M_PointCarriesItem, pointId, itemId));
    return itemId.IsEmpty() || m_bItemIdTakenOver;
}

// With rethrow the caller handles the conversion error; without it the user sees the message and
// the result is false.
bool InventoryModelC::TransformToLocalGrid(SDI::PositionC& position, bool rethrow)
{
    try {
        return CVT::ConverterC().Convert(position);
    } catch (const CVT::ErrorC& error) {
        if (rethrow) {
            throw;
        }
        GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
        return false;
    }
}

// The list of several codes and the single code exclude each other: with m_bFilterMultipleCodes
// set, m_strFilterCode is ignored even if the list is empty. An empty result means that no code
// filter is set.
std::vector<StringC> InventoryModelC::GetFilteredCodes() const
{
    std::vector<StringC> codes;
    if (m_bFilterMultipleCodes) {
        std::ranges::transform(m_oFilterCodelist.GetCodes(), std::back_inserter(codes), &CodeC::GetName);
    } else if (!m_strFilterCode.IsEmpty()) {
        codes.push_back(m_strFilterCode);
    }
    return codes;
}

StringC InventoryModelC::GetFilterText() const
{
    StringC codes;
    for (const StringC& code : GetFilteredCodes()) {
        // The separator is left out only before the first code, so Tree and Pole give Tree, Pole.
        codes += (codes.IsEmpty() ? L"" : L", ") + code;
    }
    return codes.IsEmpty() ? codes : GUI::FormatText(TEXTS, M_OnlyTheseCodes, codes);
}

void InventoryModelC::ResetRowDataDescription(unsigned pointNumber)
{
    // Without a point list nothing happens. Rows may be null and are passed over, and the search
    // ends at the first row with this number.
    for (int i = 0; m_pPointListIter != nullptr && i < m_pPointListIter->GetItemCount(); ++i) {
        PointRowDataC* row = m_pPointListIter->GetPointRowData(i);
        if (row != nullptr && row->m_iUniquePointId == static_cast<int>(pointNumber)) {
            row->m_strCode = row->m_strItemId = NO_VALUE;
            return;
        }
    }
}

}  // namespace TLY
