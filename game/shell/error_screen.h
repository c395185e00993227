#pragma once

// From here on errors are reported once each, and shown when the player must know.
void catchErrors();
