/*
 * Plays voice prompts and system sounds by name, a prompt's name being made from its number: 6
 * becomes VOICE_6. The user's setting is not consulted here, so callers ask IsEnabled() first.
 */
#include "RSC_VoicePromptManager.h"

#include "OS_System.h"

namespace RSC {

VoicePromptManagerC* VoicePromptManagerC::getInstance()
{
    static auto& manager = *new VoicePromptManagerC;
    return &manager;
}

bool VoicePromptManagerC::playSound(PromptT prompt)
{
    StringC name;
    name.Format(L"VOICE_%d", static_cast<int>(prompt));
    OS::PlaySound(name);
    return true;
}

void PlaySystemSound(const StringC& name)
{
    OS::PlaySound(name);
}

}  // namespace RSC
