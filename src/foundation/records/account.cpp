#include "account.h"

template PlainFields fieldsOf<AccountPlan>();
template PlainFields fieldsOf<AccountSubscription>();
template PlainFields fieldsOf<SignedInSession>();
template PlainFields fieldsOf<LoginResult>();
template PlainFields fieldsOf<RegistrationConfig>();
template PlainFields fieldsOf<ServerNode>();
