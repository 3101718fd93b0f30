#pragma once

namespace ruxi {

// The heap of a program whose screens come and go with their pictures. Left alone it keeps
// what they freed: after a round through the app more than twice what the home screen needs.

// Once, before much is allocated: large blocks go back as soon as they are freed, and few
// threads have a heap of their own.
void setUpHeap();
// Hands the rest back to the system. It takes some ms, so not while a child draws.
void giveBackFreedMemory();

}  // namespace ruxi
