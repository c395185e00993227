#pragma once

// The login step: from the end of the start, and again after each logout.
namespace Login {
void entry(bool isFirst);
}
