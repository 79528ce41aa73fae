#include "auth_session_controller.h"
