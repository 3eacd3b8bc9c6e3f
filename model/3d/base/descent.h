// One level of a recursion that follows a file's own nesting, such as histories in histories. No design comes near the
// limit; what a damaged file has beyond it is passed over, for it would overflow the stack.
#pragma once

class m3dDescentC {
public:
    static constexpr int deepest = 200;

    m3dDescentC() { ++depth_; }
    m3dDescentC(const m3dDescentC&) = delete;
    m3dDescentC& operator=(const m3dDescentC&) = delete;
    ~m3dDescentC() { --depth_; }

    bool isTooDeep() const { return depth_ > deepest; }

private:
    static inline constinit thread_local int depth_ = 0;
};
