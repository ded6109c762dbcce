/*
 * Gives access by id to the setout values, which are spread over the data blocks in m_data. A
 * getter or setter offers the id to one block after the other until one accepts it, so callers
 * needn't know which block holds a value. The model owns the blocks and resets them singly or all
 * together. It also passes on heights from the road model, picks the cross section for the plot
 * and keeps a few user settings in a configuration archive. Blocks have to be added first, since
 * without them no id is answered.
 */
#include "WP_SetoutModel.h"

#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "WP_ConfigContainer.h"
#include "WP_CrossSectionNode.h"
#include "WP_ModelManager.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadModel.h"
#include "WP_Tokens.h"

namespace WP {

namespace {

/// The first block that answers.
template <class F>
bool ReadItem(const std::vector<std::unique_ptr<SetoutDataI>>& blocks, F ask)
{
    // Stops at the first true, for writing as well as for reading. If two blocks knew the same id,
    // the one added first would get it and the other would not be asked. An empty list gives
    // false.
    return std::ranges::any_of(blocks, [&ask](const auto& block) { return ask(*block); });
}

/// Settings that belong to the user, not to the point.
constexpr int s_stored[] = {MVI_ApplyDefOff, MVI_UseDefDirOff, MVI_ApplyDefOff2ndLine};

const RoadModelC* GetRoadModel()
{
    // A missing model and one of another type both end as null, which the callers have to test
    // for.
    const auto* model = dynamic_cast<const RoadModelC*>(ModelManagerC::Instance()->GetModel(MODEL_Road));
    VERIFY(model != nullptr);
    return model;
}

}  // namespace

RCL::ChainageC SetoutModelC::GetChainage(int id) const
{
    RCL::ChainageC value{};
    // Unlike the other getters, this one doesn't assert that a block knows the id; an unknown id
    // quietly gives a default chainage.
    ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetChainage(id, value); });
    return value;
}

void SetoutModelC::SetChainage(int id, const RCL::ChainageC& value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetChainage(id, value); }));
}

RCL::DoubleC SetoutModelC::GetDouble(int id) const
{
    RCL::DoubleC value{};
    // If no block answers, value keeps its default and the assertion is the only sign of a wrong
    // id. The getters below work the same way.
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetDouble(id, value); }));
    return value;
}

void SetoutModelC::SetDouble(int id, const RCL::DoubleC& value)
{
    // A value that no block accepts is dropped with an assertion.
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetDouble(id, value); }));
}

int SetoutModelC::GetLong(int id) const
{
    int value{};
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetLong(id, value); }));
    return value;
}

void SetoutModelC::SetLong(int id, int value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetLong(id, value); }));
}

bool SetoutModelC::GetBool(int id) const
{
    bool value{};
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetBool(id, value); }));
    return value;
}

void SetoutModelC::SetBool(int id, bool value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetBool(id, value); }));
}

StringC SetoutModelC::GetStr(int id) const
{
    StringC value{};
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetStr(id, value); }));
    return value;
}

void SetoutModelC::SetStr(int id, const StringC& value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetStr(id, value); }));
}

GMP::LineC SetoutModelC::GetLine(int id) const
{
    GMP::LineC value{};
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetLine(id, value); }));
    return value;
}

void SetoutModelC::SetLine(int id, const GMP::LineC& value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetLine(id, value); }));
}

GMP::Point3DC SetoutModelC::GetPt3D(int id) const
{
    GMP::Point3DC value{};
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetPt3D(id, value); }));
    return value;
}

void SetoutModelC::SetPt3D(int id, const GMP::Point3DC& value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetPt3D(id, value); }));
}

SetoutDataI::IntersectionsT SetoutModelC::GetInt3DCollection(int id) const
{
    SetoutDataI::IntersectionsT value{};
    VERIFY(ReadItem(m_data, [&](const SetoutDataI& data) { return data.GetInt3DCollection(id, value); }));
    return value;
}

