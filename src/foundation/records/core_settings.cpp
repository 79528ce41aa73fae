#include "core_settings.h"

template PlainFields fieldsOf<Tun>();
template PlainFields fieldsOf<FallbackFilter>();
template PlainFields fieldsOf<Dns>();
template PlainFields fieldsOf<PatchClashConfig>();
template PlainFields fieldsOf<UpdateParams>();
