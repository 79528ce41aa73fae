#include "connections.h"

template PlainFields fieldsOf<Metadata>();
template PlainFields fieldsOf<TrackerInfo>();
template PlainFields fieldsOf<Traffic>();
