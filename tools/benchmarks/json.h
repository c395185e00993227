#pragma once
void benchJson();                                          // parses, reads and writes a login bundle of 1.5 MB
