#include "GUI_PlayRepeating.h"

#include "GUI_Revision.h"
#include "OS_EventLoop.h"
#include "OS_System.h"

namespace GUI {

namespace {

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

RepeatedSoundT GetRepeatedSound()
{
    return GetRepetition().m_sound;
}

}  // namespace GUI
