// What is true only of the player who is logged in. It is declared as such, and begins anew when the game is left: the
// next login may be another player's.
//
//     static inline auto& _leaderData = PerLogin<TrnLeaderData>();
#pragma once

#include <functional>
#include <vector>

inline std::vector<std::function<void()>>& PerLoginResets() {
    static std::vector<std::function<void()>> resets;
    return resets;
}

template <class T>
T& PerLogin() {
    T* value = new T();  // as long as the program: whatever ends last may still read it
    PerLoginResets().emplace_back([value] { *value = T(); });
    return *value;
}

inline void ForgetLogin() {
    for (const auto& reset : PerLoginResets()) reset();
}
