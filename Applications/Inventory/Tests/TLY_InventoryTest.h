/*
 * Gives inventory tests a job, a folder and a model to work on. The constructor creates the pipe
 * code before its attributes, since AddAttribute puts them on m_pipe. Tests then store items
 * directly with StoreItem or lay out files with Write, let screens work on m_pModel, and look at
 * written files with Read.
 */
#pragma once

#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbJob.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "TLY_Model.h"
#include "TST_Screen.h"

#include <filesystem>
#include <fstream>

/// A job with two codes: a sign without attributes, and a pipe whose material decides about its joint. All that is told
/// gets its first answer, and the files lie where the inventory looks for them.
class InventoryTestC : public TST::ScreenTestC {
protected:
    using AttributeT = ODM::DbCodeAttributeDescriptorC;

    InventoryTestC()
    {
        // An output stream doesn't create folders, so Write depends on this one being there.
        std::filesystem::create_directories(GetFolder());
        ODM::DbCodeDescriptorC::Create(GetJob(), L"Sign", ODM::DbCodeGroupC());
        m_pipe = ODM::DbCodeDescriptorC::Create(GetJob(), L"Pipe", ODM::DbCodeGroupC());
        AddAttribute(L"Material", API::VT_WString, {L"steel", L"clay"});
        AddAttribute(L"Joint", API::VT_WString, {L"weld", L"flange", L"sleeve"});
        AddAttribute(L"Depth", API::VT_Real);
        AddAttribute(L"Count", API::VT_Long);
        AddAttribute(L"Note", API::VT_WString);
        // The fixture's own reference, given back in the destructor, lets the model outlive the
        // screens that a test opens and ends.
        m_pModel->IncrementRefCount();
        m_pModel->m_strCodelistName = L"Site codes";
        GUI::ScreenC::Instance()->SetAnswerAll(true);
    }

    ~InventoryTestC() override { m_pModel->DecrementRefCount(); }

    std::filesystem::path GetFolder() const { return m_folder.GetPath() / "Internal/Data/Inventory"; }

    void Write(const std::string& name, const std::string& bytes) const
    {
        // The temporary stream is closed at the end of the statement, so the bytes can be read as
        // soon as this returns. Binary mode leaves line ends as they are.
        std::ofstream(GetFolder() / name, std::ios::binary) << bytes;
    }

    std::string Read(const std::string& name) const
    {
        std::ifstream stream(GetFolder() / name, std::ios::binary);
        // A file that can't be opened reads as an empty string.
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    void AddAttribute(const StringC& name, int type, const std::vector<ODM::DbVariantC>& choices = {})
    {
        const auto attribute = AttributeT::Create(m_pipe, name, type);
        // Without choices the attribute stays free text or a free number, and its status is left
        // alone.
        if (!choices.empty()) {
            attribute->SetChoices(choices);
            attribute->SetStatus(AttributeT::CAS_HasChoiceList, 0);
        }
    }

    static ODM::DbTechnicalPointRefC StoreItem(const StringC& pointId, const StringC& itemId, const StringC& code = L"",
                                               const std::vector<ODM::DbVariantC>& values = {})
    {
        const auto point = StorePoint(pointId);
        // Annotation 2 carries the item id, while 0 is free for a note.
        ODM::DbTechnicalPointGenResultAccessorC(point).SetPointAnnotation(
            2, TLY::InventoryModelC::GetAnnotation(itemId).c_str());
        // Without a code the values are ignored.
        if (!code.IsEmpty()) {
            const auto descriptor = ODM::DbCodeDescriptorC::Find(GetJob(), code);
            const auto instance = ODM::DbCodeInstanceC::Create(descriptor, point->GetAbstractPoint());
            const auto attributes = descriptor->GetAttributeDescriptors();
            // Values are matched by position and must not outnumber the code's attributes. Fewer
            // are fine: the rest get no instance.
            for (std::size_t i = 0; i < values.size(); ++i) {
                instance->CreateAttributeInstance(attributes[i], values[i]);
            }
        }
        return point;
    }

    ODM::DbCodeDescriptorRefC m_pipe;
    TLY::InventoryModelC* m_pModel = new TLY::InventoryModelC;
};
