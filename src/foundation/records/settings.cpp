#include "settings.h"

template PlainFields fieldsOf<ChainProxyConfig>();
template PlainFields fieldsOf<AppSettingProps>();
template PlainFields fieldsOf<NetworkProps>();
template PlainFields fieldsOf<AccessControlProps>();
template PlainFields fieldsOf<VpnProps>();
template PlainFields fieldsOf<TextScale>();
template PlainFields fieldsOf<ThemeProps>();
template PlainFields fieldsOf<ProxiesStyleProps>();
template PlainFields fieldsOf<WindowProps>();
template PlainFields fieldsOf<DAVProps>();
template PlainFields fieldsOf<HotKeyAction>();
template PlainFields fieldsOf<Config>();
