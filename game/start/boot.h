#pragma once

// What every road into the client needs: the texts of layouts are translated, the configuration is there, a session has begun.
void boot();
