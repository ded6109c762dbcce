#pragma once

#include <memory>

namespace BSS::TSK {
class MsgObjectI;
}

namespace OBS {

class CommandC;

/// A bound member function of a command, in one of two forms, or none.
struct Param0T {
    using MethodT = void (CommandC::*)(int code, int data);
    using MethodSpT = void (CommandC::*)(int code, int data, const std::shared_ptr<BSS::TSK::MsgObjectI>& message);

    MethodT m_pMethod = nullptr;
    MethodSpT m_pMethodSp = nullptr;
};

/// T derives from CommandC once and not virtually.
template <class T>
Param0T methodToParam(void (T::*method)(int, int))
{
    return {static_cast<Param0T::MethodT>(method), nullptr};
}

template <class T>
Param0T methodToParamSp(void (T::*method)(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>&))
{
    return {nullptr, static_cast<Param0T::MethodSpT>(method)};
}

}  // namespace OBS
