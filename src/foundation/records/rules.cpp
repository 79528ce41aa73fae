#include "rules.h"

template PlainFields fieldsOf<Rule>();
template PlainFields fieldsOf<ProfileRuleLink>();
template PlainFields fieldsOf<ProxyGroup>();
