// The headers by which the game server knows a request again. Not every server does: one that says so by `KeptHeader` can be
// asked the same twice.
#pragma once

#include <cstddef>

namespace RequestId {

// The same on each attempt, so that nothing is done or paid twice.
inline constexpr const char* Header = "X-Request-Id";

// In each reply, the id of its request: asked again under that, the server answers the same and does nothing. The first
// header won't do, since many a proxy sends it back and keeps nothing.
inline constexpr const char* KeptHeader = "X-Kept-Request-Id";

// Of requests that got no answer and were given up, with commas between them. Whatever has not arrived by then must not
// act later: the reply that comes back already tells what became of it.
inline constexpr const char* GivenUpHeader = "X-Given-Up-Ids";
inline constexpr size_t MostGivenUp = 32;

}  // namespace RequestId
