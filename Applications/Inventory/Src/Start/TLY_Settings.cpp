/*
 * Reads and writes the settings of the inventory model as a plain sequence of values without
 * names. One function visits the settings in a fixed order, and a reader or a writer is passed to
 * it, so both directions follow the same order. The job name comes after them and decides whether
 * the stored code filter still applies. DropChoices reloads the settings but keeps what was chosen
 * for merging and exporting.
 */
#include "TLY_Settings.h"

#include "CPI_Archive.h"
#include "TLY_Model.h"
#include "TLY_TextList.h"

namespace TLY {
namespace {

/// In the order in which they are stored.
template <class ModelT, class FlagsT, class VisitorT>
void VisitSettings(ModelT& model, const FlagsT& ownExportFlags, VisitorT&& visit)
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
    // These flags lie in the middle of the sequence, so reading needs as many of them as writing
    // did. With one fewer, the last flag would be read as m_eMergeSourceDevice and all that
    // follows would shift.
    for (auto* flag : ownExportFlags) {
        visit(*flag);
    }
    visit(model.m_merge.m_eMergeSourceDevice);
    visit(model.m_merge.m_lMergeSourceDirectory);
    visit(model.m_merge.m_eMergeFileDevice);
    visit(model.m_merge.m_lMergeFileChoice);
    visit(model.m_merge.m_bAllowDuplicateItemId);
    visit(model.m_merge.m_strDuplicateItemIdPrefix);
    visit(model.m_merge.m_bUpdateMasterInventoryFile);
}

/// Ends at the first value that isn't there as it should be: those behind it would land in the wrong places.
struct ReaderT {
    CPI::ArchiveC& m_archive;
    // Once false, it stays false, and the && keeps the archive from being read again.
    bool m_bWhole = true;

    template <class ValueT>
    void Read(ValueT& value)
    {
        m_bWhole = m_bWhole && m_archive.Read(value);
    }

    void operator()(StringC& text) { Read(text); }
    void operator()(bool& flag) { Read(flag); }
    template <class NumberT>
    void operator()(NumberT& number)
    {
        // Numbers and enums are stored as short. Starting with the present value means that a
        // skipped read gives it back unchanged, provided that it fits into a short.
        short stored = static_cast<short>(number);
        Read(stored);
        number = static_cast<NumberT>(stored);
    }
    void operator()(CodelistC& codes)
    {
        StringC names;
        Read(names);
        // This happens after a skipped read as well: names is then empty, and the list ends up
        // without codes instead of keeping its old ones.
        codes.Clear();
        for (const StringC& name : SplitTexts(names)) {
            if (name.IsEmpty()) {
                break;
            }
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
        std::vector<StringC> names;
        std::ranges::transform(codes.GetCodes(), std::back_inserter(names), &CodeC::GetName);
        m_archive.Write(JoinTexts(names));
    }
};

}  // namespace

// False means that the model is a mixture: the settings before the failing value are the stored
// ones, those behind it mostly the previous ones.
bool ReadSettings(CPI::ArchiveC& archive, InventoryModelC& model, std::initializer_list<bool*> ownExportFlags)
{
    ReaderT reader{archive};
    VisitSettings(model, ownExportFlags, reader);
    return reader.m_bWhole;
}

// Must follow ReadSettings on the same archive, as the job name is stored right behind the
// settings. The filter belongs to one job: if the name can't be read or is another job's, the
// filter code and its codelist are cleared.
void ReadFilterJob(CPI::ArchiveC& archive, InventoryModelC& model)
{
    StringC job;
    if (!archive.Read(job) || job != model.m_oMeasJobHelper.GetJobName()) {
        model.m_strFilterCode = StringC();
        model.m_oFilterCodelist.Clear();
    }
}

void WriteSettings(CPI::ArchiveC& archive, const InventoryModelC& model,
                   std::initializer_list<const bool*> ownExportFlags)
{
    VisitSettings(model, ownExportFlags, WriterT{archive});
}

void WriteFilterJob(CPI::ArchiveC& archive, const InventoryModelC& model)
{
    archive.Write(model.m_oMeasJobHelper.GetJobName());
}

void DropChoices(InventoryModelC& model, const std::function<void()>& load)
{
    // load may overwrite both of these, so they are copied first and put back afterwards.
    const MergeChoicesT merge = model.m_merge;
    const StringC company = model.m_strExportCompanyName;
    load();
    model.m_merge = merge;
    model.m_strExportCompanyName = company;
    // Has to come after load, which would otherwise replace the merged file with the stored
    // choice. The exchange empties m_mergedFile, so it is put back only once.
    if (const auto file = std::exchange(model.m_mergedFile, std::nullopt)) {
        model.m_eLastInventoryDataFilesDevice = file->m_eDevice;
        model.m_strLastInventoryDataFile = file->m_strName;
    }
}

}  // namespace TLY
