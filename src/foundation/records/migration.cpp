#include "migration.h"

template PlainFields fieldsOf<MigrationData>();
