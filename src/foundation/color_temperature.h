#pragma once

#include "tone_palette.h"

// Which colour goes with another one, by how warm or cold they look.

// A neighbour on the colour circle, a sixth of all changes of warmth away.
PerceivedColor neighbourOf(const PerceivedColor &color);

// The colour on the other side of the circle: as cold as this one is warm.
PerceivedColor complementOf(const PerceivedColor &color);

// The same colour, but lighter if it is one of the dark yellow-greens that people dislike.
PerceivedColor pleasant(PerceivedColor color);
