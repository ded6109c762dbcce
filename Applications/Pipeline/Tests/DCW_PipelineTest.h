/*
 * Sets up what the pipeline tests share: a job with the sample codes, a model whose roles are
 * mapped to these codes, and an office inventory file that the model has read. The static helpers
 * store points with item ids and codes, typed positions and measurement records in that job. Tests
 * then work on m_model, which is the model that m_holder holds. The setup is complete before a
 * test body begins, and the screens are ended before the model goes.
 */
#pragma once

#include "ABL_PointCode.h"
#include "DCW_Model.h"
#include "DCW_Texts.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "TST_Screen.h"
#include "VLR_SampleCodes.h"

#include <filesystem>
#include <fstream>

/// A job with the codes of the sample, and a pipeline that knows what they stand for. The joints J101, 12.05 m, and
/// J102, 11.98 m, come from the office.
class PipelineTestC : public TST::ScreenTestC {
protected:
    PipelineTestC()
    {
        VLR::AddInventoryCodes(GetJob());
        // The index in this list is the number of the role, so the order has to match RoleT:
        // names[2] is WELD, and 3 to 6 are its attributes.
        const wchar_t* names[] = {L"JOINT",        L"Length",      L"WELD",    L"Location",
                                  L"Joint behind", L"Joint ahead", L"Cover",   L"FIELD BEND",
                                  L"MADE BEND",    L"BEND POINT",  L"Bend id", L"LOOSE END",
                                  L"Location",     L"Joint",       L"PUP",     L"GROUND"};
        for (int role = 0; role < static_cast<int>(std::size(names)); ++role) {
            m_model.GetCodeMapping()->SetCodelistName(role, names[role]);
        }
        const auto folder = m_folder.GetPath() / "Internal/Data/Inventory";
        std::filesystem::create_directories(folder);
        // The stream is a temporary, closed at the end of this statement, so the file is complete
        // before the model reads it below.
        std::ofstream(folder / "Office.tly") << "--TLY,1.0\n--JOINT,Length,Heat number\nJ101,12.05,H7\nJ102,11.98,H8\n";
        m_model.m_strCodelistName = L"Sample";
        m_model.m_strLastInventoryDataFile = L"Office";
        m_model.m_bUseItemId = true;
        EXPECT_TRUE(m_model.ValidateInventoryDataFile());
    }

    // Members are destroyed after this body, so the model still exists while the screens end.
    ~PipelineTestC() override { End(); }

    static ODM::DbTechnicalPointRefC StoreItem(const StringC& pointId, double east, const StringC& itemId,
                                               const StringC& code, const std::vector<ODM::DbVariantC>& values = {})
    {
        const auto point = StorePoint(pointId);
        SDI::PositionC position = point->GetPosition();
        // North comes before east here.
        position.SetCoordinates({978.0, east, 98.5});
        point->SetPosition(position);
        ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(
            2, TLY::InventoryModelC::GetAnnotation(itemId).c_str());
        const auto attributes = ODM::DbCodeDescriptorC::Find(GetJob(), code)->GetAttributeDescriptors();
        ABL::AttributeValuesT all;
        // Values go to the attributes by position, so there may be no more of them than the code
        // has; an empty one skips an attribute.
        for (std::size_t i = 0; i < values.size(); ++i) {
            all.emplace_back(attributes[i], values[i]);
        }
        ABL::StorePointCode(point, code, all);
        return point;
    }

    /// Under "Points", for what was measured.
    static void Type(const StringC& pointId, double east, double height)
    {
        // The point has to exist. Its measured position stays, and the typed one is added beside
        // it as a control point.
        const auto id = ODM::DbAbstractPointC::Find(GetJob(), pointId);
        SDI::PositionC position = id->GetTechnicalPoints().Query().Get()->GetPosition();
        position.SetCoordinates({978.0, east, height});
        position.SetCoordinateClass(SDI::PositionC::CC_Control);
        ODM::DbTechnicalPointC::Create(GetJob(), id, position);
    }

    /// What was stored with a point when it was measured.
    static DCW::ACS::DbPointResultAccessorC AddRecord(const ODM::DbTechnicalPointRefC& point)
    {
        DCW::ACS::DbPointResultAccessorC record;
        const auto run = ODM::DbApplicationC::Create(GetJob(), "Pipeline", 2, DCW::APP_ID);
        record.Attach(*ODM::DbPointResultC::Create(GetJob(), "measured", run, point));
        return record;
    }

    /// Lives until the last screen has gone.
    GUI::ModelHandlerC m_holder = [] {
        GUI::ModelHandlerC holder;
        holder.SetModel(new DCW::PipelineModelC);
        return holder;
    }();
    // Has to be declared after m_holder, because members are initialised in the order of their
    // declaration.
    DCW::PipelineModelC& m_model = static_cast<DCW::PipelineModelC&>(*m_holder.GetModel());
};
