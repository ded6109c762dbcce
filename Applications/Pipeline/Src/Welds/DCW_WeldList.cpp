/*
 * Reads the welds and loose ends of a job into rows, has OrderWelds sort them into sections and
 * serves them to list and map. m_stored keeps the rows in the order they were found or added, and
 * m_vecRowData holds the same rows in pipe order, so adding or removing rows has to be followed by
 * Order. The list registers itself with the model and on closing leaves its rows there, for the
 * next list to take over while the job's revision is the same. Further functions find the welds of
 * a joint and rename a joint in the job.
 */
#include "DCW_WeldList.h"

#include "ABL_PointCode.h"
#include "API_HostTexts.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "GUI_ListRow.h"
#include "GUI_ProgressDialog.h"
#include "ODM_DbCodeAttributeInstance.h"
#include "ODM_DbDatabase.h"
#include "TLY_AskJob.h"
#include "TLY_ItemId.h"

#include <algorithm>
#include <array>
#include <tuple>

namespace DCW {
namespace {

// Makes a text for display. Joints have to be compared by the raw values in m_weld, where a
// missing id is still empty.
StringC OrNone(const StringC& text)
{
    return text.IsEmpty() ? StringC(0, HT_None) : text;
}

StringC GetDisplayId(const WeldRowDataC& weld)
{
    return weld.HasItemId() ? weld.m_strItemId : weld.m_strPointId;
}

// The location is not asked for: without that attribute it stays empty, and all welds count as
// being at one location.
bool HasJoints(const PipelineModelC& model)
{
    return model.HasRole(CMI_WELD_JOINT_BEHIND) && model.HasRole(CMI_WELD_JOINT_AHEAD);
}

/// Asks for the codes once, and for each weld only what tells its place in the pipe: there are tens of thousands.
class WeldReaderC {
public:
    // A loose end has one joint, so its role is given twice and the id lands in both places: with
    // joint P7 the row gets P7 behind and P7 ahead. The weld code must stay first in m_codes, as
    // Read knows a loose end by its position there.
    explicit WeldReaderC(const PipelineModelC& model)
        : m_job(model.GetJob()),
          m_codes{
              ReadCode(model, CMI_WELD, {CMI_WELD_JOINT_BEHIND, CMI_WELD_JOINT_AHEAD, CMI_WELD_LOCATION}),
              ReadCode(model, CMI_LOOSE_END, {CMI_LOOSE_END_JOINT_ID, CMI_LOOSE_END_JOINT_ID, CMI_LOOSE_END_LOCATION})}
    {
    }

    /// Null for what is neither a weld nor a loose end.
    std::shared_ptr<WeldRowDataC> Read(const ODM::DbTechnicalPointC::ListedT& point) const
    {
        // A role without a name would match a point without a code, hence the test for an empty
        // code.
        const auto code = std::ranges::find(m_codes, point.m_strCode, &CodeT::m_strName);
        if (code == m_codes.end() || point.m_strCode.IsEmpty()) {
            return nullptr;
        }
        auto row = std::make_shared<WeldRowDataC>();
        row->m_refTP = {m_job, point.m_uId};
        const auto item = ABL::GetPointCode(row->m_refTP);
        // An attribute the code lacks and a value that was not entered both become an empty text,
        // which the sorting takes as a missing joint.
        const auto getValue = [&](std::size_t place) {
            const auto& attribute = code->m_attributes[place];
            const auto value =
                attribute.IsNull() ? ODM::DbVariantC() : ODM::DbCodeAttributeInstanceC(item, attribute).GetValue();
            return value.IsNull() ? StringC() : TLY::InventoryModelC::GetVariantString(value);
        };
        row->m_weld = {getValue(0), getValue(1), getValue(2), code == m_codes.begin() + 1};
        row->m_strPointId = point.m_strPointId;
        row->m_strCode = point.m_strCode;
        row->m_strItemId = OrNone(TLY::InventoryModelC::GetItemId(point.m_strAnnotation3));
        row->m_dTimeStamp = point.m_dTime;
        row->m_iUniquePointId = static_cast<int>(point.m_uId);
        return row;
    }

private:
    using AttributesT = std::array<ODM::DbCodeAttributeDescriptorRefC, 3>;  ///< joint behind, joint ahead, location
    struct CodeT {
        StringC m_strName;
        AttributesT m_attributes;
    };

