#include "view_states.h"

template PlainFields fieldsOf<IpInfo>();
template PlainFields fieldsOf<NetworkDetectionState>();
template PlainFields fieldsOf<ProxyState>();
template PlainFields fieldsOf<TrayState>();
template PlainFields fieldsOf<TrayTitleState>();
