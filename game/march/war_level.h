#pragma once

inline constexpr int kWarLevel = 45;                       // of a lord, from which on he may join the wars of his state
