#include "network_failure.h"

template PlainFields fieldsOf<NetworkFailure>();