    // Finds the attributes by their roles once, so that Read can fetch the values by position.
    // Without a descriptor in the job the attributes stay null.
    static CodeT ReadCode(const PipelineModelC& model, RoleT code, const std::array<RoleT, 3>& roles)
    {
        CodeT known{model.GetRoleName(code), {}};
        const auto descriptor = ODM::DbCodeDescriptorC::Find(model.GetJob(), known.m_strName);
        if (!descriptor.IsNull()) {
            for (const auto& attribute : descriptor->GetAttributeDescriptors()) {
                // Goes on after a match, since the same role may stand at two positions, as it
                // does for loose ends.
                for (std::size_t i = 0; i < roles.size(); ++i) {
                    if (model.IsRole(attribute->GetName(), roles[i])) {
                        known.m_attributes[i] = attribute;
                    }
                }
            }
        }
        return known;
    }

    ODM::DbDatabaseC* m_job;
    std::array<CodeT, 2> m_codes;  ///< weld, loose end
};

}  // namespace

// Takes the rows from the model if the job has the revision they were kept under, and otherwise
// reads them from the job. Sections are worked out anew in both cases, because only the rows are
// kept.
WeldListIteratorC::WeldListIteratorC(PipelineModelC& model) : m_model(model)
{
    m_model.m_pWeldListIter = this;
    if (m_model.m_knownWelds.m_uRevision == m_model.GetJob()->GetRevision()) {
        m_stored = m_model.m_knownWelds.m_stored;
        Order();
    } else {
        Refresh(true);
    }
}

WeldListIteratorC::~WeldListIteratorC()
{
    if (m_model.m_pWeldListIter == this) {  // the other sensor's screen may have come up already
        m_model.m_pWeldListIter = nullptr;
        // The rows are stamped with the revision at closing, not the one at reading. Changes to
        // welds made in between must therefore have reached m_stored through Update, Move, Remove
        // or Refresh, or the next list would take over old rows.
        m_model.m_knownWelds = {m_model.GetJob()->GetRevision(), m_stored};
    }
}

// Does nothing without reload, as Update and Remove order the rows themselves. If the weld code or
// a joint role is missing, the list becomes empty, and Order still runs to clear the rows shown
// before.
void WeldListIteratorC::Refresh(bool reload)
{
    if (reload) {
        m_stored.clear();
        if (m_model.HasRole(CMI_WELD) && HasJoints(m_model)) {
            ReadWelds();
        }
        Order();
    }
}

// Missing roles are told first and alone: without them no welds are read, so there are no
// conflicts or sections to speak of.
void WeldListIteratorC::TellFaults() const
{
    if (!m_model.HasRole(CMI_WELD)) {
        Tell(8509, M_NoWeldCode, StringC(L"Weld"));
    } else if (!HasJoints(m_model)) {
        Tell(8510, M_NoJointAttributes, StringC(L"Weld joint behind"), StringC(L"Weld joint ahead"));
    } else {
        TellConflicts();
        TellSections();
    }
}

// A single section is the normal case and brings no message. Without a section there is one only
// from two stored rows on, since one weld alone cannot make a section.
void WeldListIteratorC::TellSections() const
{
    if (GetSectionCount() == 0 && m_stored.size() > 1) {
        Tell(8513, M_NoSection);
    } else if (GetSectionCount() > 1) {
        Tell(8514, M_Sections, GetSectionCount());
    }
}

void WeldListIteratorC::ReadWelds()
{
    constexpr std::size_t interval = 500;
    GUI::ProgressDialogC progress;
    progress.SetTitle(StringC(APP_ID, TX_WeldsTitle));
    progress.ShowCancelKey(false);
    progress.Show();
    m_stored = TLY::AskJob([&] {
        std::vector<std::shared_ptr<WeldRowDataC>> welds;
        const WeldReaderC reader(m_model);
        const auto points =
            FindPointsOfCodes(m_model.GetJob(), {m_model.GetRoleName(CMI_WELD), m_model.GetRoleName(CMI_LOOSE_END)});
        for (const auto& point : points) {
            welds.push_back(reader.Read(point));
            // Progress moves every 500 rows: of 2000 points, the 500th gives 25 percent.
            // Multiplying before dividing keeps the whole-number division from giving 0.
            if (welds.size() % interval == 0) {
                progress.SetProgress(static_cast<int>(welds.size() * 100 / points.size()));
            }
        }
        return welds;
    });
}

// Sorts the welds and rebuilds the visible rows. OrderWelds answers with indices into m_stored, in
// its places and its conflicts alike, so m_order is valid only until m_stored gains or loses a
// row.
void WeldListIteratorC::Order()
{
    std::vector<WeldT> welds;
    std::ranges::transform(m_stored, std::back_inserter(welds), [](const auto& row) { return row->m_weld; });
    m_order = OrderWelds(welds);
    const WeldRowDataC* current = GetWeldRowData();
    // Remembered by point id before the rows are cleared, because the current weld may get another
    // row number.
    const StringC selected = current != nullptr ? current->m_strPointId : StringC();
    ClearVector();
    for (const WeldOrderT::PlaceT& place : m_order.m_places) {
        const auto& row = m_stored[place.m_uWeld];
        row->m_iSection = place.m_iSection;
        row->m_bValid = place.m_bValid;
        row->m_strJointBehind = OrNone(place.m_strJointBehind);
        row->m_strJointAhead = OrNone(place.m_strJointAhead);
        m_vecRowData.push_back(row);
    }
    if (!Search(selected)) {
        Reset();
    }
}

// With a weld given, tells only the conflicts it takes part in; with null, all of them. The copies
// keep the indices of the conflicts and the rows they refer to together.
void WeldListIteratorC::TellConflicts(const WeldRowDataC* weld) const
{
    // The list may be read again under a message.
    const auto stored = m_stored;
    for (const WeldOrderT::ConflictT& conflict : std::vector(m_order.m_conflicts)) {
        const WeldRowDataC& first = *stored[conflict.m_uFirst];
        const WeldRowDataC& second = *stored[conflict.m_uSecond];
        if (weld == nullptr || weld == &first || weld == &second) {
            Tell(conflict.m_bAhead ? 8512 : 8511, conflict.m_bAhead ? M_SameJointAhead : M_SameJointBehind,
                 conflict.m_bAhead ? second.m_weld.m_strJointAhead : second.m_weld.m_strJointBehind,
                 GetDisplayId(first), GetDisplayId(second));
        }
    }
}

// Brings a stored or changed point into the list without reading the whole job. The result of Read
// is null if the point is no longer a weld or loose end; its row is then removed.
void WeldListIteratorC::Update(const ODM::DbTechnicalPointRefC& point)
{
    const auto [row, name, itemId] = TLY::AskJob([&] {
        const StringC id = TLY::InventoryModelC::GetItemId(*point);
        const auto code = ABL::GetPointCode(point);
        const auto weld =
            WeldReaderC(m_model).Read({.m_uId = point.GetUniqueId(),
                                       .m_strPointId = point->GetName(),
                                       .m_iClass = point->GetCoordinateClass(),
                                       .m_dTime = point->GetTimeStamp(),
                                       .m_strCode = code.IsNull() ? StringC() : code->GetCode()->GetName(),
                                       .m_strAnnotation3 = TLY::InventoryModelC::GetAnnotation(id),
                                       .m_purpose = point->GetPurpose()});
        return std::tuple(weld, point->GetName(), OrNone(id));
    });
    // A known point keeps its place in m_stored, because the order there decides which of two
    // conflicting welds stays valid, where a ring begins and which weld is the newest.
    const auto known = std::ranges::find(m_stored, name, [](const auto& other) { return other->m_strPointId; });
    if (row != nullptr && known != m_stored.end()) {
        *known = row;  // its turn is that of its point
    } else if (row != nullptr) {
        m_stored.push_back(row);
    }
    // Drops other rows with the same point name or item id, so that an item moved from point W1 to
    // W3 is listed once. The text for none is left out of the comparison, or a weld without an id
    // would remove all others without one.
    std::erase_if(m_stored, [&](const auto& other) {
        return other != row &&
               (other->m_strPointId == name || (other->m_strItemId == itemId && itemId != StringC(0, HT_None)));
    });
    Order();
    if (row != nullptr) {
        TellConflicts(row.get());
    }
}

// Points the row to another point of the same name. Joints and order stay as they are, and the
// visible rows share the object, so Order is not needed.
void WeldListIteratorC::Move(const ODM::DbTechnicalPointRefC& counting)
{
    const StringC name = counting->GetName();
    const auto row = std::ranges::find(m_stored, name, [](const auto& weld) { return weld->m_strPointId; });
    if (row != m_stored.end()) {
        (*row)->m_refTP = counting;
        (*row)->m_iUniquePointId = static_cast<int>(counting.GetUniqueId());
    }
}

void WeldListIteratorC::Remove(unsigned pointNumber)
{
    std::erase_if(m_stored,
                  [pointNumber](const auto& row) { return row->m_iUniquePointId == static_cast<int>(pointNumber); });
    // Sorting starts afresh, so a weld that was invalid because of the removed one can find its
    // place now.
    Order();
}

// Finds where the pipe can go on from the newest weld, which is the last in m_stored that is not a
// loose end. In a section of welds A, B, C the answer is the joint ahead for C, the joint behind
// for A, with the flag set, and no joint for B. A weld outside any section gives its location
// alone, since either side could be meant.
WeldListIteratorC::OpenJointT WeldListIteratorC::FindOpenJointOfLastWeld() const
{
    const auto newest =
        std::find_if(m_stored.rbegin(), m_stored.rend(), [](const auto& row) { return !row->m_weld.m_bLooseEnd; });
    if (newest == m_stored.rend()) {
        return {};
    }
    const WeldT& weld = (*newest)->m_weld;
    if ((*newest)->m_iSection == 0) {
        return {weld.m_strLocation, StringC()};
    }
    const auto place = std::ranges::find(m_vecRowData, *newest) - m_vecRowData.begin();
    // Neighbours in the list may belong to another section, so the number is compared too. The
    // test for a negative index covers the first row.
    const auto isInSection = [&](std::ptrdiff_t index) {
        const WeldRowDataC* row = index >= 0 ? GetWeldRowData(static_cast<int>(index)) : nullptr;
        return row != nullptr && row->m_iSection == (*newest)->m_iSection;
    };
    if (!isInSection(place - 1)) {
        return {weld.m_strLocation, weld.m_strJointBehind, true};
    }
    return {weld.m_strLocation, isInSection(place + 1) ? StringC() : weld.m_strJointAhead};
}

// Compares folded ids, so that other spellings of the joint are found too. The temporary list
// takes the model's m_pWeldListIter and sets it to null when it goes, so no other list may be in
// use during the call. It also leaves its rows with the model, which spares the next call the
// reading.
std::vector<std::shared_ptr<WeldRowDataC>> FindWeldsOf(PipelineModelC& model, const StringC& joint)
{
    auto welds = WeldListIteratorC(model).GetStoredWelds();
    std::erase_if(welds, [wanted = TLY::FoldItemId(joint)](const auto& row) {
        return TLY::FoldItemId(row->m_weld.m_strJointBehind) != wanted &&
               TLY::FoldItemId(row->m_weld.m_strJointAhead) != wanted;
    });
    return welds;
}

// Two welds shown as 12 and W7 give "12, W7"; no welds give an empty text.
StringC JoinIds(const std::vector<std::shared_ptr<WeldRowDataC>>& welds)
{
    StringC ids;
    for (const auto& weld : welds) {
        ids += (ids.IsEmpty() ? L"" : L", ") + GetDisplayId(*weld);
    }
    return ids;
}

// Changes the joint attributes whose value is the old id in any spelling and leaves the others, so
// a weld keeps the joint on its other side.
void RenameJoint(const PipelineModelC& model, const WeldRowDataC& weld, const StringC& from, const StringC& to)
{
    const auto code = ABL::GetPointCode(weld.m_refTP);
    if (code.IsNull()) {
        return;  // it was that of the new id's former owner
    }
    for (const auto& value : code->GetAttributeInstances()) {
        const auto& attribute = value->GetDescriptor();
        const bool isJoint =
            std::ranges::any_of(JOINT_IDS, [&](RoleT role) { return model.IsRole(attribute->GetName(), role); });
        if (isJoint && !value->GetValue().IsNull() &&
            TLY::FoldItemId(TLY::InventoryModelC::GetVariantString(value->GetValue())) == TLY::FoldItemId(from)) {
            // The text is parsed to the attribute's own type, as joint ids need not be stored as
            // text.
            value->SetValue(ABL::ParseAttributeValue(to, attribute->GetValueType()));
        }
    }
}

// All columns are defined, but each view shows at most four of them. Without item ids that column
// is filled and appears in no view.
WeldListCtrlC::WeldListCtrlC(WeldListIteratorC* welds, bool showItemId)
{
    AddCol(StringC(0, MD_POINT_ID_TOK), colPointId);
    AddCol(StringC(0, MD_POINT_CODE_TOK), colCode);
    AddCol(StringC(APP_ID, TX_ItemId), colItemId);
    AddCol(StringC(APP_ID, TX_Section), colSection);
    AddCol(StringC(APP_ID, TX_JointBehind), colJointBehind);
    AddCol(StringC(APP_ID, TX_JointAhead), colJointAhead);
    AddCol(StringC(0, MD_DATE_TOK), colDate);
    AddCol(StringC(0, MD_TIME_TOK), colTime);
    if (showItemId) {
        AddColumnView({colPointId, colCode, colItemId, colSection});
    } else {
        AddColumnView({colPointId, colCode, colSection});
    }
    AddColumnView({colPointId, colCode, colJointBehind, colJointAhead});
    AddColumnView({colPointId, colCode, colDate, colTime});
    SetIterator(welds);
}

bool WeldListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    // Reads the current row of the iterator it is given, so the caller has to set the position.
    // False means there is no row.
    const WeldRowDataC* weld = static_cast<const WeldListIteratorC*>(list)->GetWeldRowData();
    if (weld == nullptr) {
        return false;
    }
    row->SetItemText(colPointId, weld->m_strPointId);
    row->SetItemText(colCode, weld->m_strCode);
    row->SetItemText(colItemId, weld->m_strItemId);
    // Section 0 stands for a weld without neighbours or an invalid one and is shown as none.
    row->SetItemText(colSection,
                     weld->m_iSection > 0 ? StringC(std::to_string(weld->m_iSection)) : StringC(0, HT_None));
    row->SetItemText(colJointBehind, weld->m_strJointBehind);
    row->SetItemText(colJointAhead, weld->m_strJointAhead);
    row->SetItemText(colDate, GUI::Date2String(weld->m_dTimeStamp));
    row->SetItemText(colTime, GUI::Time2String(weld->m_dTimeStamp));
    return true;
}

}  // namespace DCW
