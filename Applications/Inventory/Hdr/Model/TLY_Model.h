#pragma once

#include "ABL_GridConverter.h"
#include "ABL_JobHelper.h"
#include "ABL_PointIdModel.h"
#include "GUI_Model.h"
#include "TLY_CodeMapping.h"
#include "TLY_Codelist.h"
#include "TLY_InventoryDataFile.h"
#include "TLY_ItemAtHand.h"
#include "TLY_MatchedItem.h"
#include "TLY_Texts.h"

#include <optional>
#include <vector>

namespace ODM {
class DbVariantC;
}
namespace SDI {
class PositionC;
}

namespace TLY {

struct CodeRulesErrorC;
struct CodeRulesT;
class PointListIteratorC;

enum ItemIdIncrementT { II_None = 0, II_Up = 1, II_Down = 2 };
enum FindItemModeT { FIM_None = 0, FIM_PointList = 1, FIM_DatabaseAndFile = 2 };

/// An item of the inventory data file.
struct DataItemT {
    StringC m_strItemId;              ///< as it is spelled there
    const CodeC* m_pCode;             ///< the model's
    std::vector<StringC> m_values{};  ///< of its attributes, as the user reads them
};

struct DataFileT {
    ABL::AppSystemInfoC::eDevicesT m_eDevice;
    StringC m_strName;  ///< without folder and extension
};

/// How inventory data files are merged. Counts from the moment in which it was chosen.
struct MergeChoicesT {
    ABL::AppSystemInfoC::eDevicesT m_eMergeSourceDevice = ABL::AppSystemInfoC::GetDefaultDevice();
    int m_lMergeSourceDirectory = 1;
    ABL::AppSystemInfoC::eDevicesT m_eMergeFileDevice = ABL::AppSystemInfoC::GetDefaultDevice();
    int m_lMergeFileChoice = 1;
    bool m_bAllowDuplicateItemId = false;
    StringC m_strDuplicateItemIdPrefix;
    bool m_bUpdateMasterInventoryFile = false;
};

/// What all screens of an inventory share: the user's choices, the codes with their rules, and the item at hand.
class VELLOR_EXPORT InventoryModelC : public GUI::ModelC, public ItemAtHandT {
public:
    /// @param applicationId of the records that the application leaves in the job
    explicit InventoryModelC(int applicationId = TEXTS);
    ~InventoryModelC() override;

    InventoryModelC(const InventoryModelC&) = delete;
    InventoryModelC& operator=(const InventoryModelC&) = delete;

    int GetApplicationId() const { return m_iApplicationId; }
    ODM::DbDatabaseC* GetJob() const { return m_oMeasJobHelper.GetDatabase(); }  ///< null when none is open
    CodelistC* GetCodelist() { return &m_codelist; }                             ///< the codes of the code rules
    /// The codes that the inventory data file describes; null when no file is in use.
    const CodelistC* GetInventoryDataCodelist() const
    {
        return m_inventoryDataCodelist ? &*m_inventoryDataCodelist : nullptr;
    }
    InventoryDataFileC* GetInventoryDataFile() { return &m_oInventoryDataFile; }
    CodeMappingC* GetCodeMapping() { return &m_codeMapping; }

    // Before the first item. Each tells the user what is wrong and answers false.
    bool ValidateCodelist() const;
    bool ValidateCodeRulesFile();
    bool ValidateInventoryDataFile();

    bool LoadCodeMappingFromFile();
    bool UpdateCodeRulesFile();  ///< writes the codes with their rules into "Tmp.xml"

    bool IsPointCodeExist(const StringC& code) const;
    /// False when the code has no such attribute in the job; the type stays then.
    bool IsAttributeBelongToCode(const StringC& code, const StringC& attribute, TYPE_AttributeValueTypeT& type) const;
    /// The stored values still fit the rules. Throws ODM::DbErrorC.
    bool ValidateCodeAttributeValues(const ODM::DbCodeInstanceRefC& instance, const CodeC* code) const;
    void DeleteCodeInstance(const ODM::DbCodeInstanceRefC& instance) const;  ///< with its values
    static StringC GetVariantString(const ODM::DbVariantC& value);           ///< "-----" for none

    // An item id is the third annotation of its point, behind a mark.
    static constexpr int ITEM_ID_ANNOTATION = 2;
    static StringC GetAnnotation(const StringC& itemId);
    static StringC GetItemId(const StringC& annotation3);  ///< empty when it holds none
    static StringC GetItemId(const ODM::DbTechnicalPointC& point);
    static void SetItemId(const ODM::DbTechnicalPointC& point, const StringC& itemId);  ///< empty takes it away

    // Of the points that count as items; both throw ODM::DbErrorC.
    ODM::DbTechnicalPointRefC FindItem(const StringC& itemId) const;  ///< null when no point has it
    virtual StringC GetLastItemId() const;  ///< of the point stored last; empty without any
    /// Of the point that the application has measured before the one at hand; empty when it has none.
    StringC GetLastCode() const;
    /// Those whose id ends with this text, in any letter case; the end may reach into the mark before the id.
    ODM::DbTechnicalPointIteratorC FindItemsByEnd(const StringC& end) const;

