#include "groups.h"

template PlainFields fieldsOf<Proxy>();
template PlainFields fieldsOf<Group>();
template PlainFields fieldsOf<SelectedProxyState>();
template PlainFields fieldsOf<CoreProxiesResponse>();
template PlainFields fieldsOf<Delay>();
template PlainFields fieldsOf<ExternalProvider>();
template PlainFields fieldsOf<CoreSelectionParams>();
template PlainFields fieldsOf<ProxyChangeRequest>();
