/*
 * Gives one access by item id to values that are spread over several blocks. A read or write goes
 * through the blocks in the order they were added and ends at the first that accepts the id.
 * Around this the model resets blocks, picks the cross section to plot and keeps the user's offset
 * switches in the configuration archive.
 */
#include "WP_SetoutModel.h"

#include "API_Assert.h"
#include "CPI_Record.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionNode.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadModel.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

using BlocksT = std::vector<std::unique_ptr<SetoutDataI>>;

/// Of the first block that holds the item.
template <class T>
T Get(const BlocksT& blocks, bool (SetoutDataI::*get)(int, T&) const, int id)
{
    // If no block holds the item, VERIFY reports it and the caller gets a default value, such as 0
    // or false.
    T value{};
    VERIFY(std::ranges::any_of(blocks, [&](const auto& block) { return ((*block).*get)(id, value); }));
    return value;
}

/// Into the first block that holds the item.
template <class T, class ParamT>
void Set(const BlocksT& blocks, bool (SetoutDataI::*set)(int, ParamT), int id, const T& value)
{
    VERIFY(std::ranges::any_of(blocks, [&](const auto& block) { return ((*block).*set)(id, value); }));
}

/// They belong to the user, not to the point.
struct OffsetsT {
    bool m_bApply = false;
    bool m_bAtAngle = false;
    bool m_bApplyToSecondLine = false;

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // Ends at the first switch for which the visitor returns false.
        return visit(m_bApply) && visit(m_bAtAngle) && visit(m_bApplyToSecondLine);
    }
};

const RoadModelC* GetRoadModel()
{
    const auto* model = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    VERIFY(model != nullptr);
    return model;
}

}  // namespace

// True if the setout type knows an offset angle, offsets are applied and the angle is switched on.
// The switches are not looked up for a type without an angle.
bool SetoutModelC::IsOffsetSkew() const
{
    return HasOffsetAngle(ConfigContainerC::Instance()->GetActiveSetoutType()) && GetBool(MVI_ApplyDefOff) &&
           GetBool(MVI_UseDefDirOff);
}

RCL::ChainageC SetoutModelC::GetChainage(int id) const
{
    RCL::ChainageC value;
    // No VERIFY, unlike in Get(): an item that no block answers is allowed here and yields the
    // default chainage.
    std::ranges::any_of(m_data, [&](const auto& block) { return block->GetChainage(id, value); });
    return value;
}

void SetoutModelC::SetChainage(int id, const RCL::ChainageC& value)
{
    Set(m_data, &SetoutDataI::SetChainage, id, value);
}

RCL::DoubleC SetoutModelC::GetDouble(int id) const
{
    return Get(m_data, &SetoutDataI::GetDouble, id);
}

void SetoutModelC::SetDouble(int id, const RCL::DoubleC& value)
{
    Set(m_data, &SetoutDataI::SetDouble, id, value);
}

RCL::DoubleC SetoutModelC::GetTypedDouble(int id) const
{
    RCL::DoubleC value;
    std::ranges::any_of(m_data, [&](const auto& block) { return block->GetTypedDouble(id, value); });
    return value;
}

int SetoutModelC::GetLong(int id) const
{
    return Get(m_data, &SetoutDataI::GetLong, id);
}

void SetoutModelC::SetLong(int id, int value)
{
    Set(m_data, &SetoutDataI::SetLong, id, value);
}

bool SetoutModelC::GetBool(int id) const
{
    return Get(m_data, &SetoutDataI::GetBool, id);
}

void SetoutModelC::SetBool(int id, bool value)
{
    Set(m_data, &SetoutDataI::SetBool, id, value);
}

StringC SetoutModelC::GetStr(int id) const
{
    StringC value;  // empty where the task has no such line
    std::ranges::any_of(m_data, [&](const auto& block) { return block->GetStr(id, value); });
    return value;
}

void SetoutModelC::SetStr(int id, const StringC& value)
{
    Set(m_data, &SetoutDataI::SetStr, id, value);
}

GMP::LineC SetoutModelC::GetLine(int id) const
{
    return Get(m_data, &SetoutDataI::GetLine, id);
}

void SetoutModelC::SetLine(int id, const GMP::LineC& value)
{
    Set(m_data, &SetoutDataI::SetLine, id, value);
}

GMP::Point3DC SetoutModelC::GetPt3D(int id) const
{
    return Get(m_data, &SetoutDataI::GetPt3D, id);
}

void SetoutModelC::SetPt3D(int id, const GMP::Point3DC& value)
{
    Set(m_data, &SetoutDataI::SetPt3D, id, value);
}

