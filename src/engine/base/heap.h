#pragma once

namespace ruxi {

// The heap of a program whose screens come and go with their pictures. Left alone it keeps
// what they freed: after a round through the app more than twice what the home screen needs.

// Once, before much is allocated: large blocks go back as soon as they are freed, and few
// threads have a heap of their own.
void setUpHeap();

// A screen was left. What it used goes back to the system with the next picture, the first of
// another screen: it takes some ms, which a child would notice later.
void giveBackSoon();
// Whether that is due now. Not when there is little to give back.
bool takeGivingBack();
void giveBackFreedMemory();

}  // namespace ruxi