    ODM::DbTechnicalPointRefC GetItem(const StringC& itemId) const;  ///< null also when the job fails, which is told
    bool IsItemIdExist(const StringC& itemId) const;                 ///< in the job or in the inventory data file

    std::optional<DataItemT> FindDataItem(const StringC& itemId) const;
    /// Of such a line; nothing when its code isn't described.
    std::optional<DataItemT> ReadDataItem(const StringC& code, const StringC& line) const;
    /// The values of such an item, as the user reads them.
    virtual std::vector<StringC> ReadItemValues(const StringC& itemData, const CodeC& code) const;
    /// The way back: what inventory data has for this value of an item.
    virtual StringC GetDataValue(const ODM::DbCodeInstanceRefC& item,
                                 const ODM::DbCodeAttributeInstanceRefC& value) const;

    /// The next one behind that of the point stored last that has no point yet. Empty when ids are typed, and when none
    /// is left, which is told.
    StringC GenerateItemId() const;

    /// Before a point is stored: when it carries an item already, the user decides whether the item at hand takes over
    /// its id. False = do not store.
    virtual bool CheckDuplicatePointID(const StringC& pointId);

    /// Into the job's grid. False for a position without coordinates; what else fails is told, or thrown on as
    /// CVT::ErrorC.
    static bool TransformToLocalGrid(SDI::PositionC& position, bool rethrow = false);
    ABL::GridConverterC* GetGridConverter() { return &m_oGridConverter; }  ///< the same for positions that keep coming

    std::vector<StringC> GetFilteredCodes() const;  ///< lists and exports have only these; empty: all
    StringC GetFilterText() const;                  ///< names them; empty: all

    /// Titles of the columns that an application of its own adds to its exports, at the end.
    virtual std::vector<StringC> GetOwnColumns() const { return {}; }

    /// Of all lengths in the file that is exported, GMAT::LengthUnitT.
    virtual int GetExportUnit() const;
    StringC FormatExportLength(double metres) const;

    /// Those before it are written by the application.
    virtual int GetFirstNote() const { return 0; }

    /// The list of points shows no item for this point any more.
    virtual void ResetRowDataDescription(unsigned pointNumber);

    // Settings, kept by the application
    ABL::AppSystemInfoC::eDevicesT m_eLastCodeRulesFilesDevice;
    StringC m_strLastCodeRulesFile;  ///< as all file names without folder and extension; host text 5056 for none
    bool m_bUseItemId = false;
    ABL::AppSystemInfoC::eDevicesT m_eLastInventoryDataFilesDevice;
    StringC m_strLastInventoryDataFile;
    int m_eItemIdIncrement = II_None;
    bool m_bFilterMultipleCodes = false;
    StringC m_strFilterCode;      ///< empty: all
    CodelistC m_oFilterCodelist;  ///< names alone; empty: all

    int m_lExportSelection = 0;
    ABL::AppSystemInfoC::eDevicesT m_eExportDevice;
    int m_lExportFileChoice = 1;
    int m_lExportCoordinatesType = 1;
    StringC m_strExportCompanyName;
    bool m_bExportIncludePosition = false;
    bool m_bExportOption2 = false;  ///< date and time
    bool m_bExportOption1 = false;  ///< the item id in place of the point id

    MergeChoicesT m_merge;

    // Of this run
    ABL::JobHelperC m_oMeasJobHelper;
    StringC m_strCodelistName;  ///< of the measurement job
    std::optional<ABL::PointIdModelC> m_formerIds;  ///< of the other instrument's screen, until this one opens
    StringC m_strExportComment;
    StringC m_strMergeFileName;
    bool m_bMergeFileCreated = false;  ///< to be offered as inventory data
    std::optional<DataFileT> m_mergedFile;  ///< in use since then, whatever else is chosen and dropped again

    int m_eFindItemMode = FIM_None;
    StringC m_strFindItemId;
    MatchedItemRowDataC m_oFoundItem;

    PointListIteratorC* m_pPointListIter = nullptr;  ///< belongs to the dialog that made it, which clears it at its end

protected:
    ODM::DbTechnicalPointIteratorC FindOwnPoints() const;  ///< measured by the application, the newest first

private:
    /// Whether such a point is an item, and not a part of one.
    virtual bool IsItem(const ODM::DbTechnicalPointRefC&) const { return true; }
    virtual bool ValidateCodeMapping() { return true; }
    std::optional<CodeRulesT> LoadCodeRules();  ///< takes over what the application's codes are called
    void ProcessError(const CodeRulesErrorC& error) const;
    /// The card of a chosen file may be out for a day: then the work goes on without it, and it stays chosen.
    static bool AskWithoutFile(const StringC& name);
    bool CheckItems();
    const CodeC* ProcessItemDataDescription(const DataLineC& line);
    bool CheckItem(const DataLineC& item, const CodeC& code, std::size_t columns) const;

    int m_iApplicationId;
    CodelistC m_codelist;
    std::optional<CodelistC> m_inventoryDataCodelist;
    InventoryDataFileC m_oInventoryDataFile;
    CodeMappingC m_codeMapping;
    ABL::GridConverterC m_oGridConverter;
};

}  // namespace TLY
