#pragma once

#include "ABL_IdGenerator.h"
#include "TLY_Item.h"
#include "TLY_ItemAtHand.h"

#include <functional>
#include <optional>

namespace DCW {

class PipelineModelC;

/// The joint from which a piece is cut.
struct PupParentT {
    ODM::DbTechnicalPointRefC m_joint;
    StringC m_strItemId;
    std::vector<std::pair<StringC, StringC>> m_values;  ///< by attribute; the PUP takes them over
    double m_dLength;                                   ///< metres: what was cut off already, or the whole joint
    bool m_bIsRest;                                     ///< the former
};

/// Ids of a PUP: that of its joint with _1 or _A behind it, unless it has such an ending already.
StringC AppendPupSuffix(const StringC& id, int suffix);
/// Short enough for a point id: the part before the ending loses its last characters.
StringC TruncateToPointIdSize(const StringC& id);

/// A piece that was cut from a joint, as an item of its own at the joint's place. Closes with EC_KEY_CONT once the
/// piece is stored.
class NewPupControllerC : public TLY::ItemControllerC {
public:
    NewPupControllerC(PipelineModelC* model, PupParentT parent);

    double GetPupLength() const { return m_dPupLength; }  ///< metres

    void OnControllerActivated() override;
    void OnControllerClosed(int exitCode) override;
    void OnF1Pressed() override;
    bool ConfirmClose(bool leaving) override;

protected:
    TLY::ItemDialogC* CreateItemDialog() override;
    void OnItemStored() override;

private:
    class NewPupDialogC;

    PipelineModelC& GetPipelineModel() const;
    StringC FindFreeId(StringC id, const std::function<bool(const StringC&)>& isUsed) const;
    bool TakeIds();

    PupParentT m_parent;
    std::optional<TLY::ItemStateC> m_itemState;  ///< until it closes
    ABL::IdGeneratorC m_pointIds;
    double m_dPupLength = 0.0;
};

}  // namespace DCW
