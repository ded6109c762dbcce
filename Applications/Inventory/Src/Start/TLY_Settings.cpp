#include "TLY_Settings.h"

#include "CPI_Archive.h"
#include "TLY_Model.h"

namespace TLY {
namespace {

/// In the order in which they are stored.
template <class ModelT, class VisitorT>
void VisitSettings(ModelT& model, VisitorT visit)
{
    visit(model.m_strLastCodeRulesFile);
    visit(model.m_eLastCodeRulesFilesDevice);
    visit(model.m_bUseItemId);
    visit(model.m_strLastInventoryDataFile);
    visit(model.m_eLastInventoryDataFilesDevice);
    visit(model.m_eItemIdIncrement);
    visit(model.m_bFilterMultipleCodes);
    visit(model.m_strFilterCode);
    visit(model.m_oFilterCodelist);
    visit(model.m_lExportSelection);
    visit(model.m_eExportDevice);
    visit(model.m_lExportFileChoice);
    visit(model.m_lExportCoordinatesType);
    visit(model.m_strExportCompanyName);
    visit(model.m_bExportIncludePosition);
    visit(model.m_bExportOption2);
    visit(model.m_bExportOption1);
    visit(model.m_eMergeSourceDevice);
    visit(model.m_lMergeSourceDirectory);
    visit(model.m_eMergeFileDevice);
    visit(model.m_lMergeFileChoice);
    visit(model.m_bAllowDuplicateItemId);
    visit(model.m_strDuplicateItemIdPrefix);
    visit(model.m_bUpdateMasterInventoryFile);
}

struct ReaderT {
    CPI::ArchiveC& m_archive;

    void operator()(StringC& text) const { m_archive.Read(text); }
    void operator()(bool& flag) const { m_archive.Read(flag); }
    template <class NumberT>
    void operator()(NumberT& number) const
    {
        if (short stored = 0; m_archive.Read(stored)) {
            number = static_cast<NumberT>(stored);
        }
    }
    void operator()(CodelistC& codes) const
    {
        codes.Clear();
        short count = 0;
        m_archive.Read(count);
        for (StringC name; count > 0 && m_archive.Read(name); --count) {
            codes.AddCode(CodeC(name));
        }
    }
};

struct WriterT {
    CPI::ArchiveC& m_archive;

    void operator()(const StringC& text) const { m_archive.Write(text); }
    void operator()(const bool& flag) const { m_archive.Write(flag); }
    template <class NumberT>
    void operator()(const NumberT& number) const
    {
        m_archive.Write(static_cast<short>(number));
    }
    void operator()(const CodelistC& codes) const
    {
        m_archive.Write(static_cast<short>(codes.GetCodes().size()));
        for (const CodeC& code : codes.GetCodes()) {
            m_archive.Write(code.GetName());
        }
    }
};

}  // namespace

void ReadSettings(CPI::ArchiveC& archive, InventoryModelC& model)
{
    VisitSettings(model, ReaderT{archive});
}

void WriteSettings(CPI::ArchiveC& archive, const InventoryModelC& model)
{
    VisitSettings(model, WriterT{archive});
}

}  // namespace TLY