SetoutDataI::IntersectionsT SetoutModelC::GetInt3DCollection(int id) const
{
    return Get(m_data, &SetoutDataI::GetInt3DCollection, id);
}

void SetoutModelC::SetInt3DCollection(int id, const SetoutDataI::IntersectionsT& value)
{
    Set(m_data, &SetoutDataI::SetInt3DCollection, id, value);
}

// A block refuses an item it does not hold or that is RS_Never, and then the next block is asked.
void SetoutModelC::InitValue(int id)
{
    std::ranges::any_of(m_data, [id](const auto& block) { return block->InitValue(id); });
}

// Type 0 resets the whole model, any other value just the first block of that type. An unknown
// type changes nothing.
void SetoutModelC::InitSetoutData(int type)
{
    if (type != 0) {
        const auto data =
            std::ranges::find_if(m_data, [type](const auto& d) { return d->GetSetoutDataType() == type; });
        if (data != m_data.end()) {
            (*data)->Init();
        }
        return;
    }
    for (const auto& data : m_data) {
        data->Init();
    }
    m_sections.Clear();
    m_bDtm = m_b2ndDtm = false;
    // The blocks keep both points in Init(), so a full reset has to clear them by hand. When a
    // single block is reset they survive.
    SetPt3D(MVI_ActPnt, {});
    SetPt3D(MVI_PrvPnt, {});
}

// Takes ownership at once, so a block beyond MAX_DATA_COUNT is deleted rather than leaked. A block
// added earlier takes precedence over later ones with the same item.
void SetoutModelC::AddSetoutData(SetoutDataI* data)
{
    std::unique_ptr<SetoutDataI> taken(data);
    if (VERIFY(m_data.size() < MAX_DATA_COUNT)) {
        m_data.push_back(std::move(taken));
    }
}

float SetoutModelC::GetTargetHeight() const
{
    const RoadModelC* model = GetRoadModel();
    return model == nullptr ? 0.0F : static_cast<float>(model->GetTargetHeight());
}

float SetoutModelC::GetVerticalOffset() const
{
    const RoadModelC* model = GetRoadModel();
    return model == nullptr ? 0.0F : static_cast<float>(model->GetVerticalOffset());
}

GMP::RefCountPtrC<CrossSectionC> SetoutModelC::GetSection() const
{
    GMP::RefCountPtrC<CrossSectionC> section;
    const ObjectWizardModelC* task = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (VERIFY(task != nullptr)) {
        // With several sections the selected layer is the index; a lone section is taken whatever
        // layer is selected. With three sections and layer 2 that is item 2, with one section item
        // 0.
        m_sections.GetItem(m_sections.GetItemCount() > 1 ? task->GetSelectedLayerIndex() : 0, section);
    }
    return section;
}

// Marks the stake point in the section. Its height is the sum of two items: 100.0 and 2.5 put the
// node at 102.5. Without a valid offset or height no node is added.
void SetoutModelC::FillPlotCrossSection()
{
    const auto section = GetSection();
    const RCL::DoubleC offset = GetDouble(MVI_DesOffShf);
    const RCL::DoubleC height = GetDouble(MVI_ActHgtCtl) + GetDouble(MVI_HgtStlLftCtl);
    if (VERIFY(!section.IsNull()) && offset.IsValid() && height.IsValid()) {
        section->AddAdditionalNode(new CrossSectionNodeC(offset, height, CrossSectionNodeC::UT_StakePoint));
    }
}

// Returns false in check setout or if the record can't be loaded, and the switches then keep their
// values. Reading goes into a local record first, so the model is not changed by half a record.
bool SetoutModelC::LoadCfgSetData()
{
    OffsetsT offsets;
    if (ConfigContainerC::Instance()->IsCheckSetoutActive() ||
        !CPI::LoadRecord(TEXTS, static_cast<int>(GetCfgArchiveKey()), GetCfgArchiveVersionNo(), offsets)) {
        return false;
    }
    SetBool(MVI_ApplyDefOff, offsets.m_bApply);
    SetBool(MVI_UseDefDirOff, offsets.m_bAtAngle);
    SetBool(MVI_ApplyDefOff2ndLine, offsets.m_bApplyToSecondLine);
    return true;
}

// Check setout stores nothing, so the switches saved while staking are still there afterwards.
bool SetoutModelC::StoreCfgSetData()
{
    return !ConfigContainerC::Instance()->IsCheckSetoutActive() &&
           CPI::StoreRecord(
               TEXTS, static_cast<int>(GetCfgArchiveKey()), GetCfgArchiveVersionNo(),
               OffsetsT{GetBool(MVI_ApplyDefOff), GetBool(MVI_UseDefDirOff), GetBool(MVI_ApplyDefOff2ndLine)});
}

}  // namespace WP
