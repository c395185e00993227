#pragma once
void benchLogin();                                         // from the tap on the login button into the city, as the rich player
