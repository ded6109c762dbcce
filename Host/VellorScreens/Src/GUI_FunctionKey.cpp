#include "GUI_FunctionKeyEvent.h"
#include "GUI_Revision.h"
#include "GUI_Stage.h"

#include <algorithm>

namespace GUI {

FunctionKeyI::~FunctionKeyI()
{
    for (FunctionKeyEventI* owner : m_keyOwners) {
        owner->RemoveKeysOf(this);
    }
}

void FunctionKeyI::PassOn(int index)
{
    StageC::Get().PassKeyOn(*this, index);
}

void CallKeyHandler(FunctionKeyI& handler, int index)
{
    using HandlerT = void (FunctionKeyI::*)();
    static constexpr HandlerT handlers[FunctionKeyEventI::KeyCount] = {
        &FunctionKeyI::OnF1Pressed,   &FunctionKeyI::OnF2Pressed,   &FunctionKeyI::OnF3Pressed,
        &FunctionKeyI::OnF4Pressed,   &FunctionKeyI::OnF5Pressed,   &FunctionKeyI::OnF6Pressed,
        &FunctionKeyI::OnSHF1Pressed, &FunctionKeyI::OnSHF2Pressed, &FunctionKeyI::OnSHF3Pressed,
        &FunctionKeyI::OnSHF4Pressed, &FunctionKeyI::OnSHF5Pressed, &FunctionKeyI::OnSHF6Pressed};
    (handler.*handlers[index])();
}

FunctionKeyEventI::~FunctionKeyEventI()
{
    for (int index = 0; index < KeyCount; ++index) {
        RemoveKey(index);
    }
}

void FunctionKeyEventI::SetKey(int index, const StringC& label, bool enabled, FunctionKeyI* handler)
{
    if (index < 0 || index >= KeyCount) {
        return;
    }
    RemoveKey(index);
    if (handler != nullptr && handler != this) {
        handler->m_keyOwners.push_back(this);
    }
    m_keys[index] = KeyC{label, true, enabled, handler != nullptr ? handler : this};
    CountRevision();
}

void FunctionKeyEventI::RemoveKey(int index)
{
    if (GetKey(index) == nullptr) {
        return;
    }
    FunctionKeyI* handler = m_keys[index]->Handler;
    if (handler != this) {
        handler->m_keyOwners.erase(std::ranges::find(handler->m_keyOwners, this));
    }
    m_keys[index].reset();
    CountRevision();
}

void FunctionKeyEventI::RemoveKeysOf(const FunctionKeyI* handler)
{
    for (auto& key : m_keys) {
        if (key && key->Handler == handler) {
            key.reset();
        }
    }
    CountRevision();
}

void FunctionKeyEventI::ShowKey(int index, bool show)
{
    if (GetKey(index) != nullptr) {
        m_keys[index]->Shown = show;
        CountRevision();
    }
}

void FunctionKeyEventI::EnableKey(int index, bool enable)
{
    if (GetKey(index) != nullptr) {
        m_keys[index]->Enabled = enable;
        CountRevision();
    }
}

const KeyC* FunctionKeyEventI::GetKey(int index) const
{
    return index >= 0 && index < KeyCount && m_keys[index] ? &*m_keys[index] : nullptr;
}

void FunctionKeyEventI::RefreshKeys()
{
    CountRevision();
}

}  // namespace GUI
