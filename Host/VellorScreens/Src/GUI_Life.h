#pragma once

#include <functional>
#include <memory>
#include <vector>

namespace GUI {

/// Handlers close their own screen and go on using its members. So whatever calls into a screen holds it, and what is
/// to be destroyed waits until nobody holds it any more.
struct LifeT {
    int m_iHolds = 0;
    std::function<void()> m_destroy;  ///< set when it is to go
};

using LivesT = std::vector<std::shared_ptr<LifeT>>;

/// Holds an object and all that it belongs to.
class HoldC {
public:
    explicit HoldC(LivesT lives);
    ~HoldC();

    HoldC(const HoldC&) = delete;
    HoldC& operator=(const HoldC&) = delete;

    bool IsNeeded() const;  ///< something is to be destroyed that nobody else holds

private:
    LivesT m_lives;
};

/// Runs it now, or when the last hold ends.
void DestroyWhenFree(const std::shared_ptr<LifeT>& life, std::function<void()> destroy);

/// For code that the screen did not call, such as an observer or a timer: runs the function from the event loop, once
/// the handler that is running now has returned. A message box that it opens keeps it on the stack.
void RunAfterThisHandler(std::function<void()> function);

}  // namespace GUI