void SetoutModelC::SetInt3DCollection(int id, const SetoutDataI::IntersectionsT& value)
{
    VERIFY(ReadItem(m_data, [&](SetoutDataI& data) { return data.SetInt3DCollection(id, value); }));
}

void SetoutModelC::InitValue(int id)
{
    // The result is ignored, so an id that no block knows passes without an assertion.
    ReadItem(m_data, [id](SetoutDataI& data) { return data.InitValue(id); });
}

void SetoutModelC::InitSetoutData(int type)
{
    // Type 0 stands for everything. Another type resets just the first block of that type and
    // leaves the sections, the DTM flags and the points alone; if there is no such block, nothing
    // happens.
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
    // The points live in the blocks too, and SetPt3D asserts that one of them takes the id, so a
    // full reset expects that block to be there.
    SetPt3D(MVI_ActPnt, {});
    SetPt3D(MVI_PrvPnt, {});
}

void SetoutModelC::AddSetoutData(SetoutDataI* data)
{
    // Ownership is taken before the check, so a block refused for lack of room is deleted and not
    // leaked. The caller has given the block away in either case.
    std::unique_ptr<SetoutDataI> taken(data);
    if (VERIFY(m_data.size() < MAX_DATA_COUNT)) {
        m_data.push_back(std::move(taken));
    }
}

float SetoutModelC::GetTargetHeight() const
{
    const RoadModelC* model = GetRoadModel();
    // Without a road model the answer is 0, which callers can't tell from a real height of 0.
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
        // A single section is taken whatever layer is selected. With several, the index of the
        // selected layer serves as index of the section, so the sections must be in the order of
        // the layers.
        m_sections.GetItem(m_sections.GetItemCount() > 1 ? task->GetSelectedLayerIndex() : 0, section);
    }
    return section;
}

void SetoutModelC::FillPlotCrossSection()
{
    const auto section = GetSection();
    const RCL::DoubleC offset = GetDouble(MVI_DesOffShf);
    const RCL::DoubleC height = GetDouble(MVI_ActHgtCtl) + GetDouble(MVI_HgtStlLftCtl);
    // The node needs both an offset and a height; if either is invalid, the section gets no stake
    // node.
    if (VERIFY(!section.IsNull()) && offset.IsValid() && height.IsValid()) {
        section->AddAdditionalNode(new CrossSectionNodeC(offset, height, CrossSectionNodeC::UT_StakePoint));
    }
}

bool SetoutModelC::LoadCfgSetData()
{
    // While a setout check is active, settings are neither loaded nor stored, so the archive stays
    // as it was.
    if (ConfigContainerC::Instance()->IsCheckSetoutActive()) {
        return false;
    }
    CPI::ConfigSetArchiveC archive(TEXTS, static_cast<int>(GetCfgArchiveKey()));
    unsigned version = 0;
    // The values are stored without names and only their order tells them apart, so an archive of
    // another version can't be read.
    if (!archive.Load() || !archive.GetVersionNumber(&version) || version != GetCfgArchiveVersionNo()) {
        return false;
    }
    bool values[std::size(s_stored)] = {};
    // All values are read before the first is set, so an archive that ends early leaves the model
    // unchanged.
    if (!std::ranges::all_of(values, [&archive](bool& value) { return archive.Read(value); })) {
        return false;
    }
    for (std::size_t i = 0; i < std::size(s_stored); ++i) {
        SetBool(s_stored[i], values[i]);
    }
    return true;
}

bool SetoutModelC::StoreCfgSetData()
{
    if (ConfigContainerC::Instance()->IsCheckSetoutActive()) {
        return false;
    }
    CPI::ConfigSetArchiveC archive(TEXTS, static_cast<int>(GetCfgArchiveKey()));
    archive.SetVersionNumber(GetCfgArchiveVersionNo());
    // Writes in the order of s_stored, in which LoadCfgSetData reads again. Adding, removing or
    // moving an entry changes the layout and needs a new version number.
    for (const int item : s_stored) {
        archive.Write(GetBool(item));
    }
    return archive.Store();
}

bool IsGpsSensorActive()
{
    return ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss);
}

}  // namespace WP
