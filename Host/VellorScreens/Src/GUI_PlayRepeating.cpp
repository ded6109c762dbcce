#include "GUI_PlayRepeating.h"

#include "GUI_Revision.h"
#include "OS_EventLoop.h"
#include "OS_System.h"

namespace GUI {

namespace {

PlayedSoundT g_played;

struct RepetitionT {
    RepeatedSoundT m_sound;
    int m_iTimer = 0;
};

RepetitionT& GetRepetition()
{
    static RepetitionT repetition;
    return repetition;
}

}  // namespace

void PlayRepeating(const char* name, int intervalMs)
{
    auto& [sound, timer] = GetRepetition();
    if (timer != 0) {
        OS::EventLoopC::Get().StopTimer(timer);
        timer = 0;
    }
    if (name != nullptr) {
        sound.m_strName = name;
    }
    sound.m_iIntervalMs = intervalMs;
    CountRevision();
    if (intervalMs > 0) {
        const auto play = [] { OS::PlaySound(StringC(GetRepetition().m_sound.m_strName)); };
        timer = OS::EventLoopC::Get().StartTimer(0, intervalMs, play);
    }
}

void ShowSound(const StringC& name)
{
    const RepeatedSoundT& repeated = GetRepetition().m_sound;
    std::string text = name.ToUtf8();
    if (repeated.m_iIntervalMs <= 0 || text != repeated.m_strName) {  // that one has its own place in the state
        g_played = {std::move(text), g_played.m_iNumber + 1};
        CountRevision();
    }
}

PlayedSoundT GetPlayedSound()
{
    return g_played;
}

RepeatedSoundT GetRepeatedSound()
{
    return GetRepetition().m_sound;
}

}  // namespace GUI
