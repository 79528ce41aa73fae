#pragma once

// As much of the system as objective_c.h and those who include it call.

using id = struct objc_object *;
using SEL = struct objc_selector *;
using Class = struct objc_class *;
using Method = struct objc_method *;
using IMP = void (*)();

SEL sel_registerName(const char *name);
Class objc_getClass(const char *name);
Class object_getClass(id object);
Method class_getInstanceMethod(Class type, SEL name);
IMP method_setImplementation(Method method, IMP implementation);
