#include "engine/touch.h"

struct Touches::Inside {};
Touches::Touches() = default;
Touches::~Touches() = default;
void Touches::deliver(Node*) {}
