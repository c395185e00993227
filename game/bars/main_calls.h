#pragma once

void showCalls();                                          // the red points of the main bar: what waits behind its buttons
