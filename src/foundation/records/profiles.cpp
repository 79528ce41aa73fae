#include "profiles.h"

template PlainFields fieldsOf<SubscriptionInfo>();
template PlainFields fieldsOf<Profile>();
template PlainFields fieldsOf<Script>();
